#pragma once

namespace engine {
class Rect;
}
namespace game {
class LeaderboardListItemView;
class LeaderboardPlayerListItemView;
}  // namespace game

// Rows of the leaderboard, in the middle of their parent.
namespace scenes {

game::LeaderboardListItemView& AddRivalRow(engine::Rect& parent);
game::LeaderboardPlayerListItemView& AddPlayerRow(engine::Rect& parent);

}  // namespace scenes
