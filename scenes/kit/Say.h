#pragma once
#include <string>

#include "game/parts/texts/LocalizationManager.h"

namespace scenes {

// Returns a text in the player's language, with values for its placeholders.
inline std::string Say(const std::string& key) { return game::LocalizationManager::GetString(key); }
inline std::string Say(const std::string& key, const std::string& xxx, const std::string& yyy = "") {
  return game::LocalizationManager::GetString(key, xxx, yyy);
}

}  // namespace scenes
