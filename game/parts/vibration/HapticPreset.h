/*
 * Numbers the kinds of vibration; HapticController::DoHaptic uses them as indices.
 */
#pragma once
#include "base/Record.h"

namespace game {

enum class HapticPreset { None = 0, Light = 1, Medium = 2, Heavy = 3, Selection = 4, Success = 5, Failure = 6 };
const base::EnumNames& NamesOf(HapticPreset);

}  // namespace game
