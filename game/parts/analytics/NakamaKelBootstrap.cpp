#include "game/parts/analytics/NakamaKelBootstrap.h"

#include "sdk/facade/MorvikTevla.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"

namespace game {
using sdk::MorvikTevla;

void NakamaKelBootstrap::Register() {
  server::NakamaAnalyticsTracker::SetSender(
      [](const std::string& name, const sdk::Properties& context, const std::string& type) {
        MorvikTevla::TrackCustomEventWithContext(name, context, type);
      },
      [](const std::string& id) { MorvikTevla::SetGamingId(id); });
}

}  // namespace game
