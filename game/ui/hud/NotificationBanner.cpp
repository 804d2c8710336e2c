#include "game/ui/hud/NotificationBanner.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/config/ServiceConfigs.h"

namespace game {

void NotificationBanner::OnCreated() { m_StartPosition = Get<Rect>()->Position(); }
void NotificationBanner::OnStart() {
  if (!Config<KWZCasualUIConfig>().SkinShop) Object().SetActive(false);
}

void NotificationBanner::ShowNotificationBanner(const std::string& sprite, const std::string& text, bool instant) {
  if (!IsAwake()) return;
  SlideTo(0, true);
  m_NotificationText->SetText(text.empty() ? m_NotificationData.m_NotificationBaseText : text);
  m_NotificationImage->Object().SetActive(!sprite.empty());
  if (!sprite.empty()) m_NotificationImage->SetSprite(sprite);
  SlideTo(m_NotificationData.m_ApparitionData.m_Offset, instant);
  const double seconds = m_NotificationData.m_ApparitionData.m_DissapearDelay;
  m_DelayAction = CallAfter(this, RealSeconds(seconds), [this, instant] { HideNotificationBanner(instant); });
}

void NotificationBanner::HideNotificationBanner(bool instant) { SlideTo(0, instant); }

// Whatever it did before ends.
void NotificationBanner::SlideTo(float offset, bool instant) {
  m_DelayAction.Stop();
  slide.Stop();
  const Vec2 place = m_StartPosition + Vec2{0, offset};
  if (instant) return Get<Rect>()->SetPosition(place);
  slide = Get<Rect>()->MoveTo(place, m_NotificationData.m_ApparitionData.m_Duration).Play(this);
}

}  // namespace game
