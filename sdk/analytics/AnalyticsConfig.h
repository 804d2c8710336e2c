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
  // By which the server, which has the same key of 128 characters, knows events of the game from others. A release
  // gives it as the environment variable MORVIK_TRACKING_ID_KEY of the program, or here; it does not belong into the
  // repository. Events have no "tracking_id" while there is none.
  std::string trackingIdKey;
  bool isLocalTimestampEnabled = false;
  std::vector<Funnel> funnels;
  static const base::Record& Fields();
};

}  // namespace sdk
