#pragma once
#include <functional>
#include <optional>
#include <string>

#include "base/Event.h"
#include "sdk/analytics/KelEvent.h"
#include "sdk/analytics/KelEventName.h"
#include "sdk/analytics/Tracker.h"

namespace sdk {

// The SDK's own analytics: turns events into lines for the tracker. What comes before Init waits in memory with the
// session of its moment. Main thread only.
class MorvikAnalyticsManager {
 public:
  static void TrackEvent(KelEvent::Content content);
  static void TrackEvent(KelEventName name, const Properties& data = {}, const Properties& context = {}) {
    TrackEvent({.name = base::NameOf(name), .data = data, .context = context});
  }
  // One of the game's own, which has no data: what it says stands in its context.
  static void TrackCustomEvent(const std::string& name, const Properties& context = {},
                               const std::string& type = KelEvent::EVENT_TYPE_CUSTOM, const std::string& id = "");
  // The event as it stands, in the given session or the present one.
  static void InternalTrackEvent(const KelEvent::Content& content, std::optional<KelSessionInfo> session = {});

  // Values for the context of all events, or of those with one name. Those of the event win over the general ones.
  static void AddGlobalContext(const std::string& key, const Value& value);
  static void AddEventContext(const std::string& event, const std::string& key, const Value& value);
  // What all of them say besides.
  static MorvikAnalyticsEventParameters& Parameters();
  static void SetGamingId(const std::string& id) { Parameters().SetGamingId(id); }
  static void SetMediation(const std::string& name) { Parameters().SetMediation(name); }

  inline static base::Event<const std::string&, const std::string&> Written;  // an event's name and line

  // For the start-up.
  static void Init(const AnalyticsConfig& config, const AnalyticsSettings& settings);
  static void SetSessionInfoProvider(std::function<KelSessionInfo()> provider);  // AnalyticsSessionManager at first
  static void StartTracker();  // sends again, after StopTracker; events are written all the time
  static void StopTracker();
  static void Close();  // what was tracked is in its files
};

}  // namespace sdk
