#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/kits/SingletonMB.h"

namespace engine {
class Rect;
}

namespace game {

struct NotificationApparitionData {
  float m_Offset = 0;    // how far it slides up to be seen
  float m_Duration = 0;  // of the slide
  float m_DissapearDelay = 0;
};
struct NotificationData {
  std::string m_NotificationBaseText;  // in place of an empty one
  NotificationApparitionData m_ApparitionData;
};

// A line that slides in, says something and slides out again.
class NotificationBanner : public SingletonMB<NotificationBanner> {
 public:
  Ref<Label> m_NotificationText;
  Ref<Picture> m_NotificationImage;
  NotificationData m_NotificationData;

  void ShowNotificationBanner(const std::string& sprite, const std::string& text, bool instant);
  void HideNotificationBanner(bool instant);

 private:
  void OnCreated() override;
  void OnStart() override;
  void SlideTo(float offset, bool instant);

  Playback slide, m_DelayAction;
  Vec2 m_StartPosition;  // where it is not seen
};

}  // namespace game
