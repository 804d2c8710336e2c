#pragma once
#include "sdk/core/PackageRegistry.h"
#include "sdk/identity/IIdentityService.h"
#include "sdk/identity/UserAuthProviderSelector.h"

namespace sdk {

// Adds the IIdentityService to the SDK's service registry. Starts before everything that needs it.
class IdentityPackage : public IPackage {
 public:
  static constexpr int BootPriority = INT_MIN + 1;
  // The preference with the installation id of the phone from which this one was set up. Missing if there was none.
  static constexpr const char* CopiedFromKey = "identity.copied_from";
  struct PackageInfo {
    static constexpr const char* Version = "0.4.8";
  };

  static void OnSubsystemRegistration();  // called once at the start of the program
  static void RegisterPackage();          // does nothing if already registered, or without a registry
  static void ResetStaticState();

  // Returns the service that Initialize has created. Throws base::InvalidOperation if there is none yet.
  static std::shared_ptr<IIdentityService> IdentityService();
  static void SetIdentityService(std::shared_ptr<IIdentityService> service);

  std::string Name() const override { return "io.morvik.identity"; }
  std::string DisplayName() const override { return "Morvik Identity"; }
  std::string Version() const override { return PackageInfo::Version; }
  int Priority() const override { return BootPriority; }
  void Initialize() override;

  // ---- for callers outside this game ----
  // Adds a way to sign in. Call it after OnSubsystemRegistration, and before the packages of the SDK start.
  static void RegisterAuthProvider(UserAuthProviderSelector::Provider provider);

 private:
  inline static std::vector<UserAuthProviderSelector::Provider> customProviders;
  inline static std::shared_ptr<IIdentityService> identityService;
};

}  // namespace sdk
