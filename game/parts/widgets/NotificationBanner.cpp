#include "game/parts/widgets/NotificationBanner.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/ServiceConfigs.h"

namespace game {

void NotificationBanner::OnStart() {
  if (!Config<KWZCasualUIConfig>().SkinShop) Object().SetActive(false);
}

void NotificationBanner::ShowNotificationBanner(const std::string& sprite, const std::string& text, bool instant) {
  SlideTo(0, true);
  if (notificationText) notificationText->SetText(text.empty() ? notificationData.notificationBaseText : text);
  if (notificationImage) {
    notificationImage->Object().SetActive(!sprite.empty());
    if (!sprite.empty()) notificationImage->SetSprite(sprite);
  }
  SlideTo(notificationData.apparitionData.offset, instant);
  const double seconds = notificationData.apparitionData.dissapearDelay;
  delayAction_ = CallAfter(this, RealSeconds(seconds), [this, instant] { HideNotificationBanner(instant); });
}

void NotificationBanner::HideNotificationBanner(bool instant) { SlideTo(0, instant); }

// Stops earlier animations.
void NotificationBanner::SlideTo(float offset, bool instant) {
  delayAction_.Stop();
  slide_.Stop();
  if (!startPosition_) startPosition_ = Place().LocalPosition();
  const Vec3 place = *startPosition_ + Vec3{0, offset, 0};
  if (instant) return Place().SetLocalPosition(place);
  // Slow at first, then by a growing share of the remaining way.
  const auto move = [&banner = Place(), place](double share) {
    banner.SetLocalPosition(banner.LocalPosition() + (place - banner.LocalPosition()) * static_cast<float>(share));
  };
  slide_ = Change(0, 1, notificationData.apparitionData.duration, move).Ease(Ease::Linear).Play(this);
}

}  // namespace game
