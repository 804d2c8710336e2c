#pragma once
#include <optional>
#include <string>

#include "base/Time.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/Properties.h"
#include "sdk/facade/AbTest.h"
#include "sdk/facade/Vendors.h"

namespace sdk {

// What every event says about the game, the device and the player. What is empty is not sent.
struct EventParameters {
  std::string platform, bundleId, appVersion, sdkVersion;
  std::string screenResolution, osVersion, model, locale, connectivity;
  std::string userId, gamingId, mediation;
  AbTest test;
  DeviceFacts device;
  Attribution attribution;
  bool adsConsent = false, analyticsConsent = false;
  int launches = 0, games = 0;
  std::string level, firstLaunch;
};

// One event of the SDK's own analytics.
class KelEvent {
 public:
  struct Content {
    std::string name;
    std::string type = {};  // by the name when it is empty
    Properties data = {};
    Properties context = {};
    std::string id = {};  // a new one when it is empty
  };

  static constexpr auto EVENT_TYPE_IMPRESSION = "impression";
  static constexpr auto EVENT_TYPE_APP = "app";
  static constexpr auto EVENT_TYPE_CUSTOM = "custom";

  // The event as a line of JSON. `trackingIdKey` may be empty.
  static std::string ToLine(const Content& content, const EventParameters& parameters, const KelSessionInfo& session,
                            const std::string& trackingIdKey);

  static std::string GetType(const std::string& name);  // one of those above
  static std::string ToIsoFormat(base::Date date);      // "2024-05-06T13:45:30.123Z"
};

}  // namespace sdk
