/*
 * Plays one climb from the flight of the level's score to the arrival at the new rank. Show resets
 * the screen and starts Play, which runs through to Arrive; Skip stops it and goes to Arrive
 * directly. ShowShare moves the list and the player's row by the same share of the way, so they
 * stay in step. After the arrival a timer raises Finish by itself, unless he has turned to a video
 * or the leagues in the meantime.
 */
#include "game/meta/rewards/leagues/DynamicLeaderboardScreen.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/flow/GameManager.h"
#include "game/flow/SceneLoader.h"
#include "game/kits/HapticController.h"
#include "game/meta/rewards/leagues/DynamicLeaderboardContentView.h"
#include "game/meta/rewards/leagues/LeaderboardPlayerListItemView.h"
#include "game/meta/rewards/leagues/LeagueLeaderboardView.h"
#include "game/meta/rewards/leagues/LeaguesManager.h"
#include "game/sound/SagaMapSoundManager.h"
#include "game/texts/AbbrevationUtility.h"
#include "game/ui/hud/Confetti.h"

namespace game {
static constexpr float pause = 0.6f, climbTime = 2;
static constexpr double restAtTheTop = 0.9, rest = 2.5;

void DynamicLeaderboardScreen::OnCreated() {
  // Taken once, before any flight has moved the label; Show puts it back here for each climb.
  plusSocketBottom_ = plusScoreText->Area().Position();
  multiplierButton->Clicked.Add(this, [this] {
    StayOpen();
    multiplierButton->SetInteractable(false);
    MultiplierClick.Raise();
  });
  noThanksButton->Clicked.Add(this, [this] { Finish.Raise(); });
  toMapButton->Clicked.Add(this, [this] {
    // Set before Finish is raised, so whoever answers Finish already finds it.
    if (const auto game = GameManager::Instance()) game->isOpenMap = true;
    Finish.Raise();
  });
  leaguesButton->Clicked.Add(this, [this] {
    StayOpen();
    LeaguesManager::Instance()->OpenLeagueTab();
  });
  skipButton->Clicked.Add(this, &DynamicLeaderboardScreen::Skip);
}

// He looks at something else, maybe while he still climbs.
void DynamicLeaderboardScreen::StayOpen() {
  // The flag covers a click before the arrival, as Arrive then starts no timer. Stopping covers a
  // click after it, when the timer is already running.
  staysOpen_ = true;
  wayOn_.Stop();
}

void DynamicLeaderboardScreen::Show(const LeaderboardClimb& shown) {
  // An earlier run must end first, or its steps would go on in the new climb.
  StopRoutines();
  StopTweens(this);
  // Copied before the rest, which reads climb_. DynamicLeaderboardContentView::SetClimb keeps only
  // an address, so it is given this member and not the caller's object.
  climb_ = shown;
  hasVideo_ = waysOnShown_ = staysOpen_ = false;
  league->SetUpView(*climb_.league);
  content->SetClimb(climb_);
  playerListItem->UpdateView(climb_.GetPlayerItem(), *climb_.league);
  playerListItem->Place().SetScale(1);
  ShowShare(0);
  for (const Ref<Button>& way : {multiplierButton, noThanksButton, leaguesButton, toMapButton}) {
    way->Object().SetActive(false);
  }
  skipButton->Object().SetActive(true);
  plusScoreText->Object().SetActive(climb_.score > 0);
  plusScoreText->SetText("+" + AbbrevationUtility::AbbreviateScore(static_cast<double>(climb_.score)));
  plusScoreText->Area().SetPosition(plusSocketBottom_);
  StartRoutine(Play());
}

// Turns a share into rows: 0.5 of a climb over 6 places is row 3.
void DynamicLeaderboardScreen::ShowShare(double share) {
  content->ShowPlace(static_cast<float>(share * climb_.Places()));
  playerListItem->RankUp(climb_, share);
}

// The score flies after 0.6 seconds, the climb and the ways on begin at 1.2, and he arrives at
// 3.2.
Routine DynamicLeaderboardScreen::Play() {
  SpringUp(league->trophy->Place(), 0.45f, 0.6f).Play(this);
  SpringUp(content->Place(), 0.4f, 0.86f).Play(this);
  SpringUp(plusScoreText->Place(), 0.3f).Play(this);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::SmallStar);
  co_await Seconds(pause);
  FlyScore();
  co_await Seconds(pause);
  plusScoreText->Object().SetActive(false);
  ShowWaysOn();
  const Curve& way = climb_.league->leaderboardSettings.scrollCurve;
  // Linear, because the league's own curve already shapes the movement; another easing would
  // distort it.
  Change(0, 1, climbTime, [this, &way](double time) { ShowShare(way.At(static_cast<float>(time))); })
      .Ease(Ease::Linear)
      .Play(this);
  playerListItem->Place().ScaleTo(1.04f, 0.25f).Play(this);
  constexpr int beats = 5;
  // Five beats of 0.4 seconds fill the 2 seconds of the climb. The pitch rises from 1 to 1.8, and
  // without a place gained there is only the vibration.
  for (int beat = 0; beat < beats; ++beat) {
    HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
    if (climb_.Places() > 0)
      SagaMapSoundManager::Play(SagaMapSoundEffectType::Pass, 1 + 0.2f * static_cast<float>(beat));
    co_await Seconds(climbTime / beats);
  }
  Arrive();
}

void DynamicLeaderboardScreen::FlyScore() {
  const Rect& around = *plusScoreText->Place().Parent()->Get<Rect>();
  // The two labels may have different parents, so both centres are converted into the space of the
  // flying label's parent before they are subtracted.
  const Vec2 way =
      around.FromCanvas(playerListItem->scoreText->Area().Center()) - around.FromCanvas(plusScoreText->Area().Center());
  Sequence steps;
  // Takes as long as the pause in Play that follows, so the label is hidden just as it lands.
  steps.Then(plusScoreText->Area().MoveTo(plusSocketBottom_ + way, pause).Ease(Ease::InQuad));
  steps.With(plusScoreText->Place().ScaleTo(0.6f, pause).Ease(Ease::InQuad));
  steps.Then(playerListItem->scoreText->Place().ScaleTo(0.15f, 0.2f).Relative().Punch());
  steps.Play(this);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);
}

static void ShowWay(Button& button, float delay) {
  button.Object().SetActive(true);
  button.SetInteractable(true);
  // Bound to the button and not to the screen, so that Skip, which stops the screen's tweens, does
  // not leave a button half grown.
  SpringUp(button.Place(), 0.28f).Delay(delay).Play(&button);
}

bool DynamicLeaderboardScreen::OfferVideo() {
  // The mark is set last, so an offer refused for another reason does not use it up. An offer made
  // twice returns false.
  if (!Object().IsActiveInScene() || climb_.promotes || std::exchange(hasVideo_, true)) return false;
  // Before the ways on are shown the mark is enough, as ShowWaysOn brings this button along.
  if (waysOnShown_) ShowWay(*multiplierButton, 0);
  return true;
}

// They come while he still climbs. After a promotion there is only one way.
void DynamicLeaderboardScreen::ShowWaysOn() {
  // Skip may call this after Play has done so; the second call must not start the buttons anew.
  if (climb_.promotes || std::exchange(waysOnShown_, true)) return;
  const DynamicLeaderboardSettingsModel& settings = climb_.league->leaderboardSettings;
  if (hasVideo_) ShowWay(*multiplierButton, settings.showMultiplierDelay);
  ShowWay(*noThanksButton, settings.showNoThanksDelay);
  ShowWay(*leaguesButton, settings.showNoThanksDelay);
  if (!SceneLoader::WillSkipSagaMapOnStart()) ShowWay(*toMapButton, settings.showNoThanksDelay);
}

// Leaves out the video's button, which its own click has disabled.
void DynamicLeaderboardScreen::LetLeave(bool may) {
  for (const Ref<Button>& way : {noThanksButton, leaguesButton, toMapButton}) way->SetInteractable(may);
}

void DynamicLeaderboardScreen::Skip() {
  StopRoutines();
  StopTweens(this);
  plusScoreText->Object().SetActive(false);
  // A stopped spring may have left these at any size, so they are set to their final one.
  league->trophy->Place().SetScale(1);
  content->Place().SetScale(1);
  ShowWaysOn();
  Arrive();
}

// Reached from both Play and Skip. Hiding the skip button keeps him from arriving twice.
void DynamicLeaderboardScreen::Arrive() {
  skipButton->Object().SetActive(false);
  // Sets the exact end, whatever the curve gave last or wherever Skip broke off.
  ShowShare(1);
  playerListItem->Place().ScaleTo(1, 0.3f).Ease(Ease::OutBack).Play(this);
  if (climb_.Places() > 0) {
    confettiParticles->Play();
    HapticController::Play(HapticPreset::Heavy, HapticPreset::Success);
    SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  }
  // 0.9 seconds before the chest of a promotion, otherwise 2.5. The handle is kept so that
  // StayOpen can stop it.
  if (!staysOpen_) wayOn_ = StartRoutine(GoOnAfter(climb_.promotes ? restAtTheTop : rest));
}

Routine DynamicLeaderboardScreen::GoOnAfter(double seconds) {
  co_await Seconds(seconds);
  Finish.Raise();
}

}  // namespace game
