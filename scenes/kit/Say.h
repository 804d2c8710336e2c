#pragma once
#include <string>

#include "game/ui/LocalizationManager.h"

namespace scenes {

// A text of the game in the player's language.
inline std::string Say(const std::string& key) { return game::LocalizationManager::GetString(key); }

}  // namespace scenes
