#include "game/parts/widgets/RVLoadingSprite.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Picture.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void RVLoadingSprite::OnCreated() {
  if (!defaultImage) defaultImage = Object().FindBelow<Picture>();
  if (!buttonRV) buttonRV = Get<Button>();
  if (buttonRV) {
    buttonRV->Clicked.Add(this, [this] {
      if (IsAwake()) Wait();
    });
  }
  if (defaultImage) {
    wheel_ = defaultImage->Area().AddChild<Picture>("Loading", Layout::Fill());
    wheel_->SetEnabled(false);
  }
  if (buttonRV) buttonRV->InteractableChanged.Add(this, &RVLoadingSprite::Tint);
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, [this](bool isLoaded) {
    if (isLoaded && isWaiting_) SetReady(true);
  });
}

void RVLoadingSprite::OnDisabled() {
  check_.Stop();
  if (isWaiting_) SetReady(true);
}

void RVLoadingSprite::Wait() {
  constexpr float untilKnown = 0.1f;
  if (handleInteractivity && buttonRV) buttonRV->SetInteractable(false);
  check_.Stop();
  check_ = CallAfter(this, RealSeconds(untilKnown), [this] { SetReady(sdk::MorvikTevla::IsRewardedVideoAvailable()); });
}

void RVLoadingSprite::Tint(bool isInteractable) {
  if (wheel_) wheel_->SetTint(isInteractable ? Color::White : colorOnGrey);
}

void RVLoadingSprite::SetReady(bool isReady) {
  constexpr float turn = 0.5f;
  isWaiting_ = !isReady;
  spin_.Stop();
  if (handleInteractivity && buttonRV) buttonRV->SetInteractable(isReady);
  if (!defaultImage || !wheel_) return;
  defaultImage->SetEnabled(isReady);
  wheel_->SetEnabled(!isReady);
  if (isReady) return;
  wheel_->SetSprite(loadingSprite);
  Tint(!buttonRV || buttonRV->IsInteractable());
  const auto show = [wheel = wheel_](double angle) {
    if (wheel) wheel->Place().SetLocalRotation(Rotation::Euler(0, 0, static_cast<float>(-angle)));
  };
  spin_ = Change(0, 360, turn, show).Ease(Ease::Linear).Repeat(Tween::Forever).InRealTime().Play(this);
}

}  // namespace game
