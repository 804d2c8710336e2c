#include "engine/render/Material.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/island/panels/MasterLayout.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/run/finish/BonusEndCloseTypeSwitch.h"
#include "game/run/finish/BonusEndUI.h"
#include "game/run/finish/BonusTransitionFeedback.h"
#include "game/run/finish/FinalLanding.h"
#include "game/run/finish/FinishHitFeedback.h"
#include "game/run/finish/HudBurst.h"
#include "game/run/finish/LevelEndHurry.h"
#include "game/run/finish/LevelPoints.h"
#include "game/run/finish/MultiplierFeedback.h"
#include "game/run/finish/ScoreBankFeedback.h"
#include "game/run/finish/ScoreStreakView.h"
#include "game/run/hud/GameplayProgressBar.h"
#include "game/run/hud/GameplayScoreWidget.h"
#include "game/run/tower/colorSchemen.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/Ball.h"
#include "scenes/run/Segments.h"
#include "scenes/run/finish/FinishTemplates.h"
#include "scenes/run/finish/LevelEndTuning.h"

namespace scenes {
using namespace game;

namespace {
// A layer that can fade, and lets all touches through.
Group& AddLayer(Rect& parent, const char* name, const Layout& layout) {
  Group& group = parent.AddChild<Group>(name, layout);
  group.SetBlocksTouches(false);
  group.SetAlpha(0);
  return group;
}

// Above a banner, and below all platforms.
Layout AtFoot(float height) { return Layout::Bottom({1000, height}, 50 + RoomForBanner()); }

// ---- outside the controller, which deactivates everything below it if only the streak is on ----

void AddBank(Rect& screen, Rect& score) {
  HudBurst& burst = screen.AddChild<HudBurst>("Score burst", Layout::Top({10, 10}, 230));
  ScoreBankFeedback& bank = score.Object().Add<ScoreBankFeedback>();
  bank.scoreAnchor = score;
  bank.burst = burst;
  bank.scoreTintColor = Hue::Leaf.top;
  bank.scorePunch = 0.18f;
  bank.flyDuration = 0.28f;
  bank.flyEase = Ease::InCubic;  // an ease with a backswing would move long numbers off the screen
  bank.countUpDuration = 0.35f;
}

// Shows the streak only together with the score. Place it on the score's object: without a score, as in a mission, the
// streak's points have no target.
class BringsStreak : public Component {
 public:
  Ref<GameObject> streak;

 private:
  void OnEnabled() override { streak->SetActive(true); }
  void OnDisabled() override {
    if (streak) streak->SetActive(false);
  }
};

// Between praise, purse and the offer of a life, where the ball never covers it.
void AddStreak(Rect& screen, Ref<GameplayProgressBar> progress) {
  const Vec2 corner{1, 1}, middle{0.5f, 0.5f};
  Group& group = AddLayer(screen, "Streak", {corner, corner, middle, {-166, -378}, {224, 120}});
  ScoreStreakView& view = screen.Object().Add<ScoreStreakView>();
  view.streakRoot = group.Area();
  view.streakGroup = group;
  view.tierScales = {1, 1.03f, 1.06f, 1.09f, 1.12f};
  view.growPunch = 0.12f;
  view.tierUpPunch = 0.18f;  // a larger punch would leave the screen
  view.bankBurstMinCount = 3;
  view.dropDuration = 0.12f;  // short, since the lost run's progress appears in this place next
  view.rainbowSaturation = 0.65f;
  TextStyle points = kit::Grouped(kit::Outlined(104, "2A1B5E", "2A1B5E60"));
  points.bottomColor = Color::Hex("D8D0E0");
  points.bevel = 3;
  view.streakLabel = kit::AddText(group.Area(), "Points", Layout::Fill(), points);
  view.streakLabel->Place().SetLocalRotation(Rotation::Euler(0, 0, 8));
  view.progressBar = progress;
}

// ---- below the controller ----

void AddFinishHit(Rect& feast) {
  Rect& area = feast.AddPanel("Finish hit", Layout::Fill());
  FinishHitFeedback& hit = area.Object().Add<FinishHitFeedback>();
  Group& white = AddLayer(area, "White", Layout::Fill());
  white.Area().AddChild<Picture>("Screen", Layout::Fill());
  Group& text = AddLayer(area, "Word", AtFoot(180));
  kit::AddText(text.Area(), "Text", Layout::Fill(), kit::Gold(150), Say("FINISH"), kit::GoldTop);
  hit.textRoot = text.Area();
  hit.textGroup = text;
  AnimatorStates flash;
  flash.Add("Dark", [](Animator& it) { return it.Get<Group>()->FadeTo(0, 0); });
  flash.Add("Flash", [](Animator& it) {
    Group& screen = *it.Get<Group>();
    return Sequence().Then(screen.FadeTo(0.5f, 0)).Then(screen.FadeTo(0, 0.35f)).InRealTime();
  });
  Animator& timeline = white.Object().Add<Animator>();
  timeline.SetStates(flash);
  hit.flashWhiteTimeline = timeline;
  hit.tuning = &FinishHitTuning();
}

// Below the score, and above the ball.
LevelPoints& AddLevelPoints(Rect& screen, Rect& score) {
  Rect& place = screen.AddPanel("Level points", Layout::Top({900, 190}, 352));
  LevelPoints& points = screen.Object().Add<LevelPoints>();
  points.total = score.Get<GameplayScoreWidget>()->currentScoreLabel;
  points.burst = place.AddChild<HudBurst>("Sparks", Layout::Center({10, 10}));
  Group& group = AddLayer(place, "Points", Layout::Fill());
  points.root = group.Area();
  points.group = group;
  points.label = kit::AddText(group.Area(), "Value", Layout::Fill(), kit::Grouped(kit::Gold(170)), "", kit::GoldTop);
  return points;
}

void AddMultiplier(Rect& feast, LevelPoints& points) {
  Rect& area = feast.AddPanel("Multiplier", Layout::Fill());
  MultiplierFeedback& multiplier = area.Object().Add<MultiplierFeedback>();
  Group& group = AddLayer(area, "Label", Layout::Top({600, 150}, 380));
  multiplier.multiplierRoot = group.Area();
  multiplier.multiplierGroup = group;
  multiplier.multiplierLabel =
      kit::AddText(group.Area(), "Value", Layout::Fill(), kit::Outlined(130, "2A1B5E", "2A1B5E60"));
  multiplier.levelPoints = points;
  multiplier.tuning = &MultiplierTuning();
  feast.Object().Add<FinalLanding>().height = ringThickness / 2 + ballRadius;
}

// Paints golden light at the edges of the screen.
void PaintGlow(Brush& brush, Vec2 size) {
  const Color gold = Color::Hex("FFC22E");
  const float reach = size.y * 0.3f;
  brush.Box({0, size.y - reach}, size, {.top = gold, .bottom = gold.WithAlpha(0)});
  brush.Box({0, 0}, {size.x, reach}, {.top = gold.WithAlpha(0), .bottom = gold});
}

void AddGold(Rect& feast) {
  Rect& area = feast.AddPanel("Gold", Layout::Fill());
  BonusTransitionFeedback& gold = area.Object().Add<BonusTransitionFeedback>();
  Group& glow = AddLayer(feast.FindAbove<Canvas>()->Area(), "Glow", Layout::Fill());
  glow.Place().SetChildIndex(0);  // behind the score
  glow.Area().AddChild<Drawing>("Edges", Layout::Fill()).SetPainter(PaintGlow);
  gold.glowLayer = glow;
  gold.backgroundMidColors =
      Gradient({{0, Color::Hex("FF9A3D")}, {0.5f, Color::Hex("FF6F5E")}, {1, Color::Hex("C03F9E")}});
  gold.backgroundMainColors =
      Gradient({{0, Color::Hex("FFF0B0")}, {0.5f, Color::Hex("FFE07A")}, {1, Color::Hex("FFC22E")}});
  gold.goldFeverMaterial = Material::Named("gold");
}

// ---- the golden multiplier, and the offer to continue ----

// The number grows, tumbles and flies into the points of the level, which it multiplies at that moment. The text below
// stays behind.
AnimatorStates GoldStates(Rect& gold, Group& below, Rect& points) {
  const Vec2 home = gold.Position();
  AnimatorStates states;
  states.Add("Hidden", [](Animator& it) { return it.Get<Group>()->FadeTo(0, 0); });
  states.Add("Showing", [home, below = Ref<Group>(below), points = Ref<Rect>(points)](Animator& it) {
    Rect& area = *it.Get<Rect>();
    area.SetPosition(home);
    const Vec2 target = PositionAt(area, points->Center());
    return Sequence()
        .Then(it.Place().ScaleTo(0.3f, 0))
        .Then(it.Get<Group>()->FadeTo(1, 0.12f))
        .With(it.Place().ScaleTo(1, 0.3f).Ease(Ease::OutBack, 2))
        .With(below->FadeTo(1, 0.3f))
        .Pause(0.95f)
        .Then(below->FadeTo(0, 0.05f))
        .Then(area.MoveTo(target, 0.2f).Ease(Ease::InCubic))
        .With(it.Place().ScaleTo(0.5f, 0.2f).Ease(Ease::InQuad))
        .Then(it.Get<Group>()->FadeTo(0, 0))
        .InRealTime();
  });
  states.OnTrigger("Show", "Showing");
  return states;
}

void AddBonusEnd(Rect& screen, Rect& points) {
  BonusEndUI& offer = screen.AddChild<BonusEndUI>("Bonus end", Layout::Fill());
  Rect& area = *offer.Get<Rect>();

  Group& gold = AddLayer(area, "Golden multiplier", AtFoot(260));
  offer.confettiGold = gold.Area().AddChild<HudBurst>("Confetti", Layout::Center({10, 10}));
  offer.finishXTxt = kit::AddText(gold.Area(), "Value", Layout::Fill(), kit::Gold(202), "", kit::GoldTop);
  offer.finishFormat = "{0}x";     // the same format as on the platforms
  offer.rollsInRealTime = true;    // the number stops before it flies to the score
  offer.risesToMultiplier = true;  // a higher number before the final one would look like a loss
  Group& below = AddLayer(gold.Area(), "More platforms", Layout::Bottom({1000, 60}, -42));
  offer.increasePlatformsTxt =
      kit::AddText(below.Area(), "Text", Layout::Fill(), kit::Outlined(46, "2A1B5E", "2A1B5E60"));
  Animator& animator = gold.Object().Add<Animator>();
  animator.SetStates(GoldStates(gold.Area(), below, points));
  offer.finishPlatformAnim = animator;

  Group& group = AddLayer(area, "Offer", Layout::Center({820, 620}));
  group.SetInteractable(false);
  offer.controls = group.Area().AddChild<GuardedGroup>("Controls", Layout::Fill());
  Rect& panel = kit::AddPanel(offer.controls->Area(), "Panel", Layout::Center({820, 620}), Say("GO_DEEPER"));
  kit::AddPicture(panel, "Star", Layout::Top({170, 170}, 76), "icons/glowing-star!");
  Rect& timer = panel.AddPanel("Countdown", Layout::Top({200, 130}, 96));  // only shown in some configurations
  offer.timerTxt = kit::AddText(timer, "Seconds", Layout::Fill(), kit::Title(100, Hue::Mango));
  offer.canvasGroup = group;
  offer.panel = panel.Place();
  Button& goOn = kit::AddButton(panel, "Continue", Layout::Center({600, 150}, {0, -50}), Hue::Grape, Say("GO_ON"),
                                "icons/clapper-board!");
  goOn.Clicked.Add(&offer, &BonusEndUI::ContinueRVFunc);
  offer.continueButton = goOn;
  Button& no = kit::AddButton(panel, "No thanks", Layout::Center({420, 104}, {0, -212}), Hue::Milk, Say("NO_THANKS"));
  Button& close = kit::AddCloseButton(panel);
  for (Button* button : {&no, &close}) button->Clicked.Add(&offer, &BonusEndUI::NoThanksFunc);
  BonusEndCloseTypeSwitch& closing = panel.Object().Add<BonusEndCloseTypeSwitch>();
  closing.type0 = no.Object();
  closing.type1 = close.Object();
}
}  // namespace

void AddLevelEndHud(Rect& screen, Rect& score, Ref<GameplayProgressBar> progress, Ref<colorSchemen> colours) {
  AddBank(screen, score);
  Rect& streak = screen.AddPanel("Beside score", Layout::Fill());
  AddStreak(streak.AddPanel("Streak view", Layout::Fill()), progress);  // removes itself if streaks are off
  score.Object().Add<BringsStreak>().streak = streak.Object();
  // Also covers the area outside the safe area.
  Rect& feast = screen.FindAbove<Canvas>()->Area().AddPanel("Feast", Layout::Fill());
  LevelFinishFeelController& controller = feast.Object().Add<LevelFinishFeelController>();
  controller.scoreAnchor = score;
  controller.hudCanvas = screen.FindAbove<Canvas>();
  controller.colorScheme = colours;
  feast.Object().Add<LevelEndHurry>();
  AddGold(feast);
  AddFinishHit(feast);
  LevelPoints& points = AddLevelPoints(screen, score);
  AddMultiplier(feast, points);
  AddBonusEnd(screen, *points.root);
}

}  // namespace scenes
