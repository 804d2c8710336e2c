#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "sdk/core/PackageRegistry.h"
#include "server/core/calls/INakamaChannelFactory.h"
#include "server/core/settings/NakamaSettings.h"
#include "server/core/settings/PackageInfo.h"

namespace server {
class INakamaAuthenticator;
class NakamaGrpcBootstrap;
class NakamaServiceRegistrar;

// The server client as a package of the SDK. Initialize creates all its objects, and Shutdown removes them. It does not
// connect before the game signs in (INakamaApiService::InitializeAsync). Only one package can run at a time:
// Initialize throws until the one before has shut down. Main thread only, unless stated otherwise.
class NakamaPackage : public sdk::IPackage, public std::enable_shared_from_this<NakamaPackage> {
 public:
  using LoadSettings = std::function<std::shared_ptr<const NakamaSettingsAsset>()>;
  // `channels` lets tests run without a network.
  explicit NakamaPackage(std::shared_ptr<INakamaChannelFactory> channels = nullptr);
  explicit NakamaPackage(LoadSettings loadSettings, std::shared_ptr<INakamaChannelFactory> channels = nullptr);

  std::string Name() const override { return "io.morvik.nakama"; }
  std::string DisplayName() const override { return "Morvik Nakama"; }
  std::string Version() const override { return PackageInfo::Version; }
  int Priority() const override { return 100; }
  void Initialize() override;  // throws if it cannot start; what it has begun is then stopped in the background
  void Shutdown() override;    // returns at once; ShutdownCompletion ends when everything has stopped

  // Returns false if the server client was started again after start number `generation`. Thread-safe.
  static bool IsCurrentLifecycleGeneration(int generation);

  static void OnSubsystemRegistration();  // call it at the start of the program; also calls RegisterPackage
  // Adds this package to the SDK's registry, and AutoAuthNakamaPackage if the settings want it. Does nothing while
  // there is no registry.
  static void RegisterPackage();
  static void OnAfterSceneLoad();  // call it once the first scene has loaded; logs how long the start took

  // Ways to sign in that the game adds. They replace built-in ones with the same id. Set them between
  // OnSubsystemRegistration and the start of the packages.
  inline static std::vector<std::shared_ptr<INakamaAuthenticator>> ExtraAuthenticators;

  // ---- for callers outside this game ----
  // The latest shutdown; a new start must wait for it. Thread-safe.
  static base::SharedTask<> ShutdownCompletion();

 private:
  void TakeOwnership();
  void ReleaseOwnership();
  void EndInitialization();
  const char* TakeShutdown(const base::SharedTask<>& completion);
  bool BeginOwnedShutdown();
  base::FreeTask<> ShutdownOwnedServicesAsync(int generation);
  static base::SharedTask<> OnLogout();

  const LoadSettings loadSettings_;
  const std::shared_ptr<INakamaChannelFactory> channels_;
  std::shared_ptr<NakamaServiceRegistrar> registrar_;
  std::shared_ptr<NakamaGrpcBootstrap> bootstrap_;
  // Guarded by the lock that all packages share.
  bool isInitializing_ = false, isShutdownStarted_ = false;
  int ownedGeneration_ = 0;
};

}  // namespace server
