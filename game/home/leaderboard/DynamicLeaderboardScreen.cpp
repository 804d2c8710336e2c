#include "game/home/leaderboard/DynamicLeaderboardScreen.h"

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/home/leaderboard/LeaderboardDrum.h"
#include "game/home/leaderboard/LeaderboardPlayerListItemView.h"
#include "game/home/leagues/LeagueLeaderboardView.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/Confetti.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {
static constexpr float pause = 0.6f, climbTime = 2;

void DynamicLeaderboardScreen::OnCreated() {
  plusSocketBottom_ = plusScoreText->Area().Position();
  const auto bind = [this](const Ref<Button>& button, auto action) {
    if (button) button->Clicked.Add(this, action);
  };
  bind(multiplierButton, [this] {
    multiplierButton->SetInteractable(false);
    BlockWaysOn();
    MultiplierClick.Raise();
  });
  bind(noThanksButton, [this] { Leave(false, false); });
  bind(toMapButton, [this] { Leave(true, false); });
  bind(toTowerButton, [this] { Leave(true, true); });
  bind(leaguesButton, [] { LeaguesManager::Instance()->OpenLeagueTab(); });
  bind(skipButton, [this] { Skip(); });
}

void DynamicLeaderboardScreen::Leave(bool toMap, bool toTower) {
  if (const auto game = Expected<GameManager>()) {
    game->isOpenMap = toMap;
    game->isOpenTower = toTower;
    game->isFromWorldLeaderboard = true;
  }
  Finish.Raise();
}

void DynamicLeaderboardScreen::Show(const LeaderboardClimb& shown) {
  StopTweens(this);
  playerListItem->CompleteTweens();
  climb_ = shown;
  hasVideo_ = waysOnShown_ = hasBegun_ = false;
  showNoThanks_ = true;
  Object().SetActive(true);
  if (league && climb_.league) league->SetUpView(*climb_.league);
  content->SetClimb(climb_);
  playerListItem->UpdateView(climb_.GetPlayerItem(), true);
  playerListItem->Place().SetScale(1);
  Total().Place().SetScale(1);
  ShowShare(0);
  HideButtons();
  skipButton->Object().SetActive(true);
  plusScoreText->Object().SetActive(climb_.score > 0);
  plusScoreText->SetText("+" + LeaderboardListItemView::InDigits(static_cast<double>(climb_.score)));
  plusScoreText->Area().SetPosition(plusSocketBottom_ + Vec2{0, climb_.staysFirst ? overWaysOn : 0});
  SetRvButtonText(LocalizationManager::GetString(climb_.staysFirst ? "MORE_POINTS" : "CLIMB_AGAIN"));
}

void DynamicLeaderboardScreen::Hide() {
  StopTweens(this);
  Object().SetActive(false);
}

void DynamicLeaderboardScreen::ShowShare(double share) {
  content->ShowPlace(static_cast<float>(share * climb_.Places()));
  playerListItem->RankUp(climb_, share);
  const double score = static_cast<double>(climb_.totalScore) - (1 - share) * static_cast<double>(climb_.score);
  if (totalScoreText) totalScoreText->SetText(LeaderboardListItemView::InDigits(score));
}

void DynamicLeaderboardScreen::HighlightLeague() {
  if (league) StayNumberOne() ? league->SkipHighlightArrows() : league->HighlightArrowsAnim();
}

// The climb continues while the screen is hidden.
Playback DynamicLeaderboardScreen::Play() {
  if (!climb_.settings) return {};  // Show was not called yet
  if (std::exchange(hasBegun_, true)) return climbing_;
  HighlightLeague();
  if (league && league->trophy) SpringUp(league->trophy->Place(), 0.45f, 0.6f).Play(this);
  SpringUp(content->Place(), 0.4f, 0.86f).Play(this);
  SpringUp(plusScoreText->Place(), 0.3f).Play(this);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::SmallStar);
  if (climb_.staysFirst) ShowWaysOn();  // no climb to wait for
  Sequence steps;
  steps.Pause(pause).Call([this] { FlyScore(); });
  steps.Pause(pause).Call([this] { RiseToPlace(); });
  return climbing_ = steps.Play(this);
}

void DynamicLeaderboardScreen::RiseToPlace() {
  plusScoreText->Object().SetActive(false);
  CallAfter(this, Seconds(climb_.settings->showMultiplierDelay), [this] { ShowWaysOn(); });
  const Curve& way = climb_.settings->scrollCurve;
  Change(0, 1, climbTime, [this, &way](double time) { ShowShare(way.At(static_cast<float>(time))); })
      .Ease(Ease::Linear)
      .Play(this);
  playerListItem->Place().ScaleTo(1.04f, 0.25f).Play(this);
  playerListItem->SetColor(climb_.GetListItem(climb_.Places()), climbTime);
  Sequence steps;
  constexpr int beats = 5;
  for (int beat = 0; beat < beats; ++beat) {
    steps.Call([this, beat] { Tick(1 + 0.2f * static_cast<float>(beat)); }).Pause(climbTime / beats);
  }
  steps.Call([this] { Arrive(); }).Play(this);
}

void DynamicLeaderboardScreen::Tick(float pitch) const {
  if (!climb_.staysFirst) HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
  if (climb_.Places() > 0) SagaMapSoundManager::Play(SagaMapSoundEffectType::Pass, pitch);
}

Label& DynamicLeaderboardScreen::Total() const { return totalScoreText ? *totalScoreText : *playerListItem->scoreText; }

void DynamicLeaderboardScreen::FlyScore() {
  const Rect& around = *plusScoreText->Place().Parent()->Get<Rect>();
  const Vec2 way = around.FromCanvas(Total().Area().Center()) - around.FromCanvas(plusScoreText->Area().Center());
  Sequence steps;
  steps.Then(plusScoreText->Area().MoveTo(plusScoreText->Area().Position() + way, pause));
  steps.With(plusScoreText->Place().ScaleTo(0.6f, pause));
  steps.At(0.4f, Total().Place().ScaleTo(0.1f, 0.2f).Relative().Punch());
  steps.Play(this);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);
}

static void ShowWay(const Ref<Button>& button) {
  if (!button) return;
  button->Object().SetActive(true);
  button->SetInteractable(true);
  SpringUp(button->Place(), 0.28f).Play(button);
}
// Shows the button after the delay. The back key cannot press it before.
static void ShowWayAfter(const Ref<Button>& button, float delay) {
  if (delay <= 0) return ShowWay(button);
  if (button) CallAfter(button, Seconds(delay), [button] { ShowWay(button); });
}

bool DynamicLeaderboardScreen::OfferVideo() {
  const bool isPossible = multiplierButton && showNoThanks_ && !climb_.promotes;
  if (!isPossible || !Object().IsActiveInScene() || std::exchange(hasVideo_, true)) return false;
  if (waysOnShown_) ShowWay(multiplierButton);
  return true;
}

void DynamicLeaderboardScreen::SetRvButtonText(const std::string& text) {
  const Ref<Label> label = multiplierButton ? multiplierButton->Object().FindBelow<Label>() : nullptr;
  if (label) label->SetText(text);
}

// Buttons appear during the climb, or with the tap that finishes it. After a promotion there is only the chest.
void DynamicLeaderboardScreen::ShowWaysOn() {
  if (climb_.promotes || !showNoThanks_ || std::exchange(waysOnShown_, true)) return;
  const float forOthers = climb_.settings->showNoThanksDelay;
  if (hasVideo_) ShowWay(multiplierButton);
  ShowWayAfter(noThanksButton, forOthers);
  ShowWayAfter(leaguesButton, forOthers);
  if (NavBarManager::IsMasterKnown()) ShowWayAfter(toTowerButton, forOthers);
  if (!SceneLoader::WillSkipSagaMapOnStart()) ShowWayAfter(toMapButton, forOthers);
}

void DynamicLeaderboardScreen::BlockWaysOn() {
  for (const Ref<Button>& way : {noThanksButton, leaguesButton, toMapButton, toTowerButton}) {
    if (!way) continue;
    if (!way->Object().IsActive()) StopTweens(way);  // cancels its entrance
    way->SetInteractable(false);
  }
}

void DynamicLeaderboardScreen::HideButtons() {
  BlockWaysOn();
  for (const Ref<Button>& way : {multiplierButton, noThanksButton, leaguesButton, toMapButton, toTowerButton}) {
    if (way) way->Object().SetActive(false);
  }
}

void DynamicLeaderboardScreen::KillButtons() {
  showNoThanks_ = false;
  HideButtons();
}

void DynamicLeaderboardScreen::OnPlayerRankMoved(int) {
  HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
  LogInfo("HapticRank");
}

void DynamicLeaderboardScreen::Skip() {
  if (!climb_.settings || !skipButton->Object().IsActive()) return;  // the climb is finished
  hasBegun_ = true;
  StopTweens(this);
  plusScoreText->Object().SetActive(false);
  if (league) league->SkipHighlightArrows();
  if (league && league->trophy) league->trophy->Place().SetScale(1);
  content->Place().SetScale(1);
  Total().Place().SetScale(1);
  playerListItem->SetColor(climb_.GetListItem(climb_.Places()), 0);
  ShowWaysOn();
  Arrive();
}

void DynamicLeaderboardScreen::Arrive() {
  skipButton->Object().SetActive(false);
  ShowShare(1);
  playerListItem->CompleteTweens();
  playerListItem->Place().ScaleTo(1, 0.3f).Ease(Ease::OutBack).Play(this);
  if (climb_.Places() > 0) {
    confettiParticles->Play();
    HapticController::Play(HapticPreset::Heavy, HapticPreset::Success);
    SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  }
  if (climb_.promotes) CallAfter(this, Seconds(secondsAtTheTop), [this] { Finish.Raise(); });
}

}  // namespace game
