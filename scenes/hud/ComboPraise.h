#pragma once
#include "game/ui/hud/ComboFeedbackData.h"

namespace scenes {

const game::ComboFeedbackData& ComboPraise();  // praise for combos, louder for longer combos

}  // namespace scenes
