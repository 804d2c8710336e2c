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

// Brings the feature up and down. Called by the package on the main thread: Initialize after the storage module,
// Shutdown before it. Both may come again in the same run of the program, and from any thread.
class SingleOffersModule : public ModuleApi<SingleOffersModule, ISingleOffersService> {
 public:
  static constexpr const char* Name = "SingleOffers";
  static void Initialize();
  static void Initialize(std::shared_ptr<ISingleOffersClient> client);  // with a client of the caller's own
  static void InitializeWithDebug();                                    // also brings ISingleOffersDebugService
  static base::SharedTask<> Shutdown();

  static std::optional<PostAuthInitResult> ResultFor(const std::string& userId);  // of the latest preparation
};

}  // namespace server
