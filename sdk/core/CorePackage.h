#pragma once
#include <functional>

#include "sdk/core/PackageRegistry.h"

namespace sdk {

// Creates the services that everything else is built on, and binds them in MorvikTevlaServices: CoreSettings,
// diagnostics, life cycle, main-thread runner, connectivity, trusted time, locale, keychain and protected files.
class CorePackage : public IPackage {
 public:
  // At the start of the program call Bootstrap, add the other packages to the registry, then call InitializePackages.
  // Repeated calls do nothing. The engine's Quit event or ShutdownPackages ends everything.
  static void Bootstrap();
  static void InitializePackages();
  static void ShutdownPackages();

  // Set before InitializePackages: until it returns true, the clock asks no server. Null: always true.
  inline static std::function<bool()> MayAskForTime;

  std::string Name() const override { return "io.morvik.tevla.core"; }
  std::string DisplayName() const override { return "Morvik Tevla Core"; }
  std::string Version() const override { return "0.10.6"; }
  int Priority() const override { return INT_MIN; }
  void Initialize() override;
};

}  // namespace sdk
