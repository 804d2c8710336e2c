#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/common/config/VTL_SeasonalSkinEvents.h"

namespace game {

// The content of each season's hunt.
struct SeasonalWordHuntData {
  struct EventEntry {
    VortelEventType eventType = VortelEventType::Unknown;
    std::vector<std::string> words;
    int skinId = 0;                   // of the grand prize
    std::string hudIcon, popupArt;    // names of sprites
    std::string title, instructions;  // keys of texts, or the texts themselves
    static const base::Record& Fields();
  };
  int wordCoins = 10;  // paid only for a word that the player completes by watching a video
  int grandPrizeCoins = 1000;
  std::vector<EventEntry> events;

  static constexpr const char* ResourcesPath = "tables/words.json";
  static const SeasonalWordHuntData& Load();  // cached
  static void ResetCache();                   // drops the cached data
  const EventEntry* Get(VortelEventType type) const;
  static const base::Record& Fields();
};

}  // namespace game
