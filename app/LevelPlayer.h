#pragma once
#include <initializer_list>
#include <optional>
#include <string>

#include "app/DrivenGame.h"
#include "engine/ui/Interface.h"

namespace app {

// A player on his way from level to level.

std::string Phase();  // of the attempt, as the game names it; empty when no level has been loaded yet

// Before the first frame: the player has come to this level, and closed what came on the way.
void ComeToLevel(const DrivenGame& game, int level);
// The same, and opens the game up to where a touch begins the level.
void GoToLevel(DrivenGame& game, int level);

// What is seen under this name. Where it lies in a popup that has just appeared and takes no taps yet, the game goes on
// until it does, for up to three seconds: a player looks first, too.
std::optional<engine::Interface::Seen> LookFor(DrivenGame& game, const std::string& name);
// Taps the first of these controls that can be seen, looking for each as above. False when there is none.
bool TapOneOf(DrivenGame& game, std::initializer_list<const char*> names);
bool TapWhatLeadsOn(DrivenGame& game);  // closes what is open, or goes on to the next level

// Closes what is open by tapping what can be seen, and wins a level. Throws when that takes longer.
void WinLevel(DrivenGame& game, double seconds);

}  // namespace app
