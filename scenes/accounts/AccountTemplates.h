#pragma once
#include "game/common/Game.h"

namespace scenes {

// These screens simulate services that a phone has, and lie above everything else. A build for phones uses the real
// services.
void AddGoogleSheet(engine::Scene& scene);       // the account chooser of Google Sign-In
void AddLeaderboardSheet(engine::Scene& scene);  // the leaderboard

}  // namespace scenes
