#pragma once
#include "sdk/core/PackageRegistry.h"
#include "server/core/settings/PackageInfo.h"

namespace server {
class NakamaApiService;

// Signs in as soon as everything else of the SDK has started. Only added when the settings ask for it; else the game
// calls SignIn when it wants to. Main thread.
class AutoAuthNakamaPackage : public sdk::IPackage {
 public:
  std::string Name() const override { return "io.morvik.nakama.AutoAuth"; }
  std::string DisplayName() const override { return "Nakama Auto Auth"; }
  std::string Version() const override { return PackageInfo::Version; }
  int Priority() const override { return INT_MAX; }
  void Initialize() override { SignIn(); }

  // Nobody waits for it; a player who wants to stay signed out does. Throws when the server client has not started.
  static void SignIn();

 private:
  static std::shared_ptr<NakamaApiService> TryGetSdkService();
};

}  // namespace server
