#pragma once
#include <initializer_list>
#include <optional>
#include <string>

#include "app/DrivenGame.h"
#include "engine/ui/Interface.h"

namespace app {

// Functions for driven runs: a simulated player reaches a level, wins it and continues.

// Returns the name of the current GamePhase: "none" while MainScene is not loaded, empty before the first frame.
std::string Phase();

// Call before the first frame. Stores the progress of a player that has reached this level and has closed all popups
// that come before it. Does not start the game.
void ComeToLevel(const DrivenGame& game, int level);
// Calls ComeToLevel, then starts the game. Returns when the level waits for its first touch.
void GoToLevel(DrivenGame& game, int level);

// Finds a visible control by its object name or text, see FindSeen in app/Seen.h. If the control is on a popup that has
// just appeared and takes no taps yet, first lets the game continue until the popup takes taps, for up to three
// seconds.
std::optional<engine::Interface::Seen> LookFor(DrivenGame& game, const std::string& name);
// Taps the first visible control of these names, each found by LookFor. Returns false if there is none.
bool TapOneOf(DrivenGame& game, std::initializer_list<const char*> names);
bool TapWhatLeadsOn(DrivenGame& game);  // closes what is open, or continues to the next level

// After a win: taps NEXT, and GO ON if the leaderboard follows. Throws if that takes longer than `seconds`.
void LeaveWin(DrivenGame& game, double seconds);

// Closes what is open by tapping visible controls, wins a level and begins the next one. Throws if this takes longer
// than `seconds` of simulated time.
void WinLevel(DrivenGame& game, double seconds);

}  // namespace app
