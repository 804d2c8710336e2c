/*
 * Provides simulated external services, which answer on the device or do nothing, and works out
 * what the player allows at present. CurrentConsent asks the consent service anew on each call,
 * and MayShareUsage builds on it, so a changed consent takes effect with the next call.
 */
#include "sdk/facade/Vendors.h"

#include "base/MainThread.h"
#include "engine/platform/Preferences.h"
#include "sdk/ads/SimulatedAds.h"
#include "sdk/analytics/DeviceUtils.h"
#include "sdk/core/Uuid.h"
#include "sdk/facade/StartState.h"
#include "sdk/lyr/SimulatedLyr.h"

namespace sdk {
RECORD_FIELDS(Attribution, network, userId, campaign, costType, costCurrency, costAmount)

namespace {

// Simulates a player who agrees to everything, in the country of the device's settings.
class SimulatedConsent : public ConsentProvider {
 public:
  void Ask(std::function<void(Consent)> answered) override {
    // The consent is read when Ask is called, not when the posted answer runs.
    base::MainThread::Post([answered = std::move(answered), consent = Current()] { answered(consent); });
  }
  Consent Current() const override {
    return {.ads = true, .analytics = true, .countryCode = PrivacyUtils::GetLocale()};
  }
  void ShowSettings(std::function<void()> closed) override { base::MainThread::Post(std::move(closed)); }
};

class SimulatedDevice : public DeviceProvider {
 public:
  DeviceFacts Current() const override { return {}; }
};

class SimulatedAttribution : public AttributionProvider {
 public:
  void Initialize(const Consent&) override {}
  void RequestDeviceId(std::function<void(std::string)> answered) override {
    static const std::string key = "MorvikTevla_SimulatedAttributionId";
    // The id is made once and kept in the preferences, so later requests get the same one. The
    // answer comes before this method returns, so the caller must be ready for it.
    if (!engine::Preferences::Has(key)) engine::Preferences::Set(key, NewUuid());
    answered(engine::Preferences::GetText(key));
  }
  void TrackEvent(const std::string&, const Properties&) override {}
  SdkDescription Describe() const override { return {.name = "Adjust", .version = ""}; }
};

class SimulatedGameAnalytics : public GameAnalyticsProvider {
 public:
  void TrackDesignEvent(const std::string&, const Properties&) override {}
};

// Does nothing: this device's log already has the errors.
class SimulatedCrashReports : public CrashReportProvider {
 public:
  void LogException(const std::exception_ptr&) override {}
  void SetLevel(const std::string&) override {}
};

}  // namespace

// If Current throws, the assignment does not happen, and `now` keeps its defaults, with everything
// off.
Consent Vendors::CurrentConsent() const {
  Consent now;
  StartState::SendSafely([&] {
    if (consent) now = consent->Current();
  });
  return now;
}

bool Vendors::MayShareUsage() const {
  const Consent now = CurrentConsent();
  // Enforced analytics outweigh the player's refusal. If the service throws, both flags are false,
  // and nothing may be shared.
  return !consent || now.analytics || now.isAnalyticsEnforced;
}

// Each call makes new services, owned by the returned object.
Vendors Vendors::Simulated() {
  return {.ads = std::make_unique<SimulatedAds>(),
          .consent = std::make_unique<SimulatedConsent>(),
          .device = std::make_unique<SimulatedDevice>(),
          .attribution = std::make_unique<SimulatedAttribution>(),
          .gameAnalytics = std::make_unique<SimulatedGameAnalytics>(),
          .crashReports = std::make_unique<SimulatedCrashReports>(),
          .lyr = std::make_unique<SimulatedLyr>(),
          .ambit = nullptr};
}

}  // namespace sdk
