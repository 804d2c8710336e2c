#include "game/ui/hud/NotificationBanner.h"

#include "engine/platform/Clock.h"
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
  slide_ = StartRoutine(Slide(place));
}

// Slow at first, and then by a growing share of the way that is left.
Routine NotificationBanner::Slide(Vec2 end) {
  const float duration = notificationData.apparitionData.duration;
  Rect& area = *Get<Rect>();
  for (float elapsed = 0; elapsed < duration; elapsed += Clock::FrameTime()) {
    area.SetPosition(area.Position() + (end - area.Position()) * (elapsed / duration));
    co_await NextFrame();
  }
  area.SetPosition(end);
}

}  // namespace game
