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

// The server client as a part of the SDK: everything of it is made here at its start, and gone after its shutdown. It
// connects to nothing before the game signs in (INakamaApiService::InitializeAsync). One at a time in a process, which
// keeps it until its shutdown. Main thread, unless said otherwise.
class NakamaPackage : public sdk::IPackage, public std::enable_shared_from_this<NakamaPackage> {
 public:
  using LoadSettings = std::function<std::shared_ptr<const NakamaSettingsAsset>()>;
  // Tests have channels without a network.
  explicit NakamaPackage(std::shared_ptr<INakamaChannelFactory> channels = nullptr);
  explicit NakamaPackage(LoadSettings loadSettings, std::shared_ptr<INakamaChannelFactory> channels = nullptr);

  std::string Name() const override { return "io.morvik.nakama"; }
  std::string DisplayName() const override { return "Morvik Nakama"; }
  std::string Version() const override { return PackageInfo::Version; }
  int Priority() const override { return 100; }
  void Initialize() override;  // throws when it cannot start, and takes down what it has begun
  void Shutdown() override;    // goes on after it has returned

  // Of the latest shutdown; a new start has to wait for it. From any thread.
  static base::SharedTask<> ShutdownCompletion();
  // Whether no newer life of the package has begun since. From any thread.
  static bool IsCurrentLifecycleGeneration(int generation);

  // ---- the program's start, in this order ----

  static void OnSubsystemRegistration();  // first of all; begins with RegisterPackage
  static void RegisterPackage();   // adds this package to the SDK's, once there are any, and AutoAuthNakamaPackage
  static void OnAfterSceneLoad();  // of the first scene

  // Ways to sign in that the game adds, or puts in place of ours with the same id: between the first step and the start
  // of the packages.
  inline static std::vector<std::shared_ptr<INakamaAuthenticator>> ExtraAuthenticators;

 private:
  void TakeOwnership();
  void ReleaseOwnership();
  void EndInitialization();
  const char* TakeShutdown(const base::SharedTask<>& completion);
  bool BeginOwnedShutdown();
  base::SharedTask<> ShutdownOwnedServicesAsync(int generation);
  static base::SharedTask<> OnLogout();

  const LoadSettings loadSettings_;
  const std::shared_ptr<INakamaChannelFactory> channels_;
  std::shared_ptr<NakamaServiceRegistrar> registrar_;
  std::shared_ptr<NakamaGrpcBootstrap> bootstrap_;
  // These belong to the lock of all packages.
  bool isInitializing_ = false, isShutdownStarted_ = false;
  int ownedGeneration_ = 0;
};

}  // namespace server
