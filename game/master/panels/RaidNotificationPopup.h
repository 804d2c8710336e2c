#pragma once
#include <string>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/master/data/BotProfiles.h"

namespace game {

// A card with a rival's face, a title and a text.
class RaidNotificationPopup : public Component {
 public:
  static constexpr float Stays = -1;
  Ref<Picture> playerIcon;
  Ref<Label> title, description;
  Ref<Picture> flag;  // these two may be missing
  Ref<Button> frameButton;
  Event<> OnFrameClick;

  void SetData(const std::string& picture, const std::string& title, const std::string& description,
               float autoCloseSeconds = Stays);
  void SetRival(const BotProfiles::Profile& rival);  // his face, name and country
  void AutoClose(float seconds);                     // real ones; the end of an earlier notice does not count any more
  void FrameClick() { OnFrameClick.Raise(); }

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void Shrink(float seconds);  // until it is gone

  Playback closing_;
};

}  // namespace game
