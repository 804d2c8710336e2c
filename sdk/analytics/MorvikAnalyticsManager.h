#pragma once
#include <functional>
#include <optional>
#include <string>

#include "base/Event.h"
#include "sdk/analytics/KelEvent.h"
#include "sdk/analytics/KelEventName.h"
#include "sdk/analytics/Tracker.h"

namespace sdk {

// The SDK's own analytics: turns events into lines for the tracker. Events before Init wait in memory and keep the
// session in which they were tracked. Main thread only.
class MorvikAnalyticsManager {
 public:
  static void TrackEvent(KelEvent::Content content);
  static void TrackEvent(KelEventName name, const Properties& data = {}, const Properties& context = {}) {
    TrackEvent({.name = base::NameOf(name), .data = data, .context = context});
  }
  // Tracks an event of the game. It has no data; its values are in the context.
  static void TrackCustomEvent(const std::string& name, const Properties& context = {},
                               const std::string& type = KelEvent::EVENT_TYPE_CUSTOM, const std::string& id = "");
  // Tracks the event unchanged, in the given session or the present one.
  static void InternalTrackEvent(const KelEvent::Content& content, std::optional<KelSessionInfo> session = {});

  // Adds a value to the context of all events that do not have this key.
  static void AddGlobalContext(const std::string& key, const Value& value);
  // The parameters that all events contain.
  static MorvikAnalyticsEventParameters& Parameters();
  static void SetGamingId(const std::string& id) { Parameters().SetGamingId(id); }
  static void SetMediation(const std::string& name) { Parameters().SetMediation(name); }

  // Deletes all events that have not been sent, also those of earlier runs. Call when the player switches off "Usage
  // data".
  static void DeleteWaiting();

  inline static base::Event<const std::string&, const std::string&> Written;  // the name and line of a written event

  // For the start-up only.
  static void Init(const AnalyticsConfig& config, const AnalyticsSettings& settings);
  static void Close();  // events tracked since Init are already in their files

  // ---- for callers outside this game ----
  // Adds a value to the context of all events with this name. It replaces the event's own value under this key.
  static void AddEventContext(const std::string& event, const std::string& key, const Value& value);
  static void SetSessionInfoProvider(std::function<KelSessionInfo()> provider);  // AnalyticsSessionManager by default
  static void StopTracker();
  static void StartTracker();  // resumes sending after StopTracker; events are written to files in any case
};

}  // namespace sdk
