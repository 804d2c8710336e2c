#pragma once
#include "game/Game.h"

namespace scenes {

// Simulated services of the phone, above everything. Phones have their own.
void AddGoogleSheet(engine::Scene& scene);       // the account chooser of Google Sign-In
void AddLeaderboardSheet(engine::Scene& scene);  // the leaderboard

}  // namespace scenes
