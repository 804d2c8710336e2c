#pragma once
#include <optional>

#include "server/core/NakamaModuleApi.h"
#include "server/liveops/PostAuthInitCoordinator.h"
#include "server/offers/single/ISingleOffersService.h"

namespace server {
class ISingleOffersClient;

struct SingleOffersSettingsAsset {
  bool enabled = false;
  static const base::Record& Fields();
};

// Starts and ends the service of the offers with one product. NakamaPackage calls Initialize on the main thread, after
// the storage module's, and Shutdown on any thread, before the storage module's. Both may be called again in the same
// run of the program. Another thread may call Initialize, too, but then the events of offers may be raised on any
// thread.
class SingleOffersModule : public ModuleApi<SingleOffersModule, ISingleOffersService> {
 public:
  static constexpr const char* Name = "SingleOffers";
  static void Initialize();
  static void Initialize(std::shared_ptr<ISingleOffersClient> client);  // uses the caller's client
  static base::FreeTask<> Shutdown();

  // Returns how the latest sync after a sign-in of this player has ended; empty if there was none.
  static std::optional<PostAuthInitResult> ResultFor(const std::string& userId);

  // ---- for callers outside this game ----
  static void InitializeWithDebug();  // like Initialize; also registers ISingleOffersDebugService
};

}  // namespace server
