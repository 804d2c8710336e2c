#pragma once
#include <functional>
#include <string>

#include "sdk/analytics/Properties.h"

namespace server {

// Sends all analytics events of the server client. The game provides a sender when it starts the client; until then the
// latest 128 events wait. Thread-safe; sender and setter are called on the main thread.
class NakamaAnalyticsTracker {
 public:
  using Sender = std::function<void(const std::string& name, const sdk::Properties& context, const std::string& type)>;
  using GamingIdSetter = std::function<void(const std::string& id)>;

  static void SetSender(Sender eventSender, GamingIdSetter gamingIdSetter);
  static void SetGamingId(const std::string& gamingId);
  // Drops events whose names are longer than 64 letters, and logs the first of them.
  static void Send(const std::string& eventName, const sdk::Properties& context = {}, const std::string& type = "");

  // ---- for callers outside this game ----
  static void ResetForDomain();  // returns to the state at the start of the program; for tests
};

// Makes names and values acceptable for the event pipeline. Long texts are not shortened: call Truncate for them first.
class KelEventContext {
 public:
  // Returns all parameters, and those attributes whose names no parameter has.
  static sdk::Properties Build(const sdk::Properties& liveOpsParameters, const sdk::Properties& attributes = {});
  // Renames the key if it is taken.
  static void Add(sdk::Properties& properties, const std::string& key, const sdk::Value& value);
  static std::string SanitizeKey(const std::string& key);  // turns "1st place" into "p_1st_place"
  // Turns lists into JSON texts, since events accept no lists.
  static sdk::Value NormalizeValue(const sdk::Value& value);
  static std::string Truncate(const std::string& value);  // to 200 letters
};

}  // namespace server
