#pragma once
#include "game/kits/View.h"

namespace game {

// The former settings of a level: a view that fades in, with two switches that are pairs of pictures. Its buttons call
// it.
class SettingsView : public View<SettingsView> {
 public:
  struct SettingsData {
    Ref<GameObject> activeObject, unactiveObject;  // seen when the setting is on, and when it is off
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
