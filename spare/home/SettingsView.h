#pragma once
#include "game/common/helpers/View.h"

namespace game {

// The old settings of a level: fades in, with two switches that are pairs of pictures. Its buttons call the methods
// below.
class SettingsView : public View<SettingsView> {
 public:
  struct SettingsData {
    Ref<GameObject> activeObject, unactiveObject;  // active while the setting is on; active while it is off
  };
  SettingsData soundObjects, vibrationObjects;

  void Show() override;
  void ChangeSoundState();
  void ChangeVibrateState();
  void ShowPrivacyPolicy();
  bool VibrationActive() const { return vibrationActive_; }

 private:
  void OnStart() override;
  void ShowSound();
  static void ShowState(const SettingsData& objects, bool on);

  bool vibrationActive_ = true;
};

}  // namespace game
