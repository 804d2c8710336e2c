#pragma once
#include <optional>
#include <string>

#include "engine/tween/Tween.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

struct NotificationApparitionData {
  float offset = 0;    // how far the banner slides up
  float duration = 0;  // of the slide
  float dissapearDelay = 0;
};
struct NotificationData {
  std::string notificationBaseText;  // used when the given text is empty
  NotificationApparitionData apparitionData;
};

// A line that slides in, shows a text and slides out again. Place it where it is hidden.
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

  std::optional<Vec3> startPosition_;  // its place before the first movement
  Playback slide_, delayAction_;
};

}  // namespace game
