#pragma once

namespace game {

enum class FeverTypes { Default = 0, Gold = 1 };  // how a fever or boost looks

}  // namespace game
