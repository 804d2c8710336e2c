#include "game/run/missions/SingularMissionProgressView.h"

#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Rect.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/hud/UI.h"
#include "game/run/missions/SingularMissionsConfiguration.h"
#include "game/run/missions/SingularMissionsManager.h"

namespace game {
constexpr float slideSeconds = 0.5f, checkMarkSeconds = 1;
constexpr float beyondAnchor = 200;  // extra distance of the hidden position

void SingularMissionProgressView::OnCreated() {
  if (!isWinScreenCopy) instance = this;
  SetInputBlocked(false);
}

// ---- showing and hiding ----

Vec2 SingularMissionProgressView::HiddenPlace() const { return CompletedAnchor - Vec2{beyondAnchor, 0}; }

void SingularMissionProgressView::SlideTo(Vec2 place, bool hideThen) {
  StopTweens(Container);
  if (!Container) return;
  Sequence steps;
  steps.Then(Container->MoveTo(place, slideSeconds).Ease(Ease::OutSine));
  if (hideThen) steps.Call([this] { Container->Object().SetActive(false); });
  steps.Play(this);
}

void SingularMissionProgressView::Show() {
  pendingHide_.Stop();
  shownAt_ = Clock::ForegroundTime();
  if (Container && !Container->Object().IsActive()) Container->SetPosition(HiddenPlace());  // always slides in
  game::Show(Container, true);
  game::Show(Objective, true);
  // The manager does not update the labels while the view is hidden.
  const Ref<SingularMissionsManager> missions = SingularMissionsManager::Instance();
  if (missions && missions->IsActive()) UpdateProgressLabels(*missions->CurrentMission());
  SlideTo(ActiveAnchor, false);
  visible_ = true;
}

void SingularMissionProgressView::Hide(bool animate) {
  pendingHide_.Stop();
  completion_.Stop();
  visible_ = false;
  if (animate) return SlideTo(HiddenPlace(), true);
  StopTweens(Container);
  game::Show(Container, false);
}

void SingularMissionProgressView::HideAfterBuffer(float buffer) {
  pendingHide_.Stop();
  const double remaining = buffer - (Clock::ForegroundTime() - shownAt_);
  if (remaining <= 0) return Hide(true);
  pendingHide_ = CallAfter(this, ForegroundSeconds(remaining), [this] { Hide(true); });
}

// ---- content ----

void SingularMissionProgressView::UpdateProgressLabels(const SingularMissionConfig& mission) {
  const int count = mission.CurrentCount(), target = mission.TargetCount();
  const int number = SingularMissionsConfiguration::CurrentMissionIndex() + 1;
  SetText(Title, LocalizationManager::GetString("MISSION", Format("{}", number)));
  SetText(Objective, mission.Objective());
  SetText(Amount, showsTarget ? Format("{}/{}", std::min(count, target), target) : Format("{}", count));
  SetText(Reward, Format("{}", mission.RewardAmount()));
  SetFill(Progress, target > 0 ? static_cast<float>(count) / static_cast<float>(target) : 0);
}

void SingularMissionProgressView::UpdateProgress(const SingularMissionConfig& mission, bool animate) {
  UpdateProgressLabels(mission);
  if (!mission.IsComplete()) {
    completion_.Stop();
    game::Show(CompletedState, false);
  } else if (animate) {
    SetCompletedState();
  }
}

void SingularMissionProgressView::SetCompletedState() {
  Sequence steps;
  steps.Pause(0.25f).Call([this] { DropCheckMark(); });
  steps.Pause(checkMarkSeconds).Call([this] { SlideTo(CompletedAnchor, false); });
  completion_.Stop();
  completion_ = steps.Play(this);
}

void SingularMissionProgressView::DropCheckMark() {
  HapticController::Play(HapticPreset::Light);
  if (!CompletedState) return;
  CompletedState->SetActive(true);
  CompletedState->Place().SetScale(1.5f);
  CompletedState->Place().ScaleTo(1, checkMarkSeconds).Ease(Ease::OutBounce).Play(this);
}

// Missing references must not stop the win.
void SingularMissionProgressView::ShowCompleted(const std::string& title, const std::string& objective,
                                                std::optional<int> reward) {
  SetText(Title, title);
  SetText(Objective, objective);
  if (reward) SetText(Reward, Format("{}", *reward));
  SetFill(Progress, 1);
  game::Show(CompletedState, true);
  game::Show(Objective, true);
  game::Show(Container, true);
}

void SingularMissionProgressView::CelebrateCompletion(int reward) {
  DropCheckMark();
  const Ref<UI> ui = UI::Instance();
  if (coinFly && CompletedState && ui && ui->currencyBlock) {
    coinFly->Play(*CompletedState->Get<Rect>(), *ui->currencyBlock, reward);
  }
  SagaMapSoundManager::Play(SagaMapSoundEffectType::SmallStar);
}

void SingularMissionProgressView::SetInputBlocked(bool blocked) { game::Show(InputBlocker, blocked); }
void SingularMissionProgressView::ShowDiskReward(bool shown) { game::Show(diskReward, shown); }
void SingularMissionProgressView::ShowCoinWallet() { game::Show(CoinWallet, true); }
void SingularMissionProgressView::HideCoinWallet() { game::Show(CoinWallet, false); }
void SingularMissionProgressView::SetCoinWalletAmount(int amount) {
  SetText(CoinWalletText, AbbrevationUtility::AbbreviateCoins(amount));
}

}  // namespace game
