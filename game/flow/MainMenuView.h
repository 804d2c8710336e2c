#pragma once
#include "game/Game.h"
#include "game/kits/View.h"

namespace game {

// Stands over a level that waits for the first touch, with its number.
class MainMenuView : public View<MainMenuView> {
 public:
  Ref<Label> levelText;

  using View::Show;
  void Show(int level);
  void Hide() override;  // the level starts
};

}  // namespace game
