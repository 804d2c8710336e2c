#pragma once
#include "base/Record.h"
#include "game/common/config/Config.h"

// Settings of balls, of the buttons below a won ball, and of coins. Field names are keys of the tuning.
namespace game {

struct VTL_SkinConfig {
  int startingSkinId = -1;  // the ball with which a new player begins; -1: the usual one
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
