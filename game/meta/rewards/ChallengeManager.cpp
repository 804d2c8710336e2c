#include "game/meta/rewards/ChallengeManager.h"

#include "game/ui/LocalizationManager.h"

namespace game {

std::string ChallengeManager::Describe(int task) {
  if (task < 0 || task >= static_cast<int>(tasks.size())) return "";
  const ChallengeTask& what = tasks[static_cast<std::size_t>(task)];
  std::string text = LocalizationManager::GetString(what.description);
  const std::size_t place = text.find("XXX");
  return place == std::string::npos ? text : text.replace(place, 3, std::to_string(what.value));
}

}  // namespace game
