#include "game/texts/PercentText.h"

#include "game/texts/LocalizationManager.h"

namespace game {

std::string PercentText(int percent) { return LocalizationManager::GetString("PERCENT", std::to_string(percent)); }

}  // namespace game
