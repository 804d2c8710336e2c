#pragma once
#include <optional>
#include <string>

namespace game {

// Which look the bars of the second mode take.
enum class MasterLayout { Lobby, Base, InGame, Shop, Attack };

std::optional<MasterLayout> MasterLayoutOf(const std::string& mode);  // of VortelMaster; none: they stay as they are

// What a banner covers at the lower edge of a round, when the configuration wants one there.
float RoomForBanner();

}  // namespace game
