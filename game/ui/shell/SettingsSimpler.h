#pragma once
#include <functional>
#include <string>

#include "game/Game.h"

namespace engine {
class Toggle;
}

namespace game {
class PopupView;

// The panel of the settings: switches for sound and haptics, ways to the profile, to privacy and support. It moves
// while the game is paused.
class SettingsSimpler : public Component {
 public:
  // Placed by the author; each may be missing.
  Ref<Toggle> soundButton, hapticsButton;
  // Of the switches, the sound above. Each goes when the configuration takes its switch away, and the panel gets
  // smaller.
  Ref<Rect> soundRow, hapticsRow;
  Ref<Button> profileButton, gdprButton, needHelpButton, closeButton;
  Ref<Label> versionLabel, playerId;
  Ref<Picture> soundIcon, hapticsIcon;
  std::string soundIconEnabled, soundIconDisabled, hapticsIconEnabled, hapticsIconDisabled;

  // The popup that holds it calls these, in this order.
  void Initialize(PopupView& owner);  // once
  void Prepare();
  void Open(std::function<void()> opened);
  void Release();

  static std::string SupportMail();  // its address, with what support needs to know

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
  Vec2 soundPlace_, hapticsPlace_;  // of the rows
  Vec2 size_;                       // of the panel with both
};

}  // namespace game
