#pragma once
#include "game/common/Game.h"

namespace engine {
struct Layout;
}
namespace game {
class PlayerProfileView;
}

// The participants of a race, for its bar and popups.
namespace scenes {

// Each rival has the same colour everywhere.
inline constexpr const char* rivalColors[] = {"8B5CFF", "2FCFC0", "FF6F91", "63CF63"};
inline constexpr const char* playerColor = "FF9A16";

// A face in a ring, with a flag at its lower right. The caller can add a label for the racer's name.
game::PlayerProfileView& AddRival(engine::Rect& parent, const std::string& name, const engine::Layout& layout,
                                  int rival);
game::PlayerProfileView& AddRacingPlayer(engine::Rect& parent, const std::string& name, const engine::Layout& layout);

}  // namespace scenes
