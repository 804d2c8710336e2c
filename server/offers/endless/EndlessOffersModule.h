#pragma once
#include <optional>

#include "server/core/NakamaModuleApi.h"
#include "server/liveops/PostAuthInitCoordinator.h"
#include "server/offers/endless/IEndlessOffersService.h"

namespace server {
class IEndlessOffersClient;

struct OffersSettingsAsset {
  bool enabled = false;
  static const base::Record& Fields();
};

// Starts and ends the service of the endless offers, whose products the player claims one after another. NakamaPackage
// calls Initialize on the main thread, after the storage module's, and Shutdown on any thread, before the storage
// module's. Both may be called again in the same run of the program.
class EndlessOffersModule : public ModuleApi<EndlessOffersModule, IEndlessOffersService> {
 public:
  static constexpr const char* Name = "EndlessOffers";
  static void Initialize();
  static void Initialize(std::shared_ptr<IEndlessOffersClient> client);  // uses the caller's client
  static base::FreeTask<> Shutdown();

  // Returns how the latest sync after a sign-in of this player has ended; empty if there was none.
  static std::optional<PostAuthInitResult> ResultFor(const std::string& userId);
};

}  // namespace server
