#include "game/accounts/NakamaInitializer.h"

#include "sdk/core/CorePackage.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PackageRegistry.h"
#include "sdk/facade/MorvikTevla.h"
#include "server/accounts/AutoAuthNakamaPackage.h"
#include "server/core/NakamaAnalyticsTracker.h"
#include "server/core/NakamaPackage.h"
#include "server/core/NakamaSettings.h"
#include "server/storage/StorageTypeRegistry.h"

namespace game {
using Services = sdk::MorvikTevlaServices;
using sdk::MorvikTevla;

void NakamaInitializer::RegisterPackage(std::vector<server::StorageObjectDefinition> storedObjects) {
  sdk::CorePackage::Bootstrap();
  const auto settings = server::NakamaSettings::Load();
  const auto registry = Services::TryGet<sdk::PackageRegistry>();
  if (!settings || !registry) return;
  const auto environment = server::NakamaSettings::EnvironmentDefinition(*settings);
  isWanted = !environment.host.empty() && !environment.serverKey.empty();
  if (!isWanted) return;
  Services::Add<server::StorageTypeRegistry>(std::make_shared<server::StorageTypeRegistry>(std::move(storedObjects)));
  registry->AddPackage(std::make_shared<server::NakamaPackage>());
  if (settings->autoAuth) registry->AddPackage(std::make_shared<server::AutoAuthNakamaPackage>());
}

void NakamaInitializer::AutoStart() {
  if (!isWanted) return;
  server::NakamaAnalyticsTracker::SetSender(
      [](const std::string& name, const sdk::Properties& context, const std::string& type) {
        MorvikTevla::TrackCustomEventWithContext(name, context, type);
      },
      [](const std::string& id) { MorvikTevla::SetGamingId(id); });
  server::AutoAuthNakamaPackage::SignIn();
}

}  // namespace game
