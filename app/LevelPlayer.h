#pragma once
#include <initializer_list>
#include <optional>
#include <string>

#include "app/DrivenGame.h"
#include "engine/ui/Interface.h"

namespace app {

// Functions for driven runs: a simulated player reaches a level, wins it and continues.

std::string Phase();  // name of the GamePhase; empty before the first level is loaded

// Call before the first frame. Starts with a player that has reached this level, and has closed all popups that come
// before it.
void ComeToLevel(const DrivenGame& game, int level);
// Like ComeToLevel. Also opens the game, and returns when the level waits for its first touch.
void GoToLevel(DrivenGame& game, int level);

// Finds a visible control by name. A popup that has just appeared takes no taps yet: then the game continues until the
// popup takes taps, for up to three seconds.
std::optional<engine::Interface::Seen> LookFor(DrivenGame& game, const std::string& name);
// Taps the first visible control of these names, each found by LookFor. Returns false if there is none.
bool TapOneOf(DrivenGame& game, std::initializer_list<const char*> names);
bool TapWhatLeadsOn(DrivenGame& game);  // closes what is open, or continues to the next level

// Closes what is open by tapping visible controls, wins a level, and begins the next one. Throws if that takes longer
// than `seconds`.
void WinLevel(DrivenGame& game, double seconds);

}  // namespace app
