#pragma once
#include "base/Record.h"
#include "game/config/Config.h"

// Balls and what they cost. Field names are keys of the remote configuration.
namespace game {

struct VTL_SkinConfig {
  int startingSkinId = -1;  // -1: no skin
  static const base::Record& Fields();
};

struct SkinRewardButtons {
  int Type = 2;
  static const base::Record& Fields();
};

struct CurrencyConfig {
  bool CoinsEnabled = true;
  static const base::Record& Fields();
};

}  // namespace game
