#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace sdk {

// How events are collected and sent. A remote-tuning item.
struct AnalyticsConfig {
  int waitIntervalSeconds = 5;  // between two looks for files to send
  int maxNumberOfEventsPerFile = 50;
  std::string enabledEvents;  // "game_start|game_finish"; empty for all
  int sessionIdRenewalIntervalInSeconds = 300;
  int eventLifeTimeInDays = 7;
  int fileIntervalInSeconds = 300;
  static const base::Record& Fields();
};

// A mark of the events, by which the server tells two ways of collecting them apart. A remote-tuning item.
struct AnalyticsRefactorRemoteConfig {
  bool useRefactoredModule = false;
  static const base::Record& Fields();
};

struct Funnel {
  std::string name;
  std::vector<std::string> steps;
  static const base::Record& Fields();
};

// Made with the build.
struct AnalyticsSettings {
  // "https://{0}.example.org/push-analytics-v2"; {0} is the name of the chosen server, see EnvironmentSettings. Events
  // are kept and not sent while there is no address.
  std::string gatewayUrl;
  double requestTimeoutSeconds = 100;
  // By which the server knows events of the game from others; it has the same key. Whoever has the game can read it, so
  // nothing else may depend on it. The environment variable MORVIK_TRACKING_ID_KEY of the program overrules it; events
  // have no "tracking_id" while there is none.
  std::string trackingIdKey;
  bool isLocalTimestampEnabled = false;
  std::vector<Funnel> funnels;
  static const base::Record& Fields();
};

}  // namespace sdk
