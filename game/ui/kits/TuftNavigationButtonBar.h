#pragma once
#include <vector>

#include "game/Game.h"
#include "game/ui/kits/TuftSnapScrollRect.h"

namespace game {

// One button of the bar. On the button's object.
class TuftNavigationButton : public Component {
 public:
  Ref<Picture> icon, activeState;  // seen only while it is active
  float activeIconScale = 1, inactiveIconScale = 0.8f, scaleDuration = 0.1f;

  void SetInteractable(bool interactable);
  void ShowActive(bool animated);
  void ShowInactive();

 private:
  void OnCreated() override;
  void ShowParts(bool active);
};

// A row of buttons for the pages of a list: the one of the present page is active, and each leads to its own. It finds
// them below itself; their number among them is that of their page.
class TuftNavigationButtonBar : public Component {
 public:
  Ref<TuftSnapScrollRect> targetScrollRect;

  void ButtonClick(int index);  // nothing while pages turn

 private:
  void OnCreated() override;
  void OnSnapStart(int from, int to);
  std::vector<Ref<TuftNavigationButton>> buttons_;
  bool snapping_ = false;
};

}  // namespace game
