#pragma once
#include <string>

#include "base/Record.h"

namespace server {

struct BattlePassSettingsAsset {
  bool enabled = true;
  bool autoInitializeOnAuth = true;  // binds and syncs after each sign-in; otherwise the game must start it
  std::string premiumTrackId = "battlepass_premium";
  static const base::Record& Fields();
};

}  // namespace server
