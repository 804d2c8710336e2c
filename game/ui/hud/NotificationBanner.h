#pragma once
#include <optional>
#include <string>

#include "engine/tween/Tween.h"
#include "game/kits/SingletonMB.h"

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

// A line that slides in, says something and slides out again. Where its author puts it, it is not seen.
class NotificationBanner : public SingletonMB<NotificationBanner> {
 public:
  Ref<Label> notificationText;
  Ref<Picture> notificationImage;
  NotificationData notificationData;

  void ShowNotificationBanner(const std::string& sprite, const std::string& text, bool instant);
  void HideNotificationBanner(bool instant);

 private:
  void OnStart() override;
  void SlideTo(float offset, bool instant);

  std::optional<Vec3> startPosition_;  // where it lay before it first moved
  Playback slide_, delayAction_;
};

}  // namespace game
