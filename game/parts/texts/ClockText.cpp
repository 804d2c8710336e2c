/*
 * Formats seconds as a clock: 3725 gives "02:05".
 */
#include "game/parts/texts/ClockText.h"

#include "base/Text.h"

namespace game {

std::string ClockText(int seconds) { return base::Format("{:02}:{:02}", seconds / 60 % 60, seconds % 60); }

}  // namespace game
