#include <functional>
#include <vector>

#include "base/Log.h"
#include "sdk/analytics/AdjustWrapper.h"
#include "sdk/analytics/GameAnalyticsWrapper.h"
#include "sdk/facade/StartState.h"

namespace sdk {

// Sends once the service has started, unless the player has switched off "Usage data" by then.
static void SendWhenStarted(const std::string& event, const char* service, const std::function<void()>& send) {
  const auto sendLogged = [=] {
    if (!StartState::Get().vendors.MayShareUsage()) return;
    base::LogInfo("Sending event {} to {}", event, service);
    send();
  };
  if (!StartState::Get().isAnswered) base::LogInfo("{} is not initialized, event {} is queued", service, event);
  MorvikTevla::WhenConsentIsKnown(sendLogged);
}

void AdjustWrapper::TrackEvent(const std::string& token, const Properties& values) {
  if (token.empty()) return;
  SendWhenStarted(token, "Adjust", [=] { StartState::Get().vendors.attribution->TrackEvent(token, values); });
}

void AdjustWrapper::TrackAudioAdRevenue(double amount) {
  SendWhenStarted("audio advert revenue", "Adjust",
                  [amount] { StartState::Get().vendors.attribution->TrackAdRevenue(amount, "USD", "publisher_sdk"); });
}

void GameAnalyticsWrapper::TrackDesignEvent(const std::string& name, const Properties& values) {
  if (name.empty()) return;
  SendWhenStarted(name, "GameAnalytics",
                  [=] { StartState::Get().vendors.gameAnalytics->TrackDesignEvent(name, values); });
}

}  // namespace sdk
