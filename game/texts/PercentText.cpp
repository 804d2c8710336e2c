#include "game/texts/PercentText.h"

#include "game/texts/LocalizationManager.h"

namespace game {

std::string PercentText(const std::string& percent) { return LocalizationManager::GetString("PERCENT", percent); }
std::string PercentText(int percent) { return PercentText(std::to_string(percent)); }

}  // namespace game
