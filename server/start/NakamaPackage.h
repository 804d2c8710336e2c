#pragma once
#include <memory>
#include <vector>

#include "sdk/core/PackageRegistry.h"
#include "server/core/INakamaChannelFactory.h"
#include "server/core/INakamaServer.h"

namespace server {
class INakamaAuthenticator;
class PlayerProfileService;
class PresenceService;

// The server client as a part of the SDK: everything of it is made here at its start, and gone after its shutdown. It
// connects to nothing before the game signs in (INakamaApiService::InitializeAsync). Add it before the packages start.
// Main thread.
class NakamaPackage : public sdk::IPackage, public std::enable_shared_from_this<NakamaPackage> {
 public:
  // Tests have channels without a network.
  explicit NakamaPackage(std::shared_ptr<INakamaChannelFactory> channels = nullptr) : channels_(std::move(channels)) {}

  std::string Name() const override { return "io.morvik.nakama"; }
  std::string DisplayName() const override { return "Morvik Nakama"; }
  std::string Version() const override { return "0.11.2"; }
  int Priority() const override { return 100; }
  void Initialize() override;  // throws, with nothing left behind, when the build has no settings for it
  void Shutdown() override;    // goes on after it has returned
  static base::SharedTask<> ShutdownCompletion() { return shutdown_; }  // none when there never was one

  // Ways to sign in that the game adds, or puts in place of ours with the same id. For the next start.
  inline static std::vector<std::shared_ptr<INakamaAuthenticator>> ExtraAuthenticators;

 private:
  void Wire();
  static base::SharedTask<> ShutdownAsync(std::shared_ptr<INakamaServer> server,
                                          std::shared_ptr<PlayerProfileService> profiles, base::SharedTask<> leaving,
                                          int generation);
  static void RemoveServices();

  std::shared_ptr<INakamaChannelFactory> channels_;
  std::shared_ptr<INakamaServer> server_;
  std::shared_ptr<PlayerProfileService> profiles_;
  std::shared_ptr<PresenceService> presence_;
  inline static int generation_ = 0;  // one more with each start
  inline static const NakamaPackage* running_ = nullptr;
  inline static base::SharedTask<> shutdown_;
};

}  // namespace server
