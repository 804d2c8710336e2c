#pragma once
#include "game/Game.h"
#include "game/kits/View.h"

namespace game {

// What a won level ends with.
class SuccessView : public View<SuccessView> {
 public:
  using View::Show;
  void Show(bool isBonus);
};

}  // namespace game
