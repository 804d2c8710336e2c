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
  // Beside the others, once the bar shares its width out. `activeIconScale` from its first use on.
  float flexibleWidth = 1;

  // `recursively` changes nothing.
  void Enable(bool /*recursively*/ = false) { SetInteractable(true); }
  void Disable(bool /*recursively*/ = false) { SetInteractable(false); }
  void ShowActive(bool animated);
  void ShowInactive();

 private:
  void OnCreated() override { ShowParts(isActive_); }
  void ShowParts(bool active);
  void SetInteractable(bool interactable);
  bool isActive_ = false;  // perhaps before it is seen for the first time
};

// A row of buttons for the pages of a list: the one of the present page is active, and each leads to its own. It finds
// them below itself; their number among them is that of their page.
class TuftNavigationButtonBar : public Component {
 public:
  Ref<TuftSnapScrollRect> targetScrollRect;
  bool sharesWidth = false;  // among the buttons that are there; else they lie where the author has placed them

  void ButtonClick(int index);  // nothing while pages turn

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  Ref<TuftNavigationButton> ButtonOf(int page) const;  // none when there is no such one
  void Follow(bool animated);
  void ShareWidth();
  std::vector<Ref<TuftNavigationButton>> buttons_;
  int shown_ = -1;  // the page whose button is active
};

}  // namespace game
