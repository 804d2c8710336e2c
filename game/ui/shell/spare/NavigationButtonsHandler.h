#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class NavigationButtonsHandler;
class PagedRect;

// A button of the bar below a paged view. The one whose page is shown grows, rises and has its name. It needs its width
// and its button; the rest may be left out.
class NavigationButton : public Component {
 public:
  Ref<Rect> Layout;  // its width in the bar
  Ref<Label> Text;
  Ref<GameObject> EnableDock;  // seen only while it is selected
  Ref<Transform> MovingDock;   // rises
  Ref<engine::Button> Button;

  void OnClick();
  void OnSelectionChanged(bool isSelected, bool animate);

 protected:
  void OnCreated() override;

 private:
  Playback currentTween_;
  Ref<NavigationButtonsHandler> handler_;
};

// Keeps the bar and its view on the same page, and lets a light glide under the selected button.
class NavigationButtonsHandler : public Component {
 public:
  std::vector<Ref<NavigationButton>> Buttons;  // in the order of the pages
  Ref<Rect> SelectedLight;                     // none: no light
  Ref<PagedRect> PageRect;
  float timer = 1;  // seconds in which the light holds still at first

  void ChangePage(const NavigationButton& button);
  void OnPageChanged(int number);
  void OnPageChanged(int current, int previous);

 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  int currentButton_ = -1;
};

}  // namespace game
