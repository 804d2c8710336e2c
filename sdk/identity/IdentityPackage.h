#pragma once
#include "sdk/core/PackageRegistry.h"
#include "sdk/identity/IIdentityService.h"
#include "sdk/identity/UserAuthProviderSelector.h"

namespace game {

// Gives the SDK's service registry the IIdentityService. Starts before everything that needs it.
class IdentityPackage : public sdk::IPackage {
 public:
  static void RegisterPackage();  // before the packages of the SDK start
  static void RegisterAuthProvider(
      UserAuthProviderSelector::Provider provider);  // one more way to sign in; before, too

  std::string Name() const override { return "io.morvik.identity"; }
  std::string DisplayName() const override { return "Morvik Identity"; }
  std::string Version() const override { return "0.4.8"; }
  int Priority() const override { return INT_MIN + 1; }
  void Initialize() override;

 private:
  inline static std::vector<UserAuthProviderSelector::Provider> customProviders;
};

}  // namespace game
