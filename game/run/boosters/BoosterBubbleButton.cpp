/*
 * Shows how many boosters of one type the player has, or offers a video, a lock or a tip when
 * there are none. A click just goes to the manager, whose events lead back to a refresh here.
 * RefreshBoosterInformation derives isEmpty_, isUseful_ and hasVideo_, and the other methods rely
 * on these.
 */
#include "game/run/boosters/BoosterBubbleButton.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/LevelType.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/widgets/Parts.h"
#include "game/parts/widgets/RVLoadingSprite.h"
#include "game/run/tower/LevelManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr double TOOLTIP_DURATION = 3;

void BoosterBubbleButton::OnCreated() {
  WhenClicked(Get<Button>(), *this, [this] {
    if (const Ref<BoostersManager> boosters = Expected<BoostersManager>()) boosters->SelectBooster(boosterType);
  });
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, &BoosterBubbleButton::OnVideoLoaded);
}

// Keeps the manager: this popup may live longer than the manager's scene.
void BoosterBubbleButton::OnEnabled() {
  manager_ = BoostersManager::Instance();
  if (!manager_) return;
  manager_->BoostersQuantityChanged.Add(this, &BoosterBubbleButton::OnQuantityChanged);
  manager_->BoosterButtonClicked.Add(this, &BoosterBubbleButton::OnBoosterButtonClicked);
  // Comes before the refresh, which may show the tip again at once.
  Show(tooltipObject, false);
  RefreshBoosterInformation();
}

void BoosterBubbleButton::OnDisabled() {
  // Stops the timer even if there was no manager.
  tooltip_.Stop();
  if (!manager_) return;
  manager_->BoostersQuantityChanged.Remove(this, &BoosterBubbleButton::OnQuantityChanged);
  manager_->BoosterButtonClicked.Remove(this, &BoosterBubbleButton::OnBoosterButtonClicked);
}

// Celebrates a booster after there was none. Waits a moment, since a video that has given the booster is still fading
// away.
void BoosterBubbleButton::OnQuantityChanged() {
  // Remembers the old state, since the refresh overwrites it. Going from 0 to 3 celebrates, going
  // from 1 to 2 does not.
  const bool wasEmpty = isEmpty_;
  RefreshBoosterInformation();
  if (!wasEmpty || isEmpty_) return;
  constexpr float fading = 0.3f;
  if (picture) picture->Place().ScaleTo(1.35f, 0.5f).Punch(4).Delay(fading).Play(*picture);
  CallAfter(this, Seconds(fading), [] { SagaMapSoundManager::Play(SagaMapSoundEffectType::Collect); });
}

void BoosterBubbleButton::OnVideoLoaded(bool isLoaded) {
  if (!isLoaded && hasVideo_ && loading && loading->IsAwake()) loading->Wait();
  // Without a video on offer, a useful button stays clickable even when empty, so that a click can
  // bring up the tip. With one, it waits until the video is loaded.
  SetInteractable(Get<Button>(), isUseful_ && (isLoaded || !hasVideo_));
  // Sets the colour again, since SetInteractable has changed it.
  if (picture) picture->SetColor(Color::White.WithAlpha(isEmpty_ || !isUseful_ ? 0.55f : 1));
}

void BoosterBubbleButton::RefreshBoosterInformation() {
  if (!manager_) return;
  const int quantity = manager_->GetBoosterQuantity(boosterType);
  isEmpty_ = quantity < 1;
  // Bonus levels have no dangers from which a shield could save the ball.
  isUseful_ = boosterType != BoostersManager::BoosterType::Shield || LevelManager::CurrentType() != LevelType::ASRM;
  // Means that the button offers a video, not that one is loaded.
  hasVideo_ = isEmpty_ && isUseful_ && Config<KWZMissionConfig>().CanRVBuyBoosters;
  SetText(counter, isEmpty_ ? "" : Format("{}", quantity));
  Show(counterBadge, !isEmpty_);
  Show(rvIcon, hasVideo_);
  // Must follow the three flags above, from which it sets the button and the picture's opacity.
  OnVideoLoaded(sdk::MorvikTevla::IsRewardedVideoAvailable());
  Show(lockIcon, isEmpty_ && (keepsLock || !hasVideo_));
  if (hasVideo_) sdk::MorvikTevla::OnRewardedVideoButtonShown(BoostersManager::BOOSTER_REWARDED_TYPE);
  if (isEmpty_ && !hasVideo_ && tellsAtOnce) ShowTooltip();
  if (!isEmpty_ || hasVideo_) Show(tooltipObject, false);
}

void BoosterBubbleButton::OnBoosterButtonClicked(BoostersManager::BoosterType type) {
  if (type != boosterType) {
    if (!tellsAtOnce) Show(tooltipObject, false);  // shows only one tip at a time
    return;
  }
  // Brings the flags up to date before they decide about the tip.
  RefreshBoosterInformation();
  if (isEmpty_ && !hasVideo_) ShowTooltip();
}

void BoosterBubbleButton::ShowTooltip() {
  // Stops the earlier timer, which would hide the new tip too soon: after clicks at 0 and 2
  // seconds, the tip stays until 5, not 3.
  tooltip_.Stop();
  Show(tooltipObject, true);
  tooltip_ = CallAfter(this, Seconds(TOOLTIP_DURATION), [this] { Show(tooltipObject, false); });
}

}  // namespace game
