#include "game/run/flow/LevelBreak.h"

#include <algorithm>

#include "engine/platform/Preferences.h"

namespace game {
using engine::Preferences;

bool LevelBreak::HasRoomFor(Screen screen, int waited) {
  for (const std::vector<Rule>* list : {&atHome, &beforeRun}) {
    const auto rule = std::ranges::find(*list, screen, &Rule::screen);
    if (rule == list->end()) continue;
    const auto isDue = [](const Rule& earlier) { return earlier.isDue && earlier.isDue(); };
    return (seen->empty() || waited >= rule->longestWait) && std::none_of(list->begin(), rule, isDue);
  }
  return true;
}

bool LevelBreak::TakeRoomFor(Screen screen) {
  const bool hasRoom = HasRoomFor(screen);
  if (hasRoom) Note(screen);
  return hasRoom;
}

const LevelBreak::Rule* LevelBreak::RuleOf(Screen screen) {
  for (const std::vector<Rule>* list : {&atHome, &beforeRun}) {
    const auto rule = std::ranges::find(*list, screen, &Rule::screen);
    if (rule != list->end()) return &*rule;
  }
  return nullptr;
}

int LevelBreak::LongestWait(Screen screen) {
  const Rule* const rule = RuleOf(screen);
  return rule ? rule->longestWait : 0;
}

int LevelBreak::Refuse(Screen offer, int usual) {
  const Rule* const rule = RuleOf(offer);
  if (!rule || !rule->refusals) return usual;
  const int before = Preferences::GetInt(rule->refusals);
  Preferences::Set(rule->refusals, before + 1);
  return usual * (before == 0 ? 1 : before == 1 ? 2 : 4);
}

void LevelBreak::Accept(Screen offer) {
  const Rule* const rule = RuleOf(offer);
  if (rule && rule->refusals) Preferences::Delete(rule->refusals);
}

}  // namespace game
