#pragma once

namespace game {

enum class FeverTypes { Default = 0, Gold = 1 };  // the looks of a fever or boost

}  // namespace game
