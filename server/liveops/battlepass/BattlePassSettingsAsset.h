#pragma once
#include <string>

#include "base/Record.h"

namespace server {

struct BattlePassSettingsAsset {
  bool enabled = true;
  bool autoInitializeOnAuth = true;  // after each sign-in; else the game asks for it
  std::string premiumTrackId = "battlepass_premium";
  static const base::Record& Fields();
};

}  // namespace server
