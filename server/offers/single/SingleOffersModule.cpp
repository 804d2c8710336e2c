#include "server/offers/single/SingleOffersModule.h"

#include "server/offers/common/OffersModuleLife.h"
#include "server/offers/single/GrpcSingleOffersClient.h"
#include "server/offers/single/SingleOffersService.h"

namespace server {
RECORD_FIELDS(SingleOffersSettingsAsset, enabled)

namespace {
struct Kind {
  using Interface = ISingleOffersService;
  using Service = SingleOffersService;
  using ClientInterface = ISingleOffersClient;
  using Client = GrpcSingleOffersClient;
  using ITrackerRegistry = ISingleOffersTrackerRegistry;
  using TrackerRegistry = SingleOffersTrackerRegistry;
  using KelEventTracker = SingleOffersKelEventTracker;
  static const sdk::LogCategory& Log() { return OffersLog(); }
  static constexpr const char* HasBegun = "Single Offers module initialized";
  static constexpr const char* HasEnded = "Single Offers module shut down";
};
using Life = OffersModuleLife<Kind>;
}  // namespace

static bool SettingsAllowStart() {
  const auto settings = sdk::SettingsAsset::Load<SingleOffersSettingsAsset>();
  if (settings && settings->enabled) return true;
  const char* reason =
      settings ? "the module is disabled in Project Settings (Morvik > Nakama > Single Offers)"
               : "SingleOffersSettings.asset is not configured (Project Settings > Morvik > Nakama > Single Offers)";
  OffersLog().Info("Single Offers does not start: {}.", reason);
  NakamaModuleApi::MarkUnavailable<ISingleOffersService>(reason);
  return false;
}

void SingleOffersModule::Initialize() {
  NakamaModuleApi::ClearUnavailable<ISingleOffersService>();
  if (!sdk::MorvikTevlaServices::IsRegistered<ISingleOffersService>() && SettingsAllowStart()) Life::Start();
}

base::SharedTask<> SingleOffersModule::Shutdown() { return Life::Stop(); }
std::optional<PostAuthInitResult> SingleOffersModule::ResultFor(const std::string& userId) {
  return Life::ResultFor(userId);
}

}  // namespace server
