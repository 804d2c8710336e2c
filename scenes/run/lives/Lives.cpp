/*
 * Builds the display of lives in a run: the row of hearts, a red glow at the upper and lower
 * edges, a breaking heart, the offer of one more life and a countdown. The parts are handed to
 * LifeSystemView, AudioRvButton and LifeReviveCountdown. The configured number of starting lives
 * sets the length of the row and what depends on it. AddLives() has to run before AddExtraLife(),
 * which completes the view that the first one created.
 */
#include "scenes/run/lives/Lives.h"

#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/config/ModeConfigs.h"
#include "game/run/adverts/AudioRvButton.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/lives/LifeReviveCountdown.h"
#include "game/run/lives/LifeSystemView.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

// Paints two bands that are full red at the outer edge and clear towards the middle. Their height
// is a share of the width: on a canvas 1000 wide, each is 220 high.
static void PaintDanger(Brush& brush, Vec2 size) {
  const Color red = Color::Hex("F8436F").WithAlpha(0.75f);
  const float reach = size.x * 0.22f;
  brush.Box({0, size.y - reach}, size, {.top = red, .bottom = red.WithAlpha(0)});
  brush.Box({0, 0}, {size.x, reach}, {.top = red.WithAlpha(0), .bottom = red});
}

static int HeartCount() { return Config<KWZLifeSystemConfig>().StartLives; }
// Each heart is 72 wide and takes a step of 82. Three hearts give 264: the last one starts at 178
// and ends at 250, which leaves 14 at the right, as at the left.
static float WidthOfLives() { return 18 + 82 * static_cast<float>(HeartCount()); }

// Hides the hearts while the texts about a lost run are shown.
class GivesWayToFailure : public Component {
  void OnCreated() override { FSMManager::onGamePhaseChanged.Add(this, &GivesWayToFailure::Follow); }
  void Follow(GamePhase, GamePhase phase) {
    // Needs a Group on the same object, so AddLives() adds that one first.
    Group& hearts = *Get<Group>();
    // A fade that is still running would go on lowering the alpha that is set next. After the
    // reset, any phase other than FAILURE shows the hearts at once.
    StopTweens(hearts);
    hearts.SetAlpha(1);
    if (phase == GamePhase::FAILURE) hearts.FadeTo(0, 0.15f).Play(hearts);
  }
};

void AddLives(Rect& canvas, Rect& screen, Rect& belowSettings, Rect& praise, Rect& best) {
  Group& vignette = canvas.AddChild<Group>("Danger", Layout::Fill());
  vignette.SetBlocksTouches(false);
  vignette.Area().AddChild<Drawing>("Edges", Layout::Fill()).SetPainter(PaintDanger);

  Rect& area = belowSettings.AddPanel("Lives", Layout::TopLeft({WidthOfLives(), 84}, {36, 312}));
  area.Object().Add<Group>();
  area.Object().Add<GivesWayToFailure>();
  LifeSystemView& view = area.Object().Add<LifeSystemView>();
  view.hitVignette = vignette;
  // Four hearts make the row 346 wide, up to 382 from the left, and then the praise and the best
  // score are handed over to make room. With three or fewer, the view gets neither.
  if (constexpr int besidePraise = 3; HeartCount() > besidePraise) {
    view.scoreGroup = praise;
    view.bestScore = best;
    view.scoreGroupPositionOffset = 96;
  }
  // Grows towards the middle of the screen.
  Rect& row = area.AddPanel("Hearts", {.from = {0, 0}, .to = {1, 1}, .pivot = {0, 0.5f}});
  view.groupUI = row.Object();
  kit::AddGround(row, [](Brush& brush, Vec2 size) { Moulded(brush).Purse({}, size); });
  for (int i = 0; i < HeartCount(); ++i) {
    const Layout place = Layout::At({0, 0.5f}, {72, 72}, {14 + static_cast<float>(i) * 82, 0});
    view.hearts.push_back(kit::AddPicture(row, "Heart", place, "icons/red-heart!").Place());
  }
  // A share of the width, so that a longer row grows by the same 79 units: about 0.3 for three
  // hearts, 0.18 for five.
  view.groupPunch = 79 / WidthOfLives();  // limited by the score beside the hearts
  view.HeartAnimationDelay = 0.2f;
  view.HeartAnimationDuration = 0.5f;
  const Layout overClouds = Layout::Bottom({240, 240}, 130);  // below the next rings
  // A canvas of its own gives the broken heart a drawing order that does not depend on its place
  // among the children of the screen.
  Canvas& overFeverButton = screen.AddPanel("Over boosters", Layout::Fill()).Object().Add<Canvas>();
  overFeverButton.SetOrder(1);
  view.heartBreakFX =
      kit::AddPicture(overFeverButton.Area(), "Broken heart", overClouds, "icons/broken-heart!").Place();
}

// Appears after the video has closed, so that the player sees the reward.
class SpringsIn : public Component {
  void OnEnabled() override {
    // Zero at once, or the heart would stand there in full size during the delay. This runs again
    // each time the object is enabled, and in real time, so a halted game clock does not hold it
    // up.
    Place().SetScale(0);
    Place().ScaleTo(1, 0.4f).Ease(Ease::OutBack, 4).Delay(0.2f).InRealTime().Play(this);
  }
};

void AddExtraLife(Rect& screen, Rect& belowSettings) {
  Rect& area = screen.AddPanel("Extra life", Layout::Fill());
  AudioRvButton& offer = area.Object().Add<AudioRvButton>();
  // The button stays visible during the first rings of a run.
  const Layout belowStreak = Layout::TopRight({236, 118}, {34, 460});
  Button& button = kit::AddButton(area, "Extra life", belowStreak, Hue::Grape, "+1 <sprite name=\"icons/red-heart!\">",
                                  "icons/clapper-board!");
  offer.button = button;
  offer.buttonObject = button.Object();
  Picture& track = button.Area().AddChild<Picture>("Time", Layout::Bottom({190, 16}, -28));
  track.SetColor(kit::Ink.WithAlpha(0.5f));
  track.SetRounding(9);
  // Inset by 3, with a rounding smaller by the same 3, so that both curves run parallel.
  Picture& left = track.Area().AddChild<Picture>("Left", Layout::Fill(3));
  left.SetColor(kit::GoldTop);
  left.SetRounding(6);
  offer.timerImage = left;
  Picture& life = kit::AddPicture(belowSettings, "Life", Layout::TopLeft({92, 92}, {42, 312}), "icons/red-heart!");
  life.Object().Add<SpringsIn>();
  offer.reviveInfo = life.Object();
  // Dereferenced without a check: belowSettings must be the rectangle that was given to
  // AddLives().
  LifeSystemView& lives = *belowSettings.FindBelow<LifeSystemView>();
  lives.extraLife = life.Area();
  // The heart starts at 42. Moved by the width of three hearts it comes to 306, just past the end
  // of the row at 300.
  lives.extraLifePositionOffset = WidthOfLives();

  Rect& countdown = screen.AddPanel("Revive countdown", Layout::Center({420, 420}, {0, 160}));
  kit::AddPicture(countdown, "Heart", Layout::Fill(), "icons/red-heart!");
  countdown.Object().Add<LifeReviveCountdown>().countdownText =
      kit::AddText(countdown, "Seconds", Layout::Center({300, 220}, {0, 10}), kit::Title(170, Hue::Coral));
}
}  // namespace scenes
