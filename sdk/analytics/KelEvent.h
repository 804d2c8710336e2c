#pragma once
#include <string>

#include "base/Time.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/KelEventBasicParameters.h"
#include "sdk/analytics/Properties.h"

namespace sdk {

// One event of the SDK's own analytics.
class KelEvent {
 public:
  struct Content {
    std::string name;
    std::string type = {};  // by the name when it is empty
    Properties data = {};
    Properties context = {};
    std::string id = {};        // a new one when it is empty
    std::string dataJson = {};  // in place of `data`: a JSON object that somebody else has written

    std::string DataAsJson() const;  // on one line; empty when there are none
  };

  static constexpr auto EVENT_TYPE_IMPRESSION = "impression";
  static constexpr auto EVENT_TYPE_APP = "app";
  static constexpr auto EVENT_TYPE_CUSTOM = "custom";

  // `trackingIdKey` may be empty: then nothing proves that the event comes from the game. InvalidData when the data are
  // no JSON object.
  static KelEvent Create(const Content& content, const KelEventBasicParameters& parameters,
                         const KelSessionInfo& session, const std::string& trackingIdKey);

  const std::string& GetName() const { return name_; }
  std::string GetId() const { return values_.Find("id")->ToText(); }
  std::string ToString() const { return values_.ToJson(); }  // the envelope alone
  std::string ToJson() const;                                // the line that is sent

  static std::string GetType(const std::string& name);  // one of those above
  // Which event it is, signed with the key.
  static std::string GetTrackingId(const Properties& envelope, const std::string& key);
  static std::string ToIsoFormat(base::Date date);  // "2024-05-06T13:45:30.123Z"

 private:
  std::string name_;
  std::string data_;  // as JSON; empty when there are none
  Properties values_, context_;
};

}  // namespace sdk
