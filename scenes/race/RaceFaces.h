#pragma once
#include "game/Game.h"

namespace engine {
struct Layout;
}
namespace game {
class PlayerProfileView;
}

// The players of a race, as its bar and its popups show them.
namespace scenes {

// Each rival has a colour of his own, wherever he is seen.
inline constexpr const char* rivalColors[] = {"8B5CFF", "2FCFC0", "FF6F91", "63CF63"};
inline constexpr const char* playerColor = "FF9A16";

// A face in a ring with a flag at its lower right. Names are up to the caller.
game::PlayerProfileView& AddRival(engine::Rect& parent, const std::string& name, const engine::Layout& layout,
                                  int rival);
game::PlayerProfileView& AddRacingPlayer(engine::Rect& parent, const std::string& name, const engine::Layout& layout);

}  // namespace scenes
