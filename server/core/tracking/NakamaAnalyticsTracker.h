#pragma once
#include <functional>
#include <string>

#include "sdk/analytics/Properties.h"

namespace server {

// Where all of the server client hands over its analytics events. The game gives it a sender when it starts the client;
// until then the latest 128 events wait. From any thread; sender and setter are called on the main one.
class NakamaAnalyticsTracker {
 public:
  using Sender = std::function<void(const std::string& name, const sdk::Properties& context, const std::string& type)>;
  using GamingIdSetter = std::function<void(const std::string& id)>;

  static void SetSender(Sender eventSender, GamingIdSetter gamingIdSetter);
  static void SetGamingId(const std::string& gamingId);
  // Names longer than 64 letters are dropped, with one line in the log.
  static void Send(const std::string& eventName, const sdk::Properties& context = {}, const std::string& type = "");
  static void ResetForDomain();  // as at the start of the program; for tests
};

// Names that the event pipeline accepts, and values of a bearable length. Lists become their JSON text.
class KelEventContext {
 public:
  // The parameters first; an attribute never takes the place of one of them.
  static sdk::Properties Build(const sdk::Properties& liveOpsParameters, const sdk::Properties& attributes = {});
  static void Add(sdk::Properties& properties, const std::string& key, const sdk::Value& value);  // under a free name
  static std::string SanitizeKey(const std::string& key);     // "1st place" gives "p_1st_place"
  static sdk::Value NormalizeValue(const sdk::Value& value);  // what the server takes: no lists
  static std::string Truncate(const std::string& value);      // to 200 letters
};

}  // namespace server
