// The score, the labels that fly to it, and the offer to continue at the bonus end.
#include <set>

#include "base/Log.h"
#include "base/Routine.h"
#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/run/finish/BonusEndMultiplierLabels.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/BonusEndUI.h"
#include "game/run/finish/BonusTransitionFeedback.h"
#include "game/run/finish/FinishHitFeedback.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/finish/LevelPoints.h"
#include "game/run/finish/MultiplierFeedback.h"
#include "game/run/finish/ScoreBankFeedback.h"
#include "game/run/finish/ScoreStreak.h"
#include "game/run/finish/ScoreStreakView.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/hud/GameplayProgressBar.h"
#include "game/run/hud/GameplayScoreWidget.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/RingBreak.h"
#include "game/run/tower/colorSchemen.h"
#include "sdk/ads/MorvikAds.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {
using testing::ElementsAre;
using testing::FloatNear;

// A number is shortened once it has at least the given number of digits: with 4, 999 stays as it
// is and 1005 does not. It is divided by its unit, rounded to two decimals, and loses trailing
// zeros, so 12099 becomes 12.099, then 12.10 and finally 12.1k.
TEST(AbbrevationUtilityTest, ShortensNumbersFromTheGivenDigitsOn) {
  struct Case {
    double number;
    int digits;
    const char* text;
  };
  // Edge cases: 999999 rounds up to 1000k without moving on to M, 1e12 stays in B, a limit of 0
  // does not force a unit on 5, and -5000 is not shortened. 1005 must round up although the
  // nearest binary number to 1.005 lies slightly below it.
  for (const Case& one : {Case{101, 4, "101"},
                          {999, 4, "999"},
                          {1005, 4, "1.01k"},
                          {1006, 4, "1.01k"},
                          {12099, 4, "12.1k"},
                          {999999, 4, "1000k"},
                          {999999, 7, "999999"},
                          {5541990, 7, "5.54M"},
                          {894500230000, 4, "894.5B"},
                          {1e12, 4, "1000B"},
                          {5, 0, "5"},
                          {-5000, 4, "-5000"}}) {
    EXPECT_EQ(AbbrevationUtility::AbbreviateNumber(one.number, true, one.digits), one.text);
  }
  // With false, the limit has no effect, and large numbers must be written out without an
  // exponent.
  EXPECT_EQ(AbbrevationUtility::AbbreviateNumber(12345678, false, 4), "12345678");
  EXPECT_EQ(AbbrevationUtility::AbbreviateNumber(1e15, false, 4), "1000000000000000");
}

class HudTest : public BallTest {
 protected:
  HudTest() {
    // The streak and the total are static, so they would otherwise carry over from the previous
    // test.
    ScoreStreak::Clear();
    PlayerScoreSystem::SetTotal(0);
    score_.Object().Add<GameplayScoreWidget>().currentScoreLabel = digits_;
  }
  ~HudTest() override { Clock::SetTimeScale(1); }

  // Adds a part. `build` sets its members before the object becomes active.
  template <class T>
  T& Add(const std::function<void(T& part, Rect& area)>& build) {
    GameObject& object = screen_.AddPanel("Part", Layout::Fill()).Object();
    object.SetActive(false);
    T& part = object.Add<T>();
    build(part, *object.Get<Rect>());
    object.SetActive(true);
    return part;
  }

  // The score panel is built from screen_ and the digits from score_, so the order of these
  // members matters.
  Rect& screen_ = AddObject("HUD").Add<Canvas>().Area();
  Rect& score_ = screen_.AddPanel("Score", Layout::Top({800, 200}, 100));
  Label& digits_ = score_.AddChild<Label>("Digits", Layout::Fill());
};

TEST_F(HudTest, TheBestScoreReplacesTheScoreBeforeARun) {
  const ConfigOverride shown(VTL_SimplerUIConfig_Extensions{.ShowHighScore = true});
  // Saved before the widget is created, because its text is checked right after that.
  PlayerPrefsLong::Set(PlayerPrefsKeys::VORTEL_BEST_SCORE, 120);
  for (const bool endless : {false, true}) {
    const ConfigOverride mode(EndlessModeConfig{.IsEnabled = endless});
    Ref<Label> best, score;
    GameplayScoreWidget& widget = Add<GameplayScoreWidget>([&](GameplayScoreWidget& part, Rect& area) {
      part.topScoreLabel = best = area.AddChild<Label>("Best", Layout::Fill());
      part.currentScoreLabel = score = area.AddChild<Label>("Score", Layout::Fill());
    });
    EXPECT_EQ(best->Text(), endless ? "<sprite name=\"icons/crown\"> 120" : "<color=#FFFFFF>HIGH SCORE :\n</color>120");
    const auto expectBest = [&](bool isBest) {
      EXPECT_EQ(best->Object().IsActive(), isBest);
      EXPECT_EQ(score->Object().IsActive(), !isBest);
    };
    expectBest(true);
    // The start of a run swaps the two labels, and the reset for a new level swaps them back.
    FSMManager::onGamePhaseChanged.Raise(GamePhase::MAIN_MENU, GamePhase::GAME);
    expectBest(false);
    widget.ResetForNewLevel();
    expectBest(true);
  }
}

TEST_F(HudTest, TheProgressBarMovesToItsTargetUntilItIsComplete) {
  Ref<Picture> fill;
  GameplayProgressBar& bar = Add<GameplayProgressBar>([&](GameplayProgressBar& part, Rect& area) {
    part.progressionImage = fill = area.AddChild<Picture>("Fill", Layout::Fill());
  });
  const auto fillAfter = [&](int frames) {
    for (int i = 0; i < frames; ++i) Loop::RunFrame(1.0 / 60);
    return fill->Fill();
  };
  EXPECT_NEAR(fillAfter(1), 0.9f, 0.0001f) << "the bar must start from the fill of its picture";
  EXPECT_EQ(fillAfter(100), 0);
  bar.SetProgressTarget(0.5f);
  EXPECT_NEAR(fillAfter(2), 0.095f, 0.0001f);
  // A completed bar ignores new targets until ResetProgress, which empties it within one frame
  // instead of letting it glide down.
  bar.CompleteProgress();
  bar.SetProgressTarget(0.2f);
  EXPECT_EQ(fillAfter(100), 1);
  bar.ResetProgress();
  EXPECT_EQ(fillAfter(1), 0);
  bar.SetProgressTarget(0.2f);
  EXPECT_EQ(fillAfter(100), 0.2f);
  fill->SetFill(0.7f);
  EXPECT_EQ(fillAfter(1), 0.7f) << "a bar that does not move must not change its picture";
}

// ---- the streak ----

class StreakViewTest : public HudTest {
 protected:
  // on_ is a member, so the streak config is already in force when this body creates the views.
  StreakViewTest() {
    Add<ScoreBankFeedback>([this](ScoreBankFeedback& bank, Rect&) { bank.scoreAnchor = score_; });
    Add<ScoreStreakView>([this](ScoreStreakView& view, Rect& area) {
      label_ = area.AddChild<Label>("Points", Layout::Center({400, 100}));
      view.streakRoot = label_->Area();
      view.streakLabel = label_;
    });
  }
  const ConfigOverride<VTL_ScoreStreak> on_{VTL_ScoreStreak{.levelScore = true}};
  Ref<Label> label_;
};

TEST_F(StreakViewTest, GrowsAndThenCountsUpInTheScore) {
  ScoreStreak::Add(40);
  ScoreStreak::Add(60);
  EXPECT_TRUE(label_->Object().IsActive());
  EXPECT_EQ(label_->Text(), "+100");
  // Bank adds the points to the total immediately, while the visible digits follow later: first
  // the label has to reach the score, then the digits count up. At 0.5 s the count is under way,
  // and at 1 s it is done.
  ScoreStreak::Bank();
  EXPECT_EQ(PlayerScoreSystem::Total(), 100);
  EXPECT_EQ(digits_.Text(), "0") << "the points have not arrived in the score yet";
  Run(0.5);
  EXPECT_FALSE(label_->Object().IsActive());
  const int between = std::stoi(digits_.Text());
  EXPECT_GT(between, 0);
  EXPECT_LT(between, 100);
  Run(0.5);
  EXPECT_EQ(digits_.Text(), "100");
}

TEST_F(StreakViewTest, ANewStreakFinishesTheRunningCount) {
  ScoreStreak::Add(40);
  ScoreStreak::Bank();
  Run(0.1);
  // The count from 0 to 40 is not finished yet. The new streak must end it at 40 at once, and
  // dropping that streak must not add its single point.
  ScoreStreak::Add(1);
  EXPECT_EQ(digits_.Text(), "40");
  ScoreStreak::Drop();
  Run(0.5);
  EXPECT_FALSE(label_->Object().IsActive());
  EXPECT_EQ(digits_.Text(), "40");
}

TEST_F(StreakViewTest, TakesTheColourOfItsTier) {
  // Clear starts a new streak for each call, so nothing is left over from the previous one. The
  // second colour begins at 3 rings, the fourth still applies at 8, and 9 rings reach the rainbow.
  const auto colorAt = [&](int rings) {
    ScoreStreak::Clear();
    for (int i = 0; i < rings; ++i) ScoreStreak::Add(1);
    return label_->Color();
  };
  const std::vector<std::string>& colors = Config<VTL_ScoreStreak>().tierColors;
  EXPECT_EQ(colorAt(2), Color::Hex(colors[0]));
  EXPECT_EQ(colorAt(3), Color::Hex(colors[1]));
  EXPECT_EQ(colorAt(8), Color::Hex(colors[3]));
  EXPECT_EQ(colorAt(9), Color::White) << "under a rainbow, the label's own colour must be white";
}

// Short forms double each digit, so the 8 in #0F08 means 0x88, an alpha of 136 / 255. Spaces
// around the text and capital letters are accepted. A text that cannot be read leaves the label as
// it was and writes a warning.
TEST_F(HudTest, ATierAcceptsAnyHtmlColour) {
  const struct {
    const char* written;
    Color color;
    bool warns;
  } cases[] = {{" #F00 ", {1, 0, 0, 1}, false},
               {"#0F08", {0, 1, 0, 0x88 / 255.0f}, false},
               {"Blue", {0, 0, 1, 1}, false},
               {"#1234567", Color::Black, true},
               {"1FE62F", Color::Black, true}};
  for (const auto& [written, color, warns] : cases) {
    // The tier begins at one ring, so a single Add is enough to apply its colour.
    const ConfigOverride<VTL_ScoreStreak> on(
        VTL_ScoreStreak{.levelScore = true, .tierPlatforms = {1}, .tierColors = {written}});
    const LogCapture log;
    Label& label = screen_.AddChild<Label>("Points", Layout::Center({400, 100}));
    // Black is none of the readable colours in the table, so it shows whether the label was
    // changed.
    label.SetColor(Color::Black);
    ScoreStreakView& view = Add<ScoreStreakView>([&](ScoreStreakView& part, Rect&) {
      part.streakRoot = label.Area();
      part.streakLabel = label;
    });
    ScoreStreak::Add(1);
    EXPECT_EQ(label.Color(), color) << written;
    EXPECT_EQ(log.text.find("' is not #RRGGBB or rainbow.") != std::string::npos, warns) << written;
    // Each pass needs a clean start: the old view must not react to the next Add, and that Add
    // must again be the first of its streak.
    view.Object().Destroy();
    ScoreStreak::Clear();
  }
}

TEST_F(HudTest, PointsFlyToTheTextOfTheScore) {
  ScoreBankFeedback& bank =
      Add<ScoreBankFeedback>([this](ScoreBankFeedback& part, Rect&) { part.scoreAnchor = score_; });
  // The text moves to the left edge of its area, which is 800 wide. Its middle then lies half the
  // text's width from that edge, far from the middle of the area, so the test can tell the two
  // targets apart.
  TextStyle style = digits_.Style();
  style.align.x = 0;
  digits_.SetStyle(style);
  digits_.SetText("12");
  Rect& flying = screen_.AddPanel("Flying", Layout::Center({10, 10}));
  // Finish jumps to the end of the flight, so no time has to pass.
  bank.Fly(flying, nullptr, {}, nullptr).Finish();
  EXPECT_NEAR(flying.Center().x, digits_.Area().ToCanvas({digits_.TextSize().x / 2, 0}).x, 0.1f);
}

TEST_F(HudTest, TheScoreFlashesAndKeepsLaterChangesByOthers) {
  ScoreBankFeedback& bank =
      Add<ScoreBankFeedback>([this](ScoreBankFeedback& part, Rect&) { part.scoreAnchor = score_; });
  const Color own = digits_.Color();
  bank.Land(false);
  Run(0.06);
  EXPECT_NE(digits_.Color(), own);
  EXPECT_NE(score_.Place().Scale(), Vec3(1, 1, 1));
  // Breaks off the flash and puts back the colour and the size from before it.
  bank.ResetFeedback();
  EXPECT_EQ(digits_.Color(), own);
  EXPECT_EQ(score_.Place().Scale(), Vec3(1, 1, 1));
  // No flash is running now, so a second reset has nothing to put back and must leave these values
  // alone.
  digits_.SetColor(Color::Black);
  score_.Place().SetScale(2);
  bank.ResetFeedback();
  EXPECT_EQ(digits_.Color(), Color::Black);
  EXPECT_EQ(score_.Place().Scale(), Vec3(2, 2, 2));
}

TEST_F(HudTest, AScoreAssignedLateKeepsItsSize) {
  // The bank is active before it gets its anchor, unlike in the other tests, so it cannot have
  // noted the size of the score when it started.
  ScoreBankFeedback& bank = screen_.Object().Add<ScoreBankFeedback>();
  bank.scoreAnchor = score_;
  bank.Land(false);
  Run(1);
  EXPECT_EQ(score_.Place().Scale(), Vec3(1, 1, 1));
}

TEST_F(HudTest, TheSkyTurnsGoldAndBackInEveryMaterialSlot) {
  const ConfigOverride feel(VTL_LevelFinishFeelConfig{.enabled = true});
  GameObject& camera = AddObject("Camera");
  Renderer& back = camera.AddChild("Back").Add<Renderer>();
  Material& sky = Material::Named("sky");
  // Slot 0 has another material and must stay untouched, slot 1 shares the sky, and slot 2 gets
  // its own copy with a changed colour. A reset that handled slots alike would lose that colour.
  back.SetMaterial(Material::Named("cloud"), 0);
  back.SetMaterial(sky, 1);
  back.SetMaterial(sky, 2);
  back.OwnMaterial(2).SetColor("_TopColor", Color::Black);
  GameObject& hud = screen_.AddPanel("Feel", Layout::Fill()).Object();
  hud.Add<LevelFinishFeelController>().worldCamera = camera.Add<Camera>();
  BonusTransitionFeedback& gold = hud.Add<BonusTransitionFeedback>();
  // A gradient with a single key has the same colour everywhere, so the expected value does not
  // depend on the progress of the bonus.
  gold.backgroundMidColors = Gradient(std::vector<Gradient::ColorKey>{{0, {1, 0.8f, 0, 1}}});
  LevelFinishFeelEvents::RaiseBonusStarted();
  Run(1);
  EXPECT_EQ(back.SharedMaterial(0), Ref<Material>(Material::Named("cloud")));
  // The gold is applied to a copy with its own name. Writing to the shared sky would recolour
  // everything else that uses it.
  EXPECT_EQ(back.SharedMaterial(1)->LogName(), "sky (Bonus)");
  EXPECT_NEAR(back.SharedMaterial(1)->Color("_TopColor").g, 0.8f, 0.01f);
  // A new tower ends the gold. Slot 1 must then refer to the shared material itself again, not to
  // an equal copy.
  Base::OnBaseInitialized.Raise();
  EXPECT_EQ(back.SharedMaterial(1), Ref<Material>(sky));
  ASSERT_TRUE(back.SharedMaterial(2)) << "the object's own material must come back";
  EXPECT_EQ(back.SharedMaterial(2)->Color("_TopColor"), Color::Black);
}

TEST_F(HudTest, TheGoldenGlowGrowsWithEachStepAndEndsWithTheLevel) {
  const ConfigOverride feel(VTL_LevelFinishFeelConfig{.enabled = true});
  GameObject& hud = screen_.AddPanel("Feel", Layout::Fill()).Object();
  GameObject& colours = AddObject("Colours");
  colours.SetActive(false);
  colorSchemen& scheme = colours.Add<colorSchemen>();
  scheme.mcRefGold = Material::Named("cloud");
  hud.Add<LevelFinishFeelController>().colorScheme = scheme;
  BonusTransitionFeedback& gold = hud.Add<BonusTransitionFeedback>();
  Group& glow = screen_.AddChild<Group>("Glow", Layout::Fill());
  gold.glowLayer = glow;
  gold.goldFeverMaterial = Material::Named("gold");
  gold.stepsToFullRamp = 2;
  // One second lets the fade finish, so that its final alpha is measured.
  const auto glowAfter = [&](auto raise) {
    raise();
    Run(1);
    return glow.Alpha();
  };
  const auto step = [] { LevelFinishFeelEvents::RaiseMultiplierStepped(2); };
  // The glow starts at 0.2 with the bonus and reaches 0.65 after stepsToFullRamp steps. With 2
  // steps, each adds 0.45 / 2 = 0.225, which gives 0.2, 0.425 and 0.65. A third step changes
  // nothing.
  EXPECT_EQ(glowAfter(step), 1) << "a step before the bonus end must not change the glow";
  EXPECT_NEAR(glowAfter([] { LevelFinishFeelEvents::RaiseBonusStarted(); }), 0.2f, 0.001f);
  // The gold material of the scheme is exchanged for the length of the bonus, and the end of the
  // level has to bring back the one assigned above.
  EXPECT_EQ(scheme.mcRefGold, Ref<Material>(Material::Named("gold")));
  EXPECT_NEAR(glowAfter(step), 0.425f, 0.001f);
  EXPECT_NEAR(glowAfter(step), 0.65f, 0.001f);
  EXPECT_NEAR(glowAfter(step), 0.65f, 0.001f);
  EXPECT_EQ(glowAfter([] { Base::OnBaseInitialized.Raise(); }), 0);
  EXPECT_EQ(scheme.mcRefGold, Ref<Material>(Material::Named("cloud")));
}

// The position follows the text, whatever its number of digits.
TEST_F(HudTest, LabelsFindTheTextOfTheScore) {
  const ConfigOverride feel(VTL_LevelFinishFeelConfig{.enabled = true});
  LevelFinishFeelController& hud = Add<LevelFinishFeelController>([](LevelFinishFeelController&, Rect&) {});
  // Without an anchor there is nothing to aim at, and the result is zero.
  EXPECT_EQ(hud.ScorePoint(nullptr, {0.5f, 0}), Vec2());
  hud.scoreAnchor = score_;
  digits_.SetText("1234");
  const Vec2 middle = score_.Center(), text = digits_.TextSize();
  // `part` is a position within the text, from {0, 0} at the lower left to {1, 1} at the upper
  // right. Larger values are limited, so {2, 1} gives the upper right corner.
  const auto expectAt = [&](Vec2 part, Vec2 point) {
    const Vec2 found = hud.ScorePoint(nullptr, part);
    EXPECT_NEAR(found.x, point.x, 0.1f);
    EXPECT_NEAR(found.y, point.y, 0.1f);
  };
  expectAt({0.5f, 0}, middle - Vec2{0, text.y / 2});
  expectAt({2, 1}, middle + text * 0.5f);
  digits_.SetStyle({.size = 160, .smallestSize = 20});
  digits_.SetText("1234567890123456");  // twice as wide as its area
  // The text shrinks to fit, so its right edge is close to the edge of the area and not where the
  // full font size would put it.
  EXPECT_NEAR(hud.ScorePoint(nullptr, {1, 0}).x, middle.x + score_.Size().x / 2, 5);
  // A text of tags alone shows nothing, and neither does a disabled label. In both cases the point
  // is taken from the area of the score instead.
  digits_.SetText("<color=#FFFFFF></color>");
  expectAt({0.5f, 0}, middle - Vec2{0, score_.Size().y / 2});
  digits_.SetText("1234");
  digits_.SetEnabled(false);
  expectAt({0.5f, 0}, middle - Vec2{0, score_.Size().y / 2});
}

// ---- the finish ----

class FinishHitTest : public HudTest {
 protected:
  FinishHitTest() {
    // The static registers the template once per process, although the fixture is created anew for
    // each test.
    static const bool added = [] {
      Templates().Add("Test sparks", [](GameObject& object) { object.Add<Particles>().SetStyle({.burst = 4}); });
      return true;
    }();
    EXPECT_TRUE(added);
    // The factors differ from 1 so that their effect can be measured: a burst of 4 at double
    // density gives 8 particles, and the scale of 3 shows up as their size.
    tuning_.lightHit.vfx = {{.prefab = Template::Named("Test sparks"), .scale = 3, .densityMultiplier = 2}};
    tuning_.strongHit.textScale = 1.5f;
    tuning_.multiplierPlatformPassed = {.prefab = Template::Named("Test sparks"), .offset = {0, 1, 0}};
    feedback_ = Add<FinishHitFeedback>([this](FinishHitFeedback& part, Rect& area) {
      part.textGroup = area.AddChild<Group>("Word", Layout::Center({400, 100}));
      part.textRoot = part.textGroup->Area();
      // The part keeps a pointer, so tests can still change tuning_ after this.
      part.tuning = &tuning_;
    });
  }
  static std::vector<Ref<Particles>> Sparks() { return All<Particles>(); }

  const ConfigOverride<VTL_LevelFinishFeelConfig> on_{VTL_LevelFinishFeelConfig{.enabled = true}};
  FinishHitFeedbackTuning tuning_;
  Ref<FinishHitFeedback> feedback_;
};

TEST_F(FinishHitTest, TheWordAppearsAndDisappears) {
  const Rect& word = *feedback_->textRoot;
  EXPECT_FALSE(word.Object().IsActive());
  // A hit during a fever uses strongHit with its scale of 1.5, the other one the normal size. The
  // second hit comes 0.5 s after the first and must start the word again; otherwise it would
  // already be on its way out when it is checked.
  for (const bool inFever : {false, true}) {
    LevelFinishFeelEvents::RaiseFinishHit(inFever, {});
    Run(0.5);
    EXPECT_NEAR(word.Place().Scale().x, inFever ? 1.5f : 1, 0.01f);
    EXPECT_EQ(feedback_->textGroup->Alpha(), 1);
  }
  // The word is gone 0.5 + 0.45 = 0.95 s after the last hit. Below, a step of the multiplier 0.3 s
  // after a hit has to remove it within 0.12 s, long before that.
  Run(0.45);
  EXPECT_FALSE(word.Object().IsActive());
  LevelFinishFeelEvents::RaiseFinishHit(false, {});
  Run(0.3);
  LevelFinishFeelEvents::RaiseMultiplierStepped(2);
  Run(0.12);
  EXPECT_FALSE(word.Object().IsActive()) << "the word must disappear when the multiplier rises";
}

TEST_F(FinishHitTest, TheWordRisesFromItsOwnPlace) {
  Rect& word = *feedback_->textRoot;
  // A place away from the middle shows whether the word returns here or to zero. If each hit
  // started from the current position, the word would climb further with every hit.
  word.SetPosition({30, 40});
  for (const float seconds : {0.85f, 2.0f, 0.2f}) {  // the second hit comes while the first text is still rising
    LevelFinishFeelEvents::RaiseFinishHit(false, {});
    EXPECT_EQ(word.Position(), Vec2(30, 40));
    Run(seconds);
  }
}

TEST_F(FinishHitTest, SparksAppearAtTheHit) {
  LevelFinishFeelEvents::RaiseFinishHit(false, {1, 2, 3});
  ASSERT_EQ(Sparks().size(), 1);
  EXPECT_EQ(Sparks()[0]->Place().Position(), Vec3(1, 2, 3));
  EXPECT_EQ(Sparks()[0]->Style().burst, 8);
  EXPECT_EQ(Sparks()[0]->Style().size, 3);
  // The offset of 1 from the tuning is added to the height of 9, and the colour passed with the
  // event is given to the particles.
  LevelFinishFeelEvents::RaiseMultiplierPlatformPassed({0, 9, 0}, Color::Black);
  ASSERT_EQ(Sparks().size(), 2);
  EXPECT_EQ(Sparks()[1]->Place().Position(), Vec3(0, 10, 0));
  EXPECT_EQ(Sparks()[1]->Style().color, Color::Black);
  feedback_->SetEnabled(false);
  Run(0.01);
  EXPECT_TRUE(Sparks().empty());
}

TEST_F(FinishHitTest, TheScreenFlashesImmediatelyOrNotAtAll) {
  Group& white = screen_.AddChild<Group>("White", Layout::Fill());
  AnimatorStates states;
  // The picture rests in Dark. Flash makes it white at once and fades it out over 0.3 s of real
  // time, so that slow motion does not stretch it.
  states.Add("Dark", [](Animator& it) { return it.Get<Group>()->FadeTo(0, 0); });
  states.Add("Flash", [](Animator& it) {
    Group& screen = *it.Get<Group>();
    return Sequence().Then(screen.FadeTo(1, 0)).Then(screen.FadeTo(0, 0.3f)).InRealTime();
  });
  Animator& flash = white.Object().Add<Animator>();
  flash.SetStates(states);
  feedback_->flashWhiteTimeline = flash;
  // After 0.01 s a new flash has hardly faded, so an alpha above 0.5 means that this hit has
  // started one.
  const auto hit = [&] {
    LevelFinishFeelEvents::RaiseFinalHit(nullptr, {});
    Run(0.01);
    return white.Alpha() > 0.5f;
  };
  EXPECT_TRUE(hit());
  Run(0.5);
  EXPECT_EQ(white.Alpha(), 0);
  white.Object().SetActive(false);
  hit();
  white.Object().SetActive(true);
  Run(0.01);
  EXPECT_EQ(white.Alpha(), 0) << "a flash that was missed while hidden must not come later";
  EXPECT_TRUE(hit());
  // The flash is still bright here. The feedback has to clear the screen itself when it is
  // disabled, without waiting for another frame.
  feedback_->SetEnabled(false);
  EXPECT_EQ(white.Alpha(), 0);
  feedback_->SetEnabled(true);
  tuning_.flashScreenWhiteEnabled = false;
  EXPECT_FALSE(hit());
}

// ---- the multiplier ----

class MultiplierTest : public HudTest {
 protected:
  MultiplierTest() {
    // Without a delay, the slow motion of a final hit begins at once and tests need not wait for
    // it.
    tuning_.slowMoDelay = 0;
    Add<MultiplierFeedback>([this](MultiplierFeedback& part, Rect& area) {
      label_ = area.AddChild<Label>("Value", Layout::Center({400, 100}));
      part.multiplierRoot = label_->Area();
      part.multiplierLabel = label_;
      part.tuning = &tuning_;
    });
  }
  // Returns the scores that the payoff passes to the run.
  std::vector<std::int64_t> PayOff(std::int64_t from, std::int64_t to, int multiplier) {
    std::vector<std::int64_t> shown;
    // Payoff is a static slot that an enabled MultiplierFeedback fills. The 3 s below have to
    // cover the delay, the count and the tail, as the check after them demands.
    const RoutineHandle payoff = digits_.StartRoutine(
        LevelFinishFeelEvents::Payoff(from, to, multiplier, [&shown](std::int64_t value) { shown.push_back(value); }));
    Run(3);
    EXPECT_FALSE(payoff.IsRunning());
    return shown;
  }
  const ConfigOverride<VTL_ScoreStreak> on_{VTL_ScoreStreak{.multiplierScore = true}};
  MultiplierFeedbackTuning tuning_;
  Ref<Label> label_;
};

// Steps keep the highest value, so 3 after 4 still shows x4. The final hit takes the value of the
// platform that was hit, even if it is lower, and a new bonus hides the label again.
TEST_F(MultiplierTest, TheShownValueOnlyIncreasesUntilTheFinalHit) {
  const auto textAfter = [&](int value) {
    LevelFinishFeelEvents::RaiseMultiplierStepped(value);
    return label_->Text();
  };
  EXPECT_FALSE(label_->Object().IsActive());
  EXPECT_EQ(textAfter(2), "x2");
  EXPECT_TRUE(label_->Object().IsActive());
  EXPECT_EQ(textAfter(4), "x4");
  EXPECT_EQ(textAfter(3), "x4");
  BonusEndPlatformView& last = AddObject("Platform").Add<BonusEndPlatformView>();
  last.Value = 3;
  LevelFinishFeelEvents::RaiseFinalHit(last, {});
  EXPECT_EQ(label_->Text(), "x3");
  LevelFinishFeelEvents::RaiseBonusStarted();
  EXPECT_FALSE(label_->Object().IsActive());
}

TEST_F(MultiplierTest, TheGoldenValueIsShownUnlessDisabled) {
  BonusEndPlatformView& gold = AddObject("Gold").Add<BonusEndPlatformView>();
  gold.Value = 16;
  gold.SetAsFinishPlatform();
  LevelFinishFeelEvents::RaiseMultiplierStepped(5);
  LevelFinishFeelEvents::RaiseFinalHit(gold, {});
  EXPECT_EQ(label_->Text(), "x16");
  EXPECT_TRUE(label_->Object().IsActive());
  // If the tuning turns off the value of the finish platform, the label must disappear and not
  // keep its old x16.
  tuning_.showsFinishValue = false;
  LevelFinishFeelEvents::RaiseFinalHit(gold, {});
  EXPECT_FALSE(label_->Object().IsActive());
}

TEST_F(MultiplierTest, StepColoursAreReportedToTheBar) {
  std::vector<float> told;
  MultiplierFeedback::StepColorChanged.Add(&digits_, [&](Color color) { told.push_back(color.r); });
  LevelFinishFeelEvents::RaiseMultiplierStepped(1);
  EXPECT_THAT(told, ElementsAre()) << "without colours, nothing may be reported";
  for (const float red : {0.0f, 0.1f, 0.2f, 0.7f, 1.0f}) tuning_.stepColors.push_back({red, 0, 0, 1});
  // The five colours are spread evenly over the steps from 2 to 12, so the position in the list is
  // (value - 2) * 4 / 10. For 7 it is 2, exactly the third colour. For 8 it is 2.4, which blends
  // 0.2 and 0.7 to 0.2 + 0.4 * 0.5 = 0.4. From 12 on, the last colour stays.
  for (const int value : {2, 7, 8, 12, 16}) LevelFinishFeelEvents::RaiseMultiplierStepped(value);
  EXPECT_THAT(told, ElementsAre(0, FloatNear(0.2f, 0.001f), FloatNear(0.4f, 0.001f), 1, 1));
}

// Beside the score, the label has less space than in the middle.
TEST_F(MultiplierTest, WideNumbersStayOnTheScreen) {
  tuning_.offsetFromScore = {370, 0};
  tuning_.baseScale = tuning_.maxScale = 3;
  label_->SetStyle({.size = 130});
  LevelFinishFeelEvents::RaiseMultiplierStepped(27);
  // TextSize does not contain the scale of the label, so the right edge is the centre plus half
  // the enlarged width.
  const auto right = [&] { return label_->Area().Center().x + label_->TextSize().x * label_->Place().Scale().x / 2; };
  for (const int value : {28, 29}) {
    for (int i = 0; i < 30; ++i) {
      Run(0.01);
      // The label may still be moving or growing during the first 21 frames. After that it has to
      // fit, with a tolerance of 1. Each pass measures the number raised before it, first 27 and
      // then 28.
      if (i > 20) EXPECT_LE(right(), Canvas::ScreenSize().x - tuning_.screenMargin + 1) << value;
    }
    LevelFinishFeelEvents::RaiseMultiplierStepped(value);
  }
}

TEST_F(MultiplierTest, TheLabelReturnsToItsPlaceForTheNextLevel) {
  Add<ScoreBankFeedback>([this](ScoreBankFeedback& bank, Rect&) { bank.scoreAnchor = score_; });
  const Vec2 home = label_->Area().Position();
  PayOff(100, 200, 2);
  // The payoff leaves the label somewhere else, so the next bonus and its first step have to bring
  // it back.
  EXPECT_NE(label_->Area().Position(), home);
  LevelFinishFeelEvents::RaiseBonusStarted();
  LevelFinishFeelEvents::RaiseMultiplierStepped(2);
  EXPECT_EQ(label_->Area().Position(), home);
}

TEST_F(MultiplierTest, TheScoreCountsUpToItsFinalValue) {
  // The count has to work without a bank too. With and without one, the scores passed on must
  // start at 100, must not go down, and must end at exactly 1600.
  for (const bool hasBank : {false, true}) {
    if (hasBank) Add<ScoreBankFeedback>([this](ScoreBankFeedback& bank, Rect&) { bank.scoreAnchor = score_; });
    const std::vector<std::int64_t> shown = PayOff(100, 1600, 16);
    ASSERT_GT(shown.size(), 10);
    EXPECT_TRUE(std::ranges::is_sorted(shown));
    EXPECT_EQ(shown.front(), 100);
    EXPECT_EQ(shown.back(), 1600);
    EXPECT_FALSE(label_->Object().IsActive());
  }
}

TEST_F(MultiplierTest, OnlyThePointsOfThisLevelAreMultipliedOnTheScreen) {
  Add<ScoreBankFeedback>([this](ScoreBankFeedback& bank, Rect&) { bank.scoreAnchor = score_; });
  LevelPoints& points = Add<LevelPoints>([this](LevelPoints& part, Rect& area) {
    Group& group = area.AddChild<Group>("Points", Layout::Center({400, 100}));
    part.total = digits_;
    part.root = group.Area();
    part.group = group;
    part.label = group.Area().AddChild<Label>("Value", Layout::Fill());
  });
  First<MultiplierFeedback>()->levelPoints = points;
  // A label under an inactive parent counts as empty, even if its text is still set.
  const auto textOf = [](const Label& label) { return label.Object().IsActiveInScene() ? label.Text() : ""; };
  // The level brings 50 points, tripled to 150. With 1000 earlier points, the total shows 1000
  // beside 50, then beside 150, and then counts up to 1150. Without earlier points there is
  // nothing to add to, so the total stays empty until the 150 appear in it in one step.
  for (const int before : {1000, 0}) {
    PlayerScoreSystem::SetTotal(before + 50);
    const RoutineHandle payoff =
        score_.StartRoutine(LevelFinishFeelEvents::Payoff(before + 50, before + 150, 3, PlayerScoreSystem::SetScore));
    std::vector<std::string> seen;
    for (int i = 0; i < 300 && payoff.IsRunning(); ++i) {
      Run(0.01f);
      const std::string now = textOf(digits_) + "|" + textOf(*points.label);
      // Equal states in a row are stored once, so the list holds the order of what the player
      // sees, whatever its timing.
      if (seen.empty() || seen.back() != now) seen.push_back(now);
    }
    ASSERT_GE(seen.size(), 3);
    EXPECT_EQ(seen[0], before > 0 ? "1000|50" : "|50");
    EXPECT_EQ(seen[1], before > 0 ? "1000|150" : "|150");
    EXPECT_EQ(seen.back(), before > 0 ? "1150|" : "150|");
    EXPECT_EQ(seen.size() > 3, before > 0) << "the score must count up if it contains other points";
    EXPECT_EQ(PlayerScoreSystem::Total(), before + 150);
  }
}

TEST_F(MultiplierTest, WithoutDelaysThePayoffEndsImmediately) {
  tuning_.payoffDelay = tuning_.countUpDuration = tuning_.payoffTail = 0;
  std::int64_t shown = 0;
  const RoutineHandle payoff =
      digits_.StartRoutine(LevelFinishFeelEvents::Payoff(100, 300, 3, [&shown](std::int64_t value) { shown = value; }));
  // A routine runs up to its first wait as soon as it is started. With all times at 0 there is no
  // wait, so the final score has arrived before a frame has passed.
  EXPECT_EQ(shown, 300);
  EXPECT_FALSE(payoff.IsRunning());
}

TEST_F(MultiplierTest, TheScoreCountsUpWhenItsBankIsDisabledOrDestroyed) {
  for (const bool isDestroyed : {false, true}) {
    ScoreBankFeedback& bank = Add<ScoreBankFeedback>([this](ScoreBankFeedback& it, Rect&) { it.scoreAnchor = score_; });
    // The payoff is under way when its bank goes away. It must carry on without the bank and still
    // count up, not stop or jump to the end.
    CallAfter(&digits_, RealSeconds(0.1), [&] { isDestroyed ? bank.Object().Destroy() : bank.SetEnabled(false); });
    EXPECT_GT(PayOff(100, 1600, 16).size(), 10);
  }
}

TEST_F(MultiplierTest, TheScoreKeepsItsSizeWhenPointsHaveJustLanded) {
  const ConfigOverride feel(VTL_LevelFinishFeelConfig{.enabled = true});
  // Takes the place of the fixture's on_ for this test, so that the payoff runs with
  // multiplierScore off.
  const ConfigOverride streakOnly(VTL_ScoreStreak{.levelScore = true, .multiplierScore = false});
  screen_.Object().Add<LevelFinishFeelController>().scoreAnchor = score_;
  Add<ScoreBankFeedback>([this](ScoreBankFeedback& bank, Rect&) { bank.scoreAnchor = score_; }).Land(false);
  Run(0.05);
  // The landing still enlarges the score. A payoff that took this for the normal size would return
  // to it and leave the score too large.
  EXPECT_GT(score_.Place().Scale().x, 1);
  tuning_.payoffDelay = 0;  // as if the player had shortened the end of the level
  PayOff(100, 1600, 16);
  EXPECT_EQ(score_.Place().Scale(), Vec3(1, 1, 1));
}

TEST_F(HudTest, WithoutATuningAssetOnlyTheScoreCountsUp) {
  // The capture has to begin before the part is added, because the warning is expected by the time
  // Add returns.
  const LogCapture log;
  MultiplierFeedback& feedback = Add<MultiplierFeedback>(
      [](MultiplierFeedback& part, Rect& area) { part.multiplierRoot = area.AddPanel("Value", Layout::Fill()); });
  EXPECT_NE(log.text.find("MultiplierFeedback has no tuning asset assigned."), std::string::npos);
  EXPECT_FALSE(feedback.multiplierRoot->Object().IsActive());
  std::int64_t shown = 0;
  // The count must reach 300 even without tuning; a payoff that gave up here would leave the old
  // score on the screen.
  digits_.StartRoutine(feedback.RunPayoff(100, 300, 3, [&shown](std::int64_t value) { shown = value; }));
  Run(2);
  EXPECT_EQ(shown, 300);
}

TEST_F(MultiplierTest, DisablingItRemovesOnlyItsOwnPayoff) {
  const Ref<MultiplierFeedback> feedback = First<MultiplierFeedback>();
  feedback->SetEnabled(false);
  EXPECT_FALSE(LevelFinishFeelEvents::Payoff);
  feedback->SetEnabled(true);
  // Stands for a payoff that someone else has assigned in the meantime. The feedback may clear the
  // slot if it still holds its own function, but not this one.
  LevelFinishFeelEvents::Payoff = [](auto...) -> Routine { co_return; };
  feedback->SetEnabled(false);
  // Reads and empties the slot in one go, so that this function does not stay behind for later
  // tests.
  EXPECT_TRUE(std::exchange(LevelFinishFeelEvents::Payoff, nullptr));
}

TEST_F(MultiplierTest, TheFinalHitSlowsTheGameUntilThePayoffEnds) {
  const ConfigOverride feel(VTL_LevelFinishFeelConfig{.enabled = true});
  LevelFinishFeelEvents::RaiseFinalHit(nullptr, {});
  Run(0.05);
  EXPECT_FLOAT_EQ(Clock::TimeScale(), 0.3f);
  PayOff(1, 2, 2);
  EXPECT_EQ(Clock::TimeScale(), 1);
}

// ---- the offer ----

class OfferTest : public HudTest {
 protected:
  // The offer is built while the members are initialized, which works because HudTest has already
  // set up the screen. answers_ is declared later, but it is not used before Show is called.
  BonusEndUI& offer_ = Add<BonusEndUI>([](BonusEndUI& part, Rect& area) {
    part.canvasGroup = area.AddChild<Group>("Group", Layout::Fill());
    part.panel = area.AddPanel("Panel", Layout::Fill()).Place();
    part.timerTxt = area.AddPanel("Row", Layout::Fill()).AddChild<Label>("Timer", Layout::Fill());
    part.finishXTxt = area.AddChild<Label>("Value", Layout::Fill());
    part.increasePlatformsTxt = area.AddChild<Label>("More", Layout::Fill());
    // The gold panel rests in Hidden at a quarter of its size, and the trigger lets it grow to
    // full size in 0.3 s. A reset has to bring it back to {0, 30}.
    Animator& gold = area.AddPanel("Gold", Layout::Center({100, 100}, {0, 30})).Object().Add<Animator>();
    AnimatorStates states;
    states.Add("Hidden", [](Animator& it) { return it.Place().ScaleTo(0.25f, 0); });
    states.Add("Showing", [](Animator& it) { return it.Place().ScaleTo(1, 0.3f); });
    states.OnTrigger("Show", "Showing");
    gold.SetStates(states);
    part.finishPlatformAnim = gold;
  });
  std::vector<std::string> answers_;
  void Show() {
    // The first callback stands for going on and the second for declining, so answers_ records
    // which of them came, and how often.
    offer_.Show([this] { answers_.emplace_back("on"); }, [this] { answers_.emplace_back("no"); });
  }
};

TEST_F(OfferTest, IsAnsweredOnce) {
  Show();
  Show();
  Run(1);
  EXPECT_TRUE(offer_.canvasGroup->IsInteractable());
  offer_.NoThanksFunc();
  offer_.NoThanksFunc();
  EXPECT_THAT(answers_, ElementsAre("no"));
  EXPECT_FALSE(offer_.canvasGroup->IsInteractable());
}

TEST_F(OfferTest, StaysClosedWhenAnsweredImmediately) {
  Show();
  offer_.NoThanksFunc();
  // The opening could still finish after the answer. It must not make the buttons react again.
  Run(1);
  EXPECT_THAT(answers_, ElementsAre("no"));
  EXPECT_FALSE(offer_.canvasGroup->IsInteractable());
}

TEST_F(OfferTest, TheBackKeyDeclines) {
  Show();
  Run(1);
  Input::ReportBackKey();
  Run(0.1);
  EXPECT_THAT(answers_, ElementsAre("no"));
}

TEST_F(OfferTest, TheEndOfTheCountdownDeclines) {
  const ConfigOverride countdown(BonusEndContinue{.IsEnabled = true, .AutoHide = true});
  Show();
  // The countdown shows its last second at 2.9 s and has declined by 3.4 s.
  Run(2.9);
  EXPECT_EQ(offer_.timerTxt->Text(), "1");
  EXPECT_THAT(answers_, ElementsAre());
  Run(0.5);
  EXPECT_THAT(answers_, ElementsAre("no"));
}

TEST_F(OfferTest, AHiddenCountdownDoesNotDecline) {
  const ConfigOverride countdown(BonusEndContinue{.IsEnabled = true, .AutoHide = true});
  // Without a visible countdown the player cannot know that time is running out, so the offer has
  // to stay open.
  offer_.timerTxt->Object().SetActive(false);
  Show();
  Run(5);
  EXPECT_THAT(answers_, ElementsAre());
  EXPECT_TRUE(offer_.canvasGroup->IsInteractable());
}

TEST_F(OfferTest, TheCountdownDoesNotDeclineWhileTheOfferIsCovered) {
  const ConfigOverride countdown(BonusEndContinue{.IsEnabled = true, .AutoHide = true});
  Show();
  Run(1);
  offer_.canvasGroup->SetInteractable(false);  // another screen covers the offer
  Run(5);
  // The number runs down to 0 all the same, but at the end the offer cannot be tapped, so it must
  // be left unanswered.
  EXPECT_EQ(offer_.timerTxt->Text(), "0");
  EXPECT_THAT(answers_, ElementsAre());
}

// An advert that stays open until the test closes it.
struct LongAdvert : sdk::AdProvider {
  // Static, because the provider itself is handed over in Initialize and the test keeps no pointer
  // to it.
  inline static std::function<void(bool)> close;
  void Initialize(bool) override {}
  // Reports each format as loaded at once, so that a video is ready when the offer asks for one.
  void Load(sdk::AdFormat format) override { Loaded.Raise(format); }
  bool IsLoaded(sdk::AdFormat) const override { return true; }
  bool Show(sdk::AdFormat, const std::string&, std::function<void(bool)> closed) override {
    // Keeping the callback back is what holds the advert open: the offer learns nothing until the
    // test calls `close`.
    close = std::move(closed);
    return true;
  }
  bool ShowBanner() override { return false; }
  void HideBanner() override {}
};

TEST_F(OfferTest, TheCountdownWaitsForTheVideo) {
  const ConfigOverride countdown(BonusEndContinue{.IsEnabled = true, .AutoHide = true});
  sdk::MorvikAds::Initialize(std::make_unique<LongAdvert>(), true);
  Show();
  Run(1);
  // From here on the offer waits for the video. The second tap, the refusal and the countdown,
  // which would have ended about 2 s later, must all remain without an answer for 20 s.
  offer_.ContinueRVFunc();
  offer_.ContinueRVFunc();  // the player may tap again until the video appears
  offer_.NoThanksFunc();
  Run(20);
  EXPECT_THAT(answers_, ElementsAre());
  ASSERT_TRUE(LongAdvert::close);
  LongAdvert::close(true);
  // The extra 5 s show that the countdown does not add a refusal after the player has gone on.
  Run(5);
  EXPECT_THAT(answers_, ElementsAre("on"));
  sdk::MorvikAds::Close();
}

TEST_F(OfferTest, TheGoldenNumberRollsAndStopsAtItsValue) {
  const ConfigOverride progress(BonusEndProgress{.IsEnabled = true});
  offer_.ShowGoldAnim(123);
  Run(0.5);
  // The second call replaces a roll that is still running, so 123 must not come through at the
  // end.
  offer_.ShowGoldAnim(5);
  std::set<std::string> seen;
  for (int i = 0; i < 20; ++i) {
    Run(0.05);
    seen.insert(offer_.finishXTxt->Text());
  }
  EXPECT_GT(seen.size(), 5);
  // By now 1.25 s have passed since the second call, and the roll must have stopped. Single digits
  // get a leading zero, as in x05.
  Run(0.25);
  EXPECT_EQ(offer_.finishXTxt->Text(), "x05");
  EXPECT_EQ(offer_.increasePlatformsTxt->Text(), "+3 Multiplier platforms");
}

TEST_F(OfferTest, TheGoldenNumberCanCountUpInsteadOfRolling) {
  offer_.risesToMultiplier = true;
  // Leaves out the x, because std::stoi below cannot read a text that starts with a letter.
  offer_.finishFormat = "{}";
  offer_.ShowGoldAnim(16);
  int last = 0, changes = 0;
  for (int i = 0; i < 30; ++i) {
    Run(0.05);
    const int shown = std::stoi(offer_.finishXTxt->Text());
    EXPECT_GE(shown, last);
    // exchange stores the new number and returns the old one, so each change is counted once. More
    // than 8 changes on the way to 16 rule out a jump to the end.
    changes += shown != std::exchange(last, shown) ? 1 : 0;
  }
  EXPECT_GT(changes, 8);
  EXPECT_EQ(last, 16);
}

TEST_F(OfferTest, TheGoldenNumberRollsInRealTimeIfConfigured) {
  Clock::SetTimeScale(0.2f);
  for (const bool inRealTime : {true, false}) {
    offer_.rollsInRealTime = inRealTime;
    offer_.ShowGoldAnim(77);  // differs from all numbers that roll past
    // At a time scale of 0.2, these 1.5 s of real time are 0.3 s of game time. That is enough for
    // a roll in real time but not for one in game time, which gets another second of game time
    // from the 5 s below.
    Run(1.5);
    EXPECT_EQ(offer_.finishXTxt->Text() == "x77", inRealTime);
  }
  Run(5);
  EXPECT_EQ(offer_.finishXTxt->Text(), "x77");
}

TEST_F(OfferTest, NoNewPlatformsAreAnnouncedWithoutProgress) {
  offer_.ShowGoldAnim(5);
  EXPECT_EQ(offer_.increasePlatformsTxt->Text(), "");
}

TEST_F(OfferTest, OnlyPlatformsToComeAreAnnounced) {
  const ConfigOverride progress(BonusEndProgress{.IsEnabled = true});
  Base& tower = AddObject("Tower").Add<Base>();
  for (int i = 0; i < 3; ++i) tower.bonusEndPlatforms.push_back(AddObject("Step").Add<BonusEndPlatformView>());
  // One of the three platforms is not active yet, so one is announced. Once all are active, none
  // is still to come and the text must be empty.
  tower.bonusEndPlatforms[1]->Active = false;
  offer_.ShowGoldAnim(5);
  EXPECT_EQ(offer_.increasePlatformsTxt->Text(), "+1 Multiplier platforms");
  tower.bonusEndPlatforms[1]->Active = true;
  offer_.ShowGoldAnim(5);
  EXPECT_EQ(offer_.increasePlatformsTxt->Text(), "");
}

TEST_F(OfferTest, ANewLevelResetsTheOffer) {
  offer_.ShowGoldAnim(5);
  Run(0.5);
  // Position, scale and local height are all displaced, as an animation that was cut off might
  // leave them.
  offer_.finishPlatformAnim->Get<Rect>()->SetPosition({70, 9});
  offer_.finishPlatformAnim->Place().SetScale(0.5f);
  offer_.finishPlatformAnim->Place().SetLocalPosition({0, 7, 0});
  Show();
  // The offer is just opening at this moment, so the reset has to stop that as well. The 2 s below
  // would be long enough for the opening to finish.
  offer_.ResetForNewLevel();
  Run(2);
  EXPECT_EQ(offer_.finishPlatformAnim->Get<Rect>()->Position(), (Vec2{0, 30}));
  EXPECT_EQ(offer_.finishPlatformAnim->Place().Scale().x, 0.25f)
      << "the offer must have the size that it has while hidden";
  EXPECT_EQ(offer_.finishPlatformAnim->Place().LocalPosition().y, 0);
  EXPECT_EQ(offer_.finishXTxt->Text(), "");
  EXPECT_FALSE(offer_.canvasGroup->IsInteractable()) << "the offer of the previous level must not react to taps";
}
TEST_F(BallTest, AFlatMultiplierLiesInTheMiddleOfItsPiece) {
  GameObject& piece = AddObject("Piece");
  BonusEndMultiplierPlatformLabel& label = piece.AddChild("Label").Add<BonusEndMultiplierPlatformLabel>();
  label.AdjustPosition();  // before it has a platform
  label.platform = piece.Add<PlatformMesh>();
  label.platform->angle = 180;
  label.AdjustPosition();
  const Vec3 outward = WayOfPiece(piece.Place(), 180, 1, 1);
  // The label lies 0.83 of the way out, along the middle of the piece, and 0.03 above it.
  EXPECT_LT((label.Place().LocalPosition() - (outward * 0.83f + Vec3{0, 0.03f, 0})).Length(), 0.001f);
  // The sum of the two directions is zero if the label faces inward, exactly against `outward`.
  EXPECT_LT((label.Place().Forward() + outward).Length(), 0.001f);
}

TEST_F(BallTest, AnUprightMultiplierUsesOneOfItsTwoLabels) {
  for (const bool colored : {true, false}) {
    const ConfigOverride look(GraphicSettingsConfig{.useColoredBonusEndMultiplierLabels = colored});
    GameObject& object = AddObject("Platform").AddChild("Label");
    BonusEndMultiplierBillboardLabel& label = object.Add<BonusEndMultiplierBillboardLabel>();
    label.coloredLabel = object.AddChild("Coloured").Add<Renderer>();
    label.labelOld = object.AddChild("Old").Add<Renderer>();
    // The choice between the two labels has to be made within the first frame.
    Run(0.01);
    EXPECT_EQ(label.coloredLabel->Object().IsActive(), colored);
    EXPECT_EQ(label.labelOld->Object().IsActive(), !colored);
  }
}

// The label must not fly past the camera with the pieces of its platform.
TEST_F(BallTest, AnUprightMultiplierIsHiddenWithoutItsPlatform) {
  GameObject &label = AddObject("Platform").AddChild("Label"), &sign = AddObject("Sign");
  label.Add<BonusEndMultiplierBillboardLabel>();
  // The sign has no parent from the start, while the label loses its own below. Both end up
  // without one, so the component has to remember whether it ever had a platform.
  sign.Add<BonusEndMultiplierBillboardLabel>();
  Run(0.01);
  EXPECT_TRUE(label.IsActive());
  // Keep::World leaves the label where it is, so that the loss of its parent is the only change.
  label.Place().SetParent(nullptr, Transform::Keep::World);
  Run(0.01);
  EXPECT_FALSE(label.IsActive());
  EXPECT_TRUE(sign.IsActive()) << "a sign that never had a platform must stay visible";
}

}  // namespace
}  // namespace game
