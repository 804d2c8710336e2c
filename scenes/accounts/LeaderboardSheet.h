#pragma once

namespace engine {
class Scene;
}

namespace scenes {

// The sheet of the simulated leaderboard, above everything. Phones have their own.
void AddLeaderboardSheet(engine::Scene& scene);

}  // namespace scenes
