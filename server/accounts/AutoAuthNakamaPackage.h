#pragma once
#include "sdk/core/PackageRegistry.h"
#include "server/core/settings/PackageInfo.h"

namespace server {
class NakamaApiService;

// Signs in as soon as all other packages of the SDK have started. Only added if `autoAuth` is set in
// NakamaSettings.json; otherwise the game calls INakamaApiService::InitializeAsync. Main thread.
class AutoAuthNakamaPackage : public sdk::IPackage {
 public:
  std::string Name() const override { return "io.morvik.nakama.AutoAuth"; }
  std::string DisplayName() const override { return "Nakama Auto Auth"; }
  std::string Version() const override { return PackageInfo::Version; }
  int Priority() const override { return INT_MAX; }
  void Initialize() override { SignIn(); }

  // Starts the sign-in and does not wait for it. If the player wants to stay signed out, only reports the result
  // SignedOut. Throws if the server client has not started.
  static void SignIn();

 private:
  static std::shared_ptr<NakamaApiService> TryGetSdkService();
};

}  // namespace server
