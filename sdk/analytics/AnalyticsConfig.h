#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace sdk {

// How events are collected and sent. A remote-tuning item.
struct AnalyticsConfig {
  int waitIntervalSeconds = 5;  // between two checks for files to send
  int maxNumberOfEventsPerFile = 50;
  std::string enabledEvents;  // "game_start|game_finish"; empty for all
  int sessionIdRenewalIntervalInSeconds = 300;
  int eventLifeTimeInDays = 7;
  int fileIntervalInSeconds = 300;
  static const base::Record& Fields();
};

// Marks the events, so that the server can tell two ways of collecting them apart. A remote-tuning item.
struct AnalyticsRefactorRemoteConfig {
  bool useRefactoredModule = false;
  static const base::Record& Fields();
};

struct Funnel {
  std::string name;
  std::vector<std::string> steps;
  static const base::Record& Fields();
};

// Fixed when the game is built.
struct AnalyticsSettings {
  // "https://{0}.example.org/push-analytics-v2"; {0} is the name of the chosen server, see EnvironmentSettings. If
  // empty, events are kept and not sent.
  std::string gatewayUrl;
  double requestTimeoutSeconds = 100;
  // Signs events, so that the server, which has the same key of 128 characters, recognises those of the game. Set it in
  // AnalyticsSettings.json when you build a release, and never commit it. If the environment variable
  // MORVIK_TRACKING_ID_KEY exists when the game starts, the game uses its value instead. If the key is empty, events
  // have no "tracking_id".
  std::string trackingIdKey;
  bool isLocalTimestampEnabled = false;
  std::vector<Funnel> funnels;
  static const base::Record& Fields();
};

}  // namespace sdk
