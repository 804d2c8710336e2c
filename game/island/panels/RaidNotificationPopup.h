#pragma once
#include <string>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/island/fights/BotProfiles.h"

namespace game {

// A card with a rival's picture, a title and a text.
class RaidNotificationPopup : public Component {
 public:
  static constexpr float Stays = -1;
  Ref<Picture> playerIcon;
  Ref<Label> title, description;
  Ref<Picture> flag;  // may be null, like `frameButton`
  Ref<Button> frameButton;
  Event<> OnFrameClick;

  void SetData(const std::string& picture, const std::string& title, const std::string& description,
               float autoCloseSeconds = Stays);
  void SetRival(const BotProfiles::Profile& rival);  // picture, name and country
  void AutoClose(float seconds);                     // in real time; cancels an earlier call
  void Close();                                      // shrinks the card at once, then hides it
  void FrameClick() { OnFrameClick.Raise(); }

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void Shrink(float seconds);  // shrinks the card during this time, then hides it

  Playback closing_;
};

}  // namespace game
