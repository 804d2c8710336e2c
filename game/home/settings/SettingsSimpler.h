#pragma once
#include <functional>
#include <string>

#include "game/common/Game.h"

namespace engine {
class Toggle;
}

namespace game {
class PopupView;

// The settings panel: switches for sound and haptics, and buttons for profile, privacy and support. Its opening
// animation also runs while the game is paused.
class SettingsSimpler : public Component {
 public:
  // Set by the scene. Every reference may be null.
  Ref<Toggle> soundButton, hapticsButton;
  // Rows of the switches, sound above haptics. A row is hidden if the configuration removes its switch; the panel then
  // shrinks.
  Ref<Rect> soundRow, hapticsRow;
  Ref<Button> profileButton, gdprButton, needHelpButton, closeButton;
  Ref<Label> versionLabel, playerId;
  Ref<Picture> soundIcon, hapticsIcon;
  std::string soundIconEnabled, soundIconDisabled, hapticsIconEnabled, hapticsIconDisabled;

  // Called by the popup that contains this panel, in this order.
  void Initialize(PopupView& owner);  // once
  void Prepare();
  void Open(std::function<void()> opened);
  void Release();

  static std::string SupportMail();  // link for a mail to support, with the data that support needs

 private:
  void OfferSwitches();
  void ShowIcons();
  void SwitchOn();
  void OnSound(bool on);
  void OnHaptics(bool on);
  void OnProfile();
  void OnPrivacy();
  void OnHelp();
  void OnClose();

  Ref<PopupView> popup_;
  bool initialized_ = false;
  Vec2 soundPlace_, hapticsPlace_;  // places of the rows
  Vec2 size_;                       // size of the panel with both rows
};

}  // namespace game
