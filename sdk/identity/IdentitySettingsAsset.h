#pragma once
#include "sdk/identity/IUserAuthProvider.h"

namespace sdk {

// How this build signs in on the platform. Without the id of its Google project, sign-in fails.
struct IdentitySettingsAsset {
  static constexpr int CurrentSchemaVersion = 3;
  std::string googleSignInWebClientId;
  GoogleSignInTokenMode googleSignInTokenMode = GoogleSignInTokenMode::IdToken;

  // Used only by the tools that make an Android build, not by the game.
  int settingsSchemaVersion = CurrentSchemaVersion;
  bool googlePlayProfileDialogOnLaunch = true;
  bool androidBlockStoreEnabled = true;
  static const base::Record& Fields();
};

}  // namespace sdk
