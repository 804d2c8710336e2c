#pragma once
#include <string>

#include "base/Record.h"

namespace server {

struct BattlePassSettingsAsset {
  bool enabled = true;
  bool autoInitializeOnAuth = true;  // false: call InitializeAfterAuthenticationAsync after each sign-in
  std::string premiumTrackId = "battlepass_premium";
  static const base::Record& Fields();
};

}  // namespace server
