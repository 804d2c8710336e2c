#include "game/run/adverts/UIPanelInsterstitialBreakController.h"

#include <algorithm>
#include <utility>

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "engine/input/Input.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Emitter.h"
#include "engine/ui/Slider.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/adverts/InterstitialManager.h"

namespace game {

static constexpr int particleCount = 14;

void UIPanelInsterstitialBreakController::OnCreated() {
  if (particles) particles->Arrived.Add(this, &UIPanelInsterstitialBreakController::OnParticleArrived);
  AppEvents::Frame.Add(this, &UIPanelInsterstitialBreakController::KeepBackKey);
}

// Takes the back key, since a screen below the panel would answer a question that the player does not see.
void UIPanelInsterstitialBreakController::KeepBackKey() {
  if (IsAwake()) Input::TakeBackPress();
}

void UIPanelInsterstitialBreakController::OnEnabled() {
  timer_ = 0;
  timerMax_ = InterstitialManager::BreakTime;
  isTimerEnded_ = false;
  Show(particles, false);
  Show(timerSlider, true);
  ShowTime();
  Show(rewardsParent, false);
}

void UIPanelInsterstitialBreakController::ShowTime() {
  if (timerSlider) timerSlider->SetValue(timerMax_ > 0 ? 1 - timer_ / timerMax_ : 0);
}

void UIPanelInsterstitialBreakController::OnFrame() {
  if (isTimerEnded_) return;
  timer_ = std::min(timer_ + Clock::RealFrameTime(), timerMax_);
  ShowTime();
  if (timer_ < timerMax_) return;
  isTimerEnded_ = true;
  std::exchange(OnInterstitialBreakEnd, {}).Raise();
}

void UIPanelInsterstitialBreakController::SetData(const std::vector<std::string>& arguments) {
  if (arguments.empty() || arguments[0] != "REWARD") return;
  const auto amount = arguments.size() > 1 ? base::ParseWhole(arguments[1]) : std::nullopt;
  const bool fits = amount && std::in_range<int>(*amount);
  PlayParticle(fits ? static_cast<int>(*amount) : InterstitialManager::BreakReward);
}

void UIPanelInsterstitialBreakController::PlayParticle(int rewardAmount) {
  const std::string title = LocalizationManager::GetString("REWARDS");
  SetText(rewardsText, Format("{}\n{} <sprite name=coin>", title, rewardAmount));
  Show(timerSlider, false);
  Show(rewardsParent, true);
  flying_ = particles ? particleCount : 1;
  if (!particles) return OnParticleArrived();
  particles->Object().SetActive(true);
  const Vec2 middle = particles->Area().Size() * 0.5f;
  EmitterMotion burst;
  burst.circleRadius = 40;
  burst.startSpeed = {300, 700};
  burst.attractorLerp = {{{0, 0}}};
  burst.gravityEnabled = true;
  burst.gravity = 900;
  particles->Play(particleCount, middle, burst, {.texture = "icons/coin"});
}

void UIPanelInsterstitialBreakController::OnParticleArrived() {
  if (--flying_ != 0) return;
  CallAfter(this, RealSeconds(0.3), [] { std::exchange(OnRewardParticleComplete, {}).Raise(); });
}

}  // namespace game
