#pragma once
#include <optional>
#include <string>

namespace game {

// Layouts of the second mode's bars.
enum class MasterLayout { Lobby, Base, InGame, Shop, Attack };

// Returns the layout for a mode of VortelMaster. Empty: the bars do not change.
std::optional<MasterLayout> MasterLayoutOf(const std::string& mode);

// Height of the advert banner at the lower edge of the screen, in canvas units; 0 if banners are disabled.
float RoomForBanner();

}  // namespace game
