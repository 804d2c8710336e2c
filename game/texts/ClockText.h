#pragma once
#include <string>

namespace game {

std::string ClockText(int seconds);  // "04:59": minutes and seconds, without whole hours

}  // namespace game
