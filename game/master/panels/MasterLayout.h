#pragma once
#include <optional>
#include <string>

namespace game {

// Which look the bars of the second mode take.
enum class MasterLayout { Lobby, Base, InGame, Shop, Attack };

std::optional<MasterLayout> MasterLayoutOf(const std::string& mode);  // of VortelMaster; none: they stay as they are

}  // namespace game
