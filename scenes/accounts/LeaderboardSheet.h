#pragma once

namespace engine {
class Scene;
}

namespace scenes {

// The sheet of the simulated leaderboard, over everything. A phone brings its own.
void AddLeaderboardSheet(engine::Scene& scene);

}  // namespace scenes
