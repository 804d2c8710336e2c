#include "game/meta/saga/run/BoosterBubbleButton.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/config/MissionConfigs.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr double TOOLTIP_DURATION = 3;

void BoosterBubbleButton::OnCreated() {
  Get<Button>()->Clicked.Add(this, [this] {
    if (manager_) manager_->SelectBooster(boosterType);
  });
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, &BoosterBubbleButton::OnVideoLoaded);
}

// The popup outlives the scene of the manager.
void BoosterBubbleButton::OnEnabled() {
  manager_ = BoostersManager::Instance();
  if (!manager_) return;
  manager_->BoostersQuantityChanged.Add(this, &BoosterBubbleButton::RefreshBoosterInformation);
  manager_->BoosterButtonClicked.Add(this, &BoosterBubbleButton::OnBoosterButtonClicked);
  tooltipObject->SetActive(false);
  RefreshBoosterInformation();
}

void BoosterBubbleButton::OnDisabled() {
  tooltip_.Stop();
  if (!manager_) return;
  manager_->BoostersQuantityChanged.Remove(this, &BoosterBubbleButton::RefreshBoosterInformation);
  manager_->BoosterButtonClicked.Remove(this, &BoosterBubbleButton::OnBoosterButtonClicked);
}

void BoosterBubbleButton::OnVideoLoaded(bool isLoaded) {
  Get<Button>()->SetInteractable(isLoaded || !rvIcon->IsActive());
  picture->SetColor(Color::White.WithAlpha(counterBadge->IsActive() ? 1 : 0.55f));  // the button has changed it
}

void BoosterBubbleButton::RefreshBoosterInformation() {
  const int quantity = manager_->GetBoosterQuantity(boosterType);
  const bool isEmpty = quantity < 1, hasVideo = isEmpty && Config<KWZMissionConfig>().CanRVBuyBoosters;
  counter->SetText(Format("{}", quantity));
  counterBadge->SetActive(!isEmpty);
  rvIcon->SetActive(hasVideo);
  OnVideoLoaded(sdk::MorvikTevla::IsRewardedVideoAvailable());
  lockIcon->SetActive(isEmpty && (keepsLock || !hasVideo));
  if (hasVideo) sdk::MorvikTevla::OnRewardedVideoButtonShown(BoostersManager::BOOSTER_REWARDED_TYPE);
  if (isEmpty && !hasVideo && tellsAtOnce) ShowTooltip();
  if (!isEmpty || hasVideo) tooltipObject->SetActive(false);
}

void BoosterBubbleButton::OnBoosterButtonClicked(BoostersManager::BoosterType type) {
  tooltip_.Stop();
  tooltipObject->SetActive(false);
  if (type == boosterType) ShowTooltip();
}

void BoosterBubbleButton::ShowTooltip() {
  tooltip_.Stop();
  tooltipObject->SetActive(true);
  tooltip_ = CallAfter(this, Seconds(TOOLTIP_DURATION), [this] { tooltipObject->SetActive(false); });
}

}  // namespace game
