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

// What the player allows, and what the law of his country says.
struct Consent {
  bool ads = false;
  bool analytics = false;
  bool isEmbargoCountry = false;
  bool isAnalyticsEnforced = false;
  std::string countryCode = {};
};

// Asks the player what may be done with his data.
class ConsentProvider {
 public:
  virtual ~ConsentProvider() = default;
  virtual void Ask(std::function<void(Consent)> answered) = 0;  // again only when the player has not answered before
  virtual Consent Current() const = 0;  // he can change it at any time; nothing before he answers
  virtual void ShowSettings(std::function<void()> closed) = 0;
};

// What only the phone's own services know. What they do not tell, or the player keeps to himself, is empty.
struct DeviceFacts {
  std::string manufacturer = {}, installStore = {};
  std::string developerDeviceId = {};  // the same in all games of one developer
  int developerDeviceIdScope = 0;      // as Android numbers it
  std::string advertisingId = {};
  bool limitsAdTracking = false;
  std::string trackingAuthorization = {};
  std::optional<double> batteryLevel = {}, volume = {};  // 0 to 1
  std::optional<int> thermalState = {};                  // as Android numbers it
};

class DeviceProvider {
 public:
  virtual ~DeviceProvider() = default;
  virtual DeviceFacts Current() const = 0;  // asked for with every event
};

// Through which advert a player came; empty until it is known.
struct Attribution {
  std::string network = {}, userId = {};
  std::string campaign = {}, costType = {}, costCurrency = {};
  double costAmount = -1;  // -1 when it is not known
  static const base::Record& Fields();
};

class AttributionProvider {
 public:
  virtual ~AttributionProvider() = default;
  virtual void Initialize(const Consent& consent) = 0;
  virtual void ChangeConsent(const Consent&) {}  // after Initialize
  virtual Attribution Current() const { return {}; }
  virtual void RequestDeviceId(std::function<void(std::string id)> answered) = 0;  // after Initialize; may never answer
  virtual void TrackEvent(const std::string& token, const Properties& values) = 0;
  // What one advert has earned. The source says where, when it is none of the usual adverts.
  virtual void TrackAdRevenue(double /*amount*/, const std::string& /*currency*/, const std::string& /*source*/) {}
  virtual SdkDescription Describe() const { return {}; }  // for the debug screen

  base::Event<const Attribution&> Changed;
};

// Shows the developers how the game is played.
class GameAnalyticsProvider {
 public:
  virtual ~GameAnalyticsProvider() = default;
  virtual void TrackDesignEvent(const std::string& name, const Properties& values) = 0;
};

// Collects the errors of all players for the developers.
class CrashReportProvider {
 public:
  virtual ~CrashReportProvider() = default;
  virtual void LogException(const std::exception_ptr& error) = 0;
  virtual void SetLevel(const std::string& level) = 0;  // that is played when something fails
};

// The services of others behind the SDK. Begin with Simulated() and put yours in its place; only `ambit` may be none.
struct Vendors {
  std::unique_ptr<AdProvider> ads;
  std::unique_ptr<ConsentProvider> consent;
  std::unique_ptr<DeviceProvider> device;
  std::unique_ptr<AttributionProvider> attribution;
  std::unique_ptr<GameAnalyticsProvider> gameAnalytics;
  std::unique_ptr<CrashReportProvider> crashReports;
  std::unique_ptr<LyrPlugin> lyr;    // our own advert network
  std::unique_ptr<ILyrAmbit> ambit;  // none where the partner has no library for the device

  // What the player does may leave the device. He can change his mind at any time.
  bool MayShareUsage() const;

  static Vendors Simulated();
};

}  // namespace sdk
