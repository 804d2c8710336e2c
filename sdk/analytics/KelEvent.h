#pragma once
#include <string>

#include "base/Time.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/KelEventBasicParameters.h"
#include "sdk/analytics/Properties.h"

namespace sdk {

class KelEvent {
 public:
  struct Content {
    std::string name;
    std::string type = {};  // if empty, GetType chooses it by the name
    Properties data = {};
    Properties context = {};
    std::string id = {};        // if empty, a new id is created
    std::string dataJson = {};  // replaces `data`: a JSON object that the caller has written

    std::string DataAsJson() const;  // on one line; empty without data
  };

  static constexpr auto EVENT_TYPE_IMPRESSION = "impression";
  static constexpr auto EVENT_TYPE_APP = "app";
  static constexpr auto EVENT_TYPE_CUSTOM = "custom";

  // If `trackingIdKey` is empty, the event is not signed. Throws InvalidData if the data are not a JSON object.
  static KelEvent Create(const Content& content, const KelEventBasicParameters& parameters,
                         const KelSessionInfo& session, const std::string& trackingIdKey);

  const std::string& GetName() const { return name_; }
  std::string GetId() const { return values_.Find("id")->ToText(); }
  std::string ToString() const { return values_.ToJson(); }  // the envelope: all values except data and context
  std::string ToJson() const;                                // the complete line that is sent

  static std::string GetType(const std::string& name);  // returns one of the types above
  // Returns the event's signature with the key.
  static std::string GetTrackingId(const Properties& envelope, const std::string& key);
  static std::string ToIsoFormat(base::Date date);  // "2024-05-06T13:45:30.123Z"

 private:
  std::string name_;
  std::string data_;  // JSON; empty without data
  Properties values_, context_;
};

}  // namespace sdk
