#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class NavigationButtonsHandler;
class PagedRect;

// A button of the bar below a paged view. The button of the present page grows, rises and shows its name. Layout and
// Button are required; all else may be null.
class NavigationButton : public Component {
 public:
  Ref<Rect> Layout;  // its width in the bar
  Ref<Label> Text;
  Ref<GameObject> EnableDock;  // visible only while selected
  Ref<Transform> MovingDock;   // the part that rises
  Ref<engine::Button> Button;

  void OnClick();
  void OnSelectionChanged(bool isSelected, bool animate);

 protected:
  void OnCreated() override;

 private:
  Playback currentTween_;
  Ref<NavigationButtonsHandler> handler_;
};

// Keeps the bar and its view on the same page, and moves a light to the selected button.
class NavigationButtonsHandler : public Component {
 public:
  std::vector<Ref<NavigationButton>> Buttons;  // in the order of pages
  Ref<Rect> SelectedLight;                     // null: no light
  Ref<PagedRect> PageRect;
  float timer = 1;  // seconds before the light first moves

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
