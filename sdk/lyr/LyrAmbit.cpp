#include "sdk/lyr/LyrAmbit.h"

#include <mutex>
#include <utility>

#include "sdk/lyr/LyrLogger.h"

namespace sdk {
RECORD_FIELDS(LyrAmbitConfiguration, enabled, delay)
RECORD_FIELDS(AmbitConfiguration, enabled, delay)

namespace {
std::unique_ptr<LyrAmbitPlatform> platform;
bool isInitialized = false;
LyrAmbitConfiguration loadedConfig;

// The partner answers on its own thread.
struct Latest {
  Properties signals;
  std::string placement;
};
std::mutex& mutex = *new std::mutex;
Latest& latest = *new Latest;

Latest Copy() {
  const std::lock_guard lock(mutex);
  return latest;
}
void SaveSignals(Properties signals) {
  const std::lock_guard lock(mutex);
  latest.signals = std::move(signals);
}
}  // namespace

void LyrAmbit::Connect(std::unique_ptr<LyrAmbitPlatform> wanted) {
  platform = std::move(wanted);
  isInitialized = false;
  loadedConfig = {};
  const std::lock_guard lock(mutex);
  latest = {};
}

void LyrAmbit::Initialize(const LyrAmbitConfiguration& configuration) {
  if (isInitialized) return;
  loadedConfig = configuration;
  if (!configuration.enabled) {
    return LyrLogger::LogWarning("Ambit could not be initialized because the configuration is disabled.");
  }
  isInitialized = true;
  if (platform) platform->Initialize(configuration);
  RefreshSignal("before_bid_request", "unknown", "");
}

void LyrAmbit::RefreshSignal(const std::string& trigger, const std::string& adId, const std::string& placement) {
  if (!isInitialized) return;
  {
    const std::lock_guard lock(mutex);
    latest.placement = placement;
  }
  if (platform) platform->GetSignals(trigger, adId, placement, SaveSignals);
}

Properties LyrAmbit::GetLatestSignals() {
  return isInitialized && platform ? platform->GetLatestSignals() : Properties();
}

bool LyrAmbit::IsSdkInitialized() { return platform && platform->IsInitialized(); }
std::string LyrAmbit::SDKVersion() { return platform ? platform->Version() : ""; }
LyrAmbitConfiguration LyrAmbit::LoadedAmbitConfig() { return loadedConfig; }
Properties LyrAmbit::LatestSignals() { return Copy().signals; }
std::string LyrAmbit::LatestPlacement() { return Copy().placement; }

}  // namespace sdk
