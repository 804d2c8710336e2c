#pragma once

namespace debugger {
class Screen;

// The part of the live features' page with the player's offers.
void AddOffers(Screen& screen);

}  // namespace debugger
