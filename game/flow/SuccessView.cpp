#include "game/flow/SuccessView.h"

namespace game {

void SuccessView::Show(bool) { View::Show(); }

}  // namespace game
