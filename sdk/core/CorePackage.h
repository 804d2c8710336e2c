#pragma once
#include "sdk/core/PackageRegistry.h"

namespace sdk {

// Makes the services that everything else is built on, and binds them in MorvikTevlaServices: the CoreSettings, the
// diagnostics, the life cycle, the runner of the main thread, connectivity, trusted time, the locale, the keychain and
// the protected files.
class CorePackage : public IPackage {
 public:
  // The start of the program: first Bootstrap, then other packages are added to the registry, then InitializePackages.
  // Both are harmless when they have run. Everything ends with the engine's Quit event, or with Shutdown.
  static void Bootstrap();
  static void InitializePackages();
  static void ShutdownPackages();

  std::string Name() const override { return "io.morvik.tevla.core"; }
  std::string DisplayName() const override { return "Morvik Tevla Core"; }
  std::string Version() const override { return "0.10.6"; }
  int Priority() const override { return INT_MIN; }
  void Initialize() override;
};

}  // namespace sdk
