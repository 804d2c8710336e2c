#include "sdk/lyr/LyrAmbit.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <mutex>
#include <utility>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/ParseNumber.h"
#include "sdk/lyr/LyrLogger.h"

namespace sdk {
RECORD_FIELDS(LyrAmbitConfiguration, enabled, delay)
RECORD_FIELDS(AmbitConfiguration, enabled, delay)

namespace {
std::unique_ptr<ILyrAmbit> platform;
LyrAmbitConfig loadedConfig;

// Shared between threads, since the partner answers on its own thread.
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

// Asks the partner's library, if there is one. Logs what the library throws.
template <class Question>
void Ask(Question question) {
  if (!platform) return;
  try {
    question(*platform);
  } catch (...) {
    LyrLogger::LogError("Ambit failed: {}", base::Describe(std::current_exception()));
  }
}
}  // namespace

LyrAmbitConfig LyrAmbitConfiguration::ToConfig() const {
  constexpr std::int64_t longest = std::numeric_limits<std::uint32_t>::max();
  return {.enabled = enabled, .delay = static_cast<std::uint32_t>(std::clamp<std::int64_t>(delay, 0, longest))};
}

void LyrAmbit::SavePlacement(const std::string& placement) {
  const std::lock_guard lock(mutex);
  latest.placement = placement;
}
void LyrAmbit::SaveSignals(Properties signals) {
  const std::lock_guard lock(mutex);
  latest.signals = std::move(signals);
}

void LyrAmbit::Connect(std::unique_ptr<ILyrAmbit> wanted) {
  platform = std::move(wanted);
  loadedConfig = {};
  const std::lock_guard lock(mutex);
  latest = {};
}

void LyrAmbit::Initialize(const LyrAmbitConfig& configuration) {
  if (isInitialized_) return;
  loadedConfig = configuration;
  if (!configuration.enabled) {
    return LyrLogger::LogWarning("Ambit could not be initialized because the configuration is disabled.");
  }
  isInitialized_ = true;
  Ask([&](ILyrAmbit& partner) { partner.Initialize(configuration); });
  RefreshSignal(LyrAmbitTriggerNames::TriggerBeforeBidRequest, LyrAmbitTriggerNames::Unknown, "");
}

void LyrAmbit::RefreshSignal(const std::string& trigger, const std::string& adId, const std::string& placement) {
  if (!isInitialized_) return;
  SavePlacement(placement);
  Ask([&](ILyrAmbit& partner) { partner.GetSignals(trigger, adId, placement, SaveSignals); });
}

Properties LyrAmbit::GetLatestSignals() const {
  Properties signals;
  if (isInitialized_) Ask([&](const ILyrAmbit& partner) { signals = partner.GetLatestSignals(); });
  return signals;
}

bool LyrAmbit::IsSdkInitialized() { return platform && platform->IsInitialized(); }
std::string LyrAmbit::SDKVersion() { return platform ? platform->Version() : ""; }
LyrAmbitConfig LyrAmbit::LoadedAmbitConfig() { return loadedConfig; }
Properties LyrAmbit::LatestSignals() { return Copy().signals; }
std::string LyrAmbit::LatestPlacement() { return Copy().placement; }

// ---- answers as texts ----

static Value ToTypedValue(const std::string& text) {
  const std::string_view trimmed = base::Trim(text);
  for (const bool truth : {true, false}) {
    if (base::IsSameInAnyCase(trimmed, truth ? "true" : "false")) return truth;
  }
  const auto whole = base::ParseWhole(trimmed);
  if (whole && std::in_range<std::int32_t>(*whole)) return static_cast<std::int32_t>(*whole);
  const auto number = base::ParseNumber(trimmed);  // a number too small for a float becomes 0
  if (number && std::abs(*number) <= std::numeric_limits<float>::max()) return static_cast<float>(*number);
  return text;
}

Properties LyrAmbitSdkUtils::ConvertToTypedValues(const Texts& texts) {
  Properties values;
  for (const auto& [key, text] : texts) values[key] = ToTypedValue(text);
  return values;
}

}  // namespace sdk
