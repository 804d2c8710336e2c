#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// A button of the run that switches a setting and shows it with its icon. It is only there when the configuration
// offers the setting.
class SettingToggleButton : public Component {
 public:
  std::string activeSprite, inactiveSprite;
  Ref<Picture> iconImage;
  Ref<Sound> audioSource;  // the click; the one on its object when there is none

 protected:
  void OnCreated() override;

 private:
  virtual bool IsOffered() const = 0;
  virtual bool IsOn() const = 0;
  virtual void Set(bool on) = 0;
  void OnClick();
  void ShowIcon();
};

class ToggleSoundButton : public SettingToggleButton {
  bool IsOffered() const override;
  bool IsOn() const override;
  void Set(bool on) override;
};

class ToggleHapticsButton : public SettingToggleButton {
  bool IsOffered() const override;
  bool IsOn() const override;
  void Set(bool on) override;
};

}  // namespace game
