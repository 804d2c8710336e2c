/*
 * Merges shared context into events and hands them to the tracker as JSON lines. TrackEvent adds
 * the context, InternalTrackEvent fixes the session and either queues the event or calls Write,
 * and Write checks consent, builds the line and raises Written. Init must fill the parameters and
 * create the tracker before it replays the queue. Everything shares one State object, which Close
 * resets, so contexts and the session provider must then be set again.
 */
#include "sdk/analytics/MorvikAnalyticsManager.h"

#include <cstdlib>
#include <map>
#include <optional>
#include <vector>

#include "base/Errors.h"
#include "base/Log.h"
#include "engine/platform/Files.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/analytics/EnvironmentSettings.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/AbTest.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/RemoteTuning.h"
#include "sdk/facade/StartState.h"

namespace sdk {
namespace {
struct State {
  std::unique_ptr<Tracker> tracker;  // null before Init
  std::vector<std::pair<KelEvent::Content, KelSessionInfo>> early;
  Properties globalContext;
  std::map<std::string, Properties> eventContext;
  MorvikAnalyticsEventParameters parameters;
  // Looks up the manager on each call, not while State is built during static initialisation.
  std::function<KelSessionInfo()> sessionInfoProvider = [] {
    return AnalyticsSessionManager::Instance().SessionInfo();
  };
  std::string trackingIdKey;
};
State& state = *new State;  // never destroyed: events may come until the end

void FillParameters() {
  MorvikAnalyticsEventParameters& p = state.parameters;
  p.SetAppBundleId(PlatformUtils::BundleId());
  p.SetAppVersion(PlatformUtils::Version());
  p.SetMtVersion(MorvikTevla::Version);
  const AbTest test = RemoteTuning::Item<AbTest>();
  p.SetSegmentationUuid(test.segmentUuid);
  p.SetAbTestUuid(test.abTestUuid);
  p.SetAbTestCohortUuid(test.cohortUuid);
  p.SetAbTestTreatmentUuid(test.treatmentId);
  p.SetAbTestVersionUuid(test.versionUuid);
}

std::string ReadTrackingIdKey(const AnalyticsSettings& settings) {
  const char* given = std::getenv("MORVIK_TRACKING_ID_KEY");
  // The variable wins even if it is set but empty: only a null pointer falls back to the settings.
  const std::string key = given ? given : settings.trackingIdKey;
  if (key.empty()) base::LogInfo("analytics events are sent without a tracking id: its key is not set");
  return key;
}

void Log(const std::string& line) { AnalyticsLogger::WrappedLog("MorvikAnalyticsManager", line); }

// Writes an event. Failures never reach the code that reported it.
void Write(const KelEvent::Content& content, const KelSessionInfo& session) {
  StartState::SendSafely([&] {
    if (!state.tracker) {  // a subscriber of an early event has closed the analytics
      return AnalyticsLogger::WrappedLogError(
          "Tracker", "Can't track event: " + content.name + " because the Tracker is not initialised");
    }
    // Asked at writing, so a queued event follows the player's choice at Init, not the one when it
    // was tracked.
    if (!StartState::Get().vendors.MayShareUsage()) return;
    Log("Create event " + content.name + " (" + content.DataAsJson() + ")");
    // A queued event gets the parameters of this moment but keeps its earlier session.
    state.parameters.Refresh();
    const KelEvent event = KelEvent::Create(content, state.parameters, session, state.trackingIdKey);
    const std::string line = event.ToJson();
    // False for a name missing from a non-empty enabledEvents list, or a line that could not be
    // stored; subscribers then hear nothing.
    if (!state.tracker->TrackEvent(event.GetName(), line)) return;
    MorvikAnalyticsManager::Written.Raise(event.GetName(), line);  // last: a subscriber may close the analytics
  });
}
}  // namespace

void MorvikAnalyticsManager::Init(const AnalyticsConfig& config, const AnalyticsSettings& settings) {
  if (state.tracker) return;
  // Must come before the tracker is built, which gets the bundle id from these parameters.
  FillParameters();
  state.trackingIdKey = ReadTrackingIdKey(settings);
  AnalyticsConfig sound = config;
  sound.waitIntervalSeconds = std::max(config.waitIntervalSeconds, 1);  // a shorter interval would keep phones busy
  state.tracker = std::make_unique<Tracker>(
      sound, Tracker::Settings{.folder = engine::Files::PlayerFolder() + "/MorvikAnalyticsSDK",
                               .gatewayUrl = EnvironmentSettings::GetAnalyticsURL(settings.gatewayUrl),
                               .bundleId = state.parameters.GetAppBundleId(),
                               .proxyServer = EnvironmentSettings::GetProxyServer(),
                               .requestTimeoutSeconds = settings.requestTimeoutSeconds});
  state.tracker->Start();
  // The queue is emptied before the loop, so a subscriber that calls Close or DeleteWaiting cannot
  // invalidate the list being walked.
  for (const auto& [content, session] : std::exchange(state.early, {})) Write(content, session);
}

void MorvikAnalyticsManager::StartTracker() {
  if (state.tracker) state.tracker->Start();
}
void MorvikAnalyticsManager::StopTracker() {
  if (state.tracker) state.tracker->Stop();
}
void MorvikAnalyticsManager::Close() { state = {}; }
void MorvikAnalyticsManager::DeleteWaiting() {
  state.early.clear();
  if (state.tracker) state.tracker->DeleteEvents();
}

void MorvikAnalyticsManager::TrackEvent(KelEvent::Content content) {
  // With a key at 1 in the global context, 2 in the event and 3 in eventContext, the event ends up
  // with 3; without the eventContext entry, with 2. A key that has no value still counts as
  // present, so it keeps the global value out.
  for (const auto& [key, value] : state.globalContext) {
    if (!content.context.Has(key)) content.context[key] = value;
  }
  if (const auto own = state.eventContext.find(content.name); own != state.eventContext.end()) {
    for (const auto& [key, value] : own->second) content.context[key] = value;
  }
  const auto settings = SettingsAsset::Load<AnalyticsSettings>();  // events may come before Init
  // Comes after both contexts, so a time given there is kept. A queued event gets the time of
  // tracking, not of Init.
  if (settings && settings->isLocalTimestampEnabled && !content.context.Has("local_created_at")) {
    content.context["local_created_at"] = KelEvent::ToIsoFormat(base::Date::Now());
  }
  // Must precede InternalTrackEvent, which reads the session, so that the event sees any change
  // made here.
  if (state.tracker) AnalyticsSessionManager::Instance().OnNewEvent();  // no session ends before Init
  InternalTrackEvent(content);
}

void MorvikAnalyticsManager::TrackCustomEvent(const std::string& name, const Properties& context,
                                              const std::string& type, const std::string& id) {
  TrackEvent({.name = name, .type = type, .context = context, .id = id});
}

void MorvikAnalyticsManager::InternalTrackEvent(const KelEvent::Content& content,
                                                std::optional<KelSessionInfo> session) {
  StartState::SendSafely([&] {
    // Read now even if the event is only queued, since the session may be another one by Init.
    if (!session) session = state.sessionInfoProvider();
    if (state.tracker) return Write(content, *session);
    Log("Add event " + content.name + " to the queue (" + content.DataAsJson() + ")");
    state.early.emplace_back(content, *session);
  });
}

void MorvikAnalyticsManager::SetSessionInfoProvider(std::function<KelSessionInfo()> provider) {
  state.sessionInfoProvider = base::Given(std::move(provider), "provider");
}
// The reference stays valid after Close, which assigns to the same object.
MorvikAnalyticsEventParameters& MorvikAnalyticsManager::Parameters() { return state.parameters; }

void MorvikAnalyticsManager::AddGlobalContext(const std::string& key, const Value& value) {
  state.globalContext[key] = value;
}
void MorvikAnalyticsManager::AddEventContext(const std::string& event, const std::string& key, const Value& value) {
  state.eventContext[event][key] = value;
}

}  // namespace sdk
