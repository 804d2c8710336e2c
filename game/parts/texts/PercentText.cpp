/*
 * Fills the number into the table's text "PERCENT"; the overload for int only converts its number.
 */
#include "game/parts/texts/PercentText.h"

#include "game/parts/texts/LocalizationManager.h"

namespace game {

std::string PercentText(const std::string& percent) { return LocalizationManager::GetString("PERCENT", percent); }
std::string PercentText(int percent) { return PercentText(std::to_string(percent)); }

}  // namespace game
