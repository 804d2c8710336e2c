#pragma once
#include <vector>

#include "game/common/Game.h"
#include "spare/parts/TuftSnapScrollRect.h"

namespace game {

// A button of TuftNavigationButtonBar. Place it on the button's object.
class TuftNavigationButton : public Component {
 public:
  Ref<Picture> icon, activeState;  // both are visible only while the button is active
  float activeIconScale = 1, inactiveIconScale = 0.8f, scaleDuration = 0.1f;
  // The button's share of the width, if the bar has `sharesWidth`. When the button becomes active for the first time,
  // the share changes to `activeIconScale` and stays so.
  float flexibleWidth = 1;

  // `recursively` has no effect.
  void Enable(bool /*recursively*/ = false) { SetInteractable(true); }
  void Disable(bool /*recursively*/ = false) { SetInteractable(false); }
  void ShowActive(bool animated);
  void ShowInactive();

 private:
  void OnCreated() override { ShowParts(isActive_); }
  void ShowParts(bool active);
  void SetInteractable(bool interactable);
  bool isActive_ = false;  // may be set before the button is first shown
};

// A row of buttons for the pages of a list. The button of the present page is active; each button opens its page. The
// bar finds the buttons among its children: their order is the order of the pages.
class TuftNavigationButtonBar : public Component {
 public:
  Ref<TuftSnapScrollRect> targetScrollRect;
  // True: the visible buttons share the width; false: all buttons keep their places from the scene.
  bool sharesWidth = false;

  void ButtonClick(int index);  // ignored while pages turn

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  Ref<TuftNavigationButton> ButtonOf(int page) const;  // null if the page has no button
  void Follow(bool animated);
  void ShareWidth();
  std::vector<Ref<TuftNavigationButton>> buttons_;
  int shown_ = -1;  // page whose button is active
};

}  // namespace game
