#include "game/flow/UIPanelInsterstitialBreakController.h"

#include <algorithm>
#include <utility>

#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Emitter.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/flow/InterstitialManager.h"
#include "game/kits/ParseWhole.h"
#include "game/texts/LocalizationManager.h"

namespace game {

static constexpr int particleCount = 14;

void UIPanelInsterstitialBreakController::OnCreated() {
  _particles->Arrived.Add(this, &UIPanelInsterstitialBreakController::OnParticleArrived);
}

void UIPanelInsterstitialBreakController::OnEnabled() {
  _timer = 0;
  _timerMax = InterstitialManager::BreakTime;
  _isTimerEnded = false;
  _flying = 0;
  _timerSlider->Object().SetActive(true);
  _rewardsParent->SetActive(false);
}

void UIPanelInsterstitialBreakController::OnFrame() {
  if (_isTimerEnded) return;
  _timer = std::min(_timer + Clock::RealFrameTime(), _timerMax);
  _timerSlider->SetValue(1 - _timer / _timerMax);
  if (_timer < _timerMax) return;
  _isTimerEnded = true;
  std::exchange(OnInterstitialBreakEnd, {}).Raise();
}

void UIPanelInsterstitialBreakController::SetData(const std::vector<std::string>& arguments) {
  if (arguments.empty() || arguments[0] != "REWARD") return;
  const auto amount = arguments.size() > 1 ? ParseWhole(arguments[1]) : std::nullopt;
  PlayParticle(amount ? static_cast<int>(*amount) : InterstitialManager::BreakReward);
}

void UIPanelInsterstitialBreakController::PlayParticle(int rewardAmount) {
  const std::string title = LocalizationManager::GetString("REWARDS");
  _rewardsText->SetText(Format("{}\n{} <sprite name=coin>", title, rewardAmount));
  _timerSlider->Object().SetActive(false);
  _rewardsParent->SetActive(true);
  _flying = particleCount;
  const Vec2 middle = _particles->Area().Size() * 0.5f;
  EmitterMotion burst;
  burst.circleRadius = 40;
  burst.startSpeed = {300, 700};
  burst.attractorLerp = {{{0, 0}}};
  burst.gravityEnabled = true;
  burst.gravity = 900;
  _particles->Play(particleCount, middle, burst, {.texture = "icons/coin"});
}

void UIPanelInsterstitialBreakController::OnParticleArrived() {
  if (--_flying != 0) return;
  CallAfter(this, RealSeconds(0.3), [] { std::exchange(OnRewardParticleComplete, {}).Raise(); });
}

}  // namespace game
