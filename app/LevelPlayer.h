#pragma once
#include <initializer_list>
#include <optional>
#include <string>

#include "app/DrivenGame.h"
#include "engine/ui/Interface.h"

namespace app {

// Takes a player from level to level.

std::string Phase();  // the game's name for the phase of the attempt; empty before the first level is loaded

// Call before the first frame. The player has reached this level and closed all popups on the way.
void ComeToLevel(const DrivenGame& game, int level);
// The same, but opens the game and stops where a touch begins the level.
void GoToLevel(DrivenGame& game, int level);

// Finds a visible control by name. If it lies in a popup that has just appeared and takes no taps yet, the game
// continues until the popup does, for up to three seconds, as a player looks first, too.
std::optional<engine::Interface::Seen> LookFor(DrivenGame& game, const std::string& name);
// Taps the first visible control of these names, each found by LookFor. Returns false if there is none.
bool TapOneOf(DrivenGame& game, std::initializer_list<const char*> names);
bool TapWhatLeadsOn(DrivenGame& game);  // closes what is open, or continues to the next level

// Closes what is open by tapping visible controls, and wins a level. Throws if that takes longer than `seconds`.
void WinLevel(DrivenGame& game, double seconds);

}  // namespace app
