#pragma once
#include "base/Record.h"
#include "game/common/config/Config.h"

// Tuning of the letters that the player collects in the levels. Field names are keys of the tuning.
namespace game {

struct KWZLetterCollectionConfig {
  bool LetterCollection = true;
  int FirstTimeAppearLevel = 1;
  int AppearLevelInterval = 0;
  static const base::Record& Fields();
};

}  // namespace game
