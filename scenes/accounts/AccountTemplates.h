#pragma once
#include "game/common/Game.h"

namespace engine {
struct Layout;
}

namespace scenes {

void AddProfileButton(engine::Rect& screen, const engine::Layout& layout);  // the player's face; opens the profile

// These screens simulate services that a phone has, and lie above everything else. A build for phones uses the real
// services.
void AddGoogleSheet(engine::Scene& scene);       // the account chooser of Google Sign-In
void AddLeaderboardSheet(engine::Scene& scene);  // the leaderboard

}  // namespace scenes
