#pragma once
#include "game/common/helpers/View.h"

namespace game {

// The screens after a won level, as the run uses them.
class IWinScreens : public View<IWinScreens> {
 public:
  using View::Show;
  virtual void Show(bool isBonus) = 0;
};

}  // namespace game
