#pragma once
#include <string>

namespace game {

std::string ClockText(int seconds);  // minutes and seconds, such as "04:59"; leaves out whole hours

}  // namespace game
