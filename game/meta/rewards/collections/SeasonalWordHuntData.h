#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/config/VTL_SeasonalSkinEvents.h"

namespace game {

// What each season's hunt is about.
struct SeasonalWordHuntData {
  struct EventEntry {
    VortelEventType eventType = VortelEventType::Unknown;
    std::vector<std::string> words;
    int skinId = 0;  // of the grand prize
    static const base::Record& Fields();
  };
  int wordCoins = 10;  // for a word that was skipped with a video
  int grandPrizeCoins = 1000;
  std::vector<EventEntry> events;

  static const SeasonalWordHuntData& Load();  // reads assets/tables/words.json once
  const EventEntry* Get(VortelEventType type) const;
  static const base::Record& Fields();
};

}  // namespace game
