#include "game/ui/hud/NotificationBanner.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/config/ServiceConfigs.h"

namespace game {

void NotificationBanner::OnCreated() { startPosition_ = Get<Rect>()->Position(); }
void NotificationBanner::OnStart() {
  if (!Config<KWZCasualUIConfig>().SkinShop) Object().SetActive(false);
}

void NotificationBanner::ShowNotificationBanner(const std::string& sprite, const std::string& text, bool instant) {
  if (!IsAwake()) return;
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

// Whatever it did before ends.
void NotificationBanner::SlideTo(float offset, bool instant) {
  delayAction_.Stop();
  slide_.Stop();
  const Vec2 place = startPosition_ + Vec2{0, offset};
  if (instant) return Get<Rect>()->SetPosition(place);
  // Slow at first, and then by a growing share of the way that is left.
  const auto move = [&area = *Get<Rect>(), place](double share) {
    area.SetPosition(area.Position() + (place - area.Position()) * static_cast<float>(share));
  };
  slide_ = Change(0, 1, notificationData.apparitionData.duration, move).Ease(Ease::Linear).Play(this);
}

}  // namespace game
