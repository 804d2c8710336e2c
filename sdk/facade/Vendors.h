#pragma once
#include <functional>
#include <memory>
#include <string>

#include "sdk/ads/AdProvider.h"
#include "sdk/analytics/Properties.h"

namespace sdk {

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
  virtual void ShowSettings(std::function<void()> closed) = 0;
};

// Learns through which advert a player came.
class AttributionProvider {
 public:
  virtual ~AttributionProvider() = default;
  virtual void Initialize(const Consent& consent) = 0;
  virtual void RequestDeviceId(std::function<void(std::string id)> answered) = 0;  // may never answer
  virtual void TrackEvent(const std::string& token, const Properties& values) = 0;
};

// Shows the developers how the game is played.
class GameAnalyticsProvider {
 public:
  virtual ~GameAnalyticsProvider() = default;
  virtual void TrackDesignEvent(const std::string& name, const Properties& values) = 0;
};

// The services of others behind the SDK. Put another class in a place to replace a simulated one.
struct Vendors {
  std::unique_ptr<AdProvider> ads;
  std::unique_ptr<ConsentProvider> consent;
  std::unique_ptr<AttributionProvider> attribution;
  std::unique_ptr<GameAnalyticsProvider> gameAnalytics;

  static Vendors Simulated();
};

}  // namespace sdk
