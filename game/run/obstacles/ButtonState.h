#pragma once

namespace game {

enum class ButtonState { On = 1, Off = -1 };  // state of a button on a ring

}  // namespace game
