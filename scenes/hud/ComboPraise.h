#pragma once
#include "game/ui/hud/ComboFeedbackData.h"

namespace scenes {

const game::ComboFeedbackData& ComboPraise();  // what the game calls out for combos, the louder the longer they are

}  // namespace scenes
