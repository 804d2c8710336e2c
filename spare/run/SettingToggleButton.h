#pragma once
#include <string>

#include "game/common/Game.h"

namespace game {

// A button that switches a setting during the run and shows the state with its icon. Visible only if the configuration
// offers the setting.
class SettingToggleButton : public Component {
 public:
  std::string activeSprite, inactiveSprite;
  Ref<Picture> iconImage;
  Ref<Sound> audioSource;  // the click sound; if null, the sound on the same object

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
