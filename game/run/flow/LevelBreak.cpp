#include "game/run/flow/LevelBreak.h"

#include <algorithm>

namespace game {

bool LevelBreak::HasRoomFor(Screen screen, int waited) {
  for (const std::vector<Rule>* list : {&atHome, &beforeRun}) {
    const auto rule = std::ranges::find(*list, screen, &Rule::screen);
    if (rule == list->end()) continue;
    const auto isDue = [](const Rule& earlier) { return earlier.isDue && earlier.isDue(); };
    return (seen->empty() || waited >= rule->longestWait) && std::none_of(list->begin(), rule, isDue);
  }
  return true;
}

int LevelBreak::LongestWait(Screen screen) {
  for (const std::vector<Rule>* list : {&atHome, &beforeRun}) {
    const auto rule = std::ranges::find(*list, screen, &Rule::screen);
    if (rule != list->end()) return rule->longestWait;
  }
  return 0;
}

}  // namespace game
