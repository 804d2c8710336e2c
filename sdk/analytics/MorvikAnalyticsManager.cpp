#include "sdk/analytics/MorvikAnalyticsManager.h"

#include <cstdlib>
#include <map>
#include <optional>
#include <vector>

#include "base/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/analytics/DeviceUtils.h"
#include "sdk/analytics/EnvironmentSettings.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/RemoteTuning.h"
#include "sdk/facade/StartState.h"

namespace sdk {
namespace {
struct State {
  std::unique_ptr<Tracker> tracker;  // from Init on
  std::vector<std::pair<KelEvent::Content, KelSessionInfo>> early;
  Properties globalContext;
  std::map<std::string, Properties> eventContext;
  EventParameters parameters;
  std::string trackingIdKey;
  bool localTimestamps = false;
};
State& state = *new State;  // at the end of the program everything is in its files

// Those that stay the same until the program ends.
EventParameters FixedParameters() {
  const base::Vec2 screen = engine::Device::ScreenSize();
  EventParameters p;
  p.platform = PlatformUtils::PlatformString();
  p.bundleId = PlatformUtils::BundleId();
  p.appVersion = PlatformUtils::Version();
  p.sdkVersion = MorvikTevla::Version;
  p.screenResolution = base::Format("{}x{}", static_cast<int>(screen.x), static_cast<int>(screen.y));
  p.osVersion = engine::Device::SystemName();
  p.model = engine::Device::Model();
  p.locale = PrivacyUtils::GetLocale();
  p.test = RemoteTuning::Item<AbTest>();
  return p;
}

// What the services of others know, at this moment. One that fails keeps no event back.
void AskVendors(EventParameters& p) {
  const Vendors& vendors = StartState::Get().vendors;
  if (vendors.consent) {
    const Consent consent = vendors.consent->Current();
    p.adsConsent = consent.ads;
    p.analyticsConsent = consent.analytics;
  }
  if (vendors.device) StartState::SendSafely([&] { p.device = vendors.device->Current(); });
  if (vendors.attribution) StartState::SendSafely([&] { p.attribution = vendors.attribution->Current(); });
}

const EventParameters& CurrentParameters() {
  const AnalyticsStorageHelper& storage = AnalyticsStorageHelper::Instance();
  EventParameters& p = state.parameters;
  p.userId = AnalyticsUserIdHelper::GetUserId();  // another one after the player has deleted his data
  p.connectivity = engine::Device::IsOnline() ? "online" : "offline";
  p.launches = storage.GetAppLaunchCount();
  p.games = storage.GetGameCount();
  p.level = storage.GetCurrentLevel();
  if (const auto first = storage.GetFirstAppLaunchDate()) p.firstLaunch = KelEvent::ToIsoFormat(*first);
  AskVendors(p);
  return p;
}

std::string ReadTrackingIdKey(const AnalyticsSettings& settings) {
  const char* given = std::getenv("MORVIK_TRACKING_ID_KEY");
  const std::string key = given ? given : settings.trackingIdKey;
  if (key.empty()) base::LogInfo("analytics events have no tracking id: there is no key for it");
  return key;
}

void Log(const std::string& what, const KelEvent::Content& content) {
  AnalyticsLogger::WrappedLog("MorvikAnalyticsManager", what + " (" + content.data.ToJson() + ")");
}

// Whoever reports an event goes on, whatever becomes of it.
void Write(const KelEvent::Content& content, const KelSessionInfo& session) {
  StartState::SendSafely([&] {
    Log("Create event " + content.name, content);
    if (!StartState::Get().vendors.MayShareUsage()) return;
    const std::string line = KelEvent::ToLine(content, CurrentParameters(), session, state.trackingIdKey);
    MorvikAnalyticsManager::Written.Raise(content.name, line);
    state.tracker->TrackEvent(content.name, line);
  });
}
}  // namespace

void MorvikAnalyticsManager::Init(const AnalyticsConfig& config, const AnalyticsSettings& settings) {
  if (state.tracker) return;
  const std::string gamingId = state.parameters.gamingId, mediation = state.parameters.mediation;
  state.parameters = FixedParameters();
  state.parameters.gamingId = gamingId;
  state.parameters.mediation = mediation;
  state.trackingIdKey = ReadTrackingIdKey(settings);
  state.localTimestamps = settings.isLocalTimestampEnabled;
  AnalyticsConfig sound = config;
  sound.waitIntervalSeconds = std::max(config.waitIntervalSeconds, 1);  // or phones would do nothing else
  state.tracker = std::make_unique<Tracker>(
      sound, Tracker::Settings{.folder = engine::Files::PlayerFolder() + "/MorvikAnalyticsSDK",
                               .gatewayUrl = EnvironmentSettings::GetAnalyticsURL(settings.gatewayUrl),
                               .bundleId = state.parameters.bundleId,
                               .proxyServer = EnvironmentSettings::GetProxyServer(),
                               .requestTimeoutSeconds = settings.requestTimeoutSeconds});
  state.tracker->Start();
  for (const auto& [content, session] : std::exchange(state.early, {})) Write(content, session);
}

void MorvikAnalyticsManager::StartTracker() {
  if (state.tracker) state.tracker->Start();
}
void MorvikAnalyticsManager::StopTracker() {
  if (state.tracker) state.tracker->Stop();
}
void MorvikAnalyticsManager::Close() { state = {}; }

void MorvikAnalyticsManager::TrackEvent(KelEvent::Content content) {
  for (const auto& [key, value] : state.globalContext) {
    if (!content.context.Has(key)) content.context[key] = value;
  }
  if (const auto own = state.eventContext.find(content.name); own != state.eventContext.end()) {
    for (const auto& [key, value] : own->second) content.context[key] = value;
  }
  if (state.localTimestamps && !content.context.Has("local_created_at")) {
    content.context["local_created_at"] = KelEvent::ToIsoFormat(base::Date::Now());
  }
  AnalyticsSessionManager& session = AnalyticsSessionManager::Instance();
  session.OnNewEvent();
  if (state.tracker) {
    Write(content, session.SessionInfo());
  } else {
    Log("Add event " + content.name + " to the queue", content);
    state.early.emplace_back(std::move(content), session.SessionInfo());
  }
}

void MorvikAnalyticsManager::AddGlobalContext(const std::string& key, const Value& value) {
  state.globalContext[key] = value;
}
void MorvikAnalyticsManager::AddEventContext(const std::string& event, const std::string& key, const Value& value) {
  state.eventContext[event][key] = value;
}
void MorvikAnalyticsManager::SetGamingId(const std::string& id) { state.parameters.gamingId = id; }
void MorvikAnalyticsManager::SetMediation(const std::string& name) { state.parameters.mediation = name; }

}  // namespace sdk
