#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/kits/SingletonMB.h"

namespace engine {
class Rect;
}

namespace game {

struct NotificationApparitionData {
  float offset = 0;    // how far it slides up to be seen
  float duration = 0;  // of the slide
  float dissapearDelay = 0;
};
struct NotificationData {
  std::string notificationBaseText;  // in place of an empty one
  NotificationApparitionData apparitionData;
};

// A line that slides in, says something and slides out again.
class NotificationBanner : public SingletonMB<NotificationBanner> {
 public:
  Ref<Label> notificationText;
  Ref<Picture> notificationImage;
  NotificationData notificationData;

  void ShowNotificationBanner(const std::string& sprite, const std::string& text, bool instant);
  void HideNotificationBanner(bool instant);

 private:
  void OnCreated() override;
  void OnStart() override;
  void SlideTo(float offset, bool instant);

  Playback slide_, delayAction_;
  Vec2 startPosition_;  // where it is not seen
};

}  // namespace game
