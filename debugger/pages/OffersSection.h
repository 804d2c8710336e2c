#pragma once

namespace debugger {
class Screen;

// Adds the player's offers to the page of the live features.
void AddOffers(Screen& screen);

}  // namespace debugger
