#pragma once
#include <string>

#include "base/Record.h"

namespace server {

struct BattlePassSettingsAsset {
  bool enabled = true;
  // Binds and syncs the containers after each sign-in. If false, the game must call InitializeAfterAuthenticationAsync.
  bool autoInitializeOnAuth = true;
  std::string premiumTrackId = "battlepass_premium";
  static const base::Record& Fields();
};

}  // namespace server
