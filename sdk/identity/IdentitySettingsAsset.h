#pragma once
#include "sdk/identity/IUserAuthProvider.h"

namespace game {

// How this build signs in on the platform. Without the id of its Google project, nobody can.
struct IdentitySettingsAsset {
  std::string googleSignInWebClientId;
  server::GoogleSignInTokenMode googleSignInTokenMode = server::GoogleSignInTokenMode::IdToken;
  static const base::Record& Fields();
};

}  // namespace game
