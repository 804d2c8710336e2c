#pragma once
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "base/Event.h"
#include "base/Record.h"
#include "sdk/ads/AdProvider.h"
#include "sdk/analytics/Properties.h"
#include "sdk/facade/SdkDescription.h"
#include "sdk/lyr/LyrAmbit.h"
#include "sdk/lyr/LyrPlugin.h"

namespace sdk {

// What the player allows, and what the law of the country says.
struct Consent {
  bool ads = false;
  bool analytics = false;
  bool isEmbargoCountry = false;
  bool isAnalyticsEnforced = false;
  std::string countryCode = {};
};

// Asks the player for consent to the use of personal data. May call its callbacks on any thread.
class ConsentProvider {
 public:
  virtual ~ConsentProvider() = default;
  // Shows the question only if the player has not answered before. Always calls `answered`.
  virtual void Ask(std::function<void(Consent)> answered) = 0;
  virtual Consent Current() const = 0;  // may change at any time
  virtual void ShowSettings(std::function<void()> closed) = 0;
};

// Facts that only the phone's own services know. Unknown or hidden values are empty.
struct DeviceFacts {
  std::string manufacturer = {}, installStore = {};
  std::string developerDeviceId = {};  // the same in all games of one developer
  int developerDeviceIdScope = 0;      // which games share that id, as a number of Android
  std::string advertisingId = {};
  bool limitsAdTracking = false;
  std::string trackingAuthorization = {};
  std::optional<double> batteryLevel = {}, volume = {};  // 0 to 1
  std::optional<int> thermalState = {};                  // how hot the device is, as a number of Android
};

class DeviceProvider {
 public:
  virtual ~DeviceProvider() = default;
  virtual DeviceFacts Current() const = 0;  // called for every event
};

// The advert that led the player to the game. Empty until it is known.
struct Attribution {
  std::string network = {}, userId = {};
  std::string campaign = {}, costType = {}, costCurrency = {};
  double costAmount = -1;  // -1 if unknown
  static const base::Record& Fields();
};

class AttributionProvider {
 public:
  virtual ~AttributionProvider() = default;
  virtual void Initialize(const Consent& consent) = 0;
  virtual void ChangeConsent(const Consent&) {}  // after Initialize
  virtual Attribution Current() const { return {}; }
  // Call after Initialize; may never answer.
  virtual void RequestDeviceId(std::function<void(std::string id)> answered) = 0;
  virtual void TrackEvent(const std::string& token, const Properties& values) = 0;
  // Reports what one advert has earned. `source` is empty, except for audio adverts.
  virtual void TrackAdRevenue(double /*amount*/, const std::string& /*currency*/, const std::string& /*source*/) {}
  virtual SdkDescription Describe() const { return {}; }  // for the debug screen

  base::Event<const Attribution&> Changed;
};

// Shows the developers how players use the game.
class GameAnalyticsProvider {
 public:
  virtual ~GameAnalyticsProvider() = default;
  virtual void TrackDesignEvent(const std::string& name, const Properties& values) = 0;
};

// Collects errors of all players for the developers: every exception in the log of the game, the SDK and the server
// client. Receives nothing while "Usage data" is off. Called on the main thread.
class CrashReportProvider {
 public:
  virtual ~CrashReportProvider() = default;
  virtual void LogException(const std::exception_ptr& error) = 0;
  virtual void SetLevel(const std::string& level) = 0;  // the level that is being played
};

// The external services behind the SDK. Start with Simulated() and replace members; only `ambit` may be null.
struct Vendors {
  std::unique_ptr<AdProvider> ads;
  std::unique_ptr<ConsentProvider> consent;
  std::unique_ptr<DeviceProvider> device;
  std::unique_ptr<AttributionProvider> attribution;
  std::unique_ptr<GameAnalyticsProvider> gameAnalytics;
  std::unique_ptr<CrashReportProvider> crashReports;
  std::unique_ptr<LyrPlugin> lyr;    // our own advert network
  std::unique_ptr<ILyrAmbit> ambit;  // the library behind LyrAmbit; null if there is none for this device

  // What the player allows now. Everything is off if the consent service is missing or fails.
  Consent CurrentConsent() const;
  // Whether data about the player's actions may leave the device. May change at any time.
  bool MayShareUsage() const;

  static Vendors Simulated();
};

}  // namespace sdk
