#include "sdk/analytics/KelEvent.h"

#include <algorithm>
#include <set>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Record.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/analytics/KelEventName.h"
#include "sdk/core/Crypto.h"
#include "sdk/core/Uuid.h"

namespace sdk {
ENUM_NAMES(KelEventName, app_install, app_open, rs_config_status, rs_config_refresh, rs_config_apply,
           ab_test_assignment, ab_test_exit, fs_shown, fs_trigger, fs_watched, fs_click, fs_failed, rv_shown,
           rv_watched, rv_click, rv_trigger, rv_failed, banner_shown, banner_click, thumbnail_shown, thumbnail_click,
           audio_ad_trigger, audio_ad_shown, audio_ad_clicked, audio_ad_watched, audio_ad_closed, audio_ad_failed,
           ad_revenue, ad_loaded, iap_initialization_started, iap_initialization, iap_product_fetch_failed, iap_started,
           iap_processing, iap_deferred, iap_failed, iap_canceled, iap_validated, iap_rewarded, iap_confirmed,
           iap_confirmation_failed, iap_server_error, game_start, game_finish, noads_click, performance_metrics,
           item_transaction, funnel, attribution_changed, loading_time, close_banner_click, close_banner_purchase,
           close_banner_cancel, ao_trigger, ao_shown, ao_clicked, ao_watched, ao_failed, close_audio_ads_click,
           close_audio_ads_purchase, close_audio_ads_cancel, ad_flagged, ad_blocked, open_mt_debugger,
           data_keyword_passing, fs_ad_review, rv_ad_review)

namespace {

const std::set<std::string> impressionEvents = {
    "fs_shown",         "fs_click",         "fs_watched",      "fs_trigger",          "fs_failed",
    "rv_shown",         "rv_click",         "rv_watched",      "rv_trigger",          "rv_failed",
    "banner_shown",     "banner_click",     "thumbnail_click", "thumbnail_shown",     "ad_flagged",
    "ad_blocked",       "ad_revenue",       "ad_loaded",       "attribution_changed", "audio_ad_shown",
    "audio_ad_clicked", "audio_ad_trigger", "audio_ad_closed", "audio_ad_watched",    "audio_ad_failed",
    "ao_trigger",       "ao_shown",         "ao_clicked",      "ao_watched",          "ao_failed",
    "fs_ad_review",     "rv_ad_review"};

// Turns "Level Type" into "level_type". Empty if the result is not a valid name.
std::string ContextName(const std::string& name) {
  std::string valid;
  for (char c : base::ToLower(name)) {
    if (c == ' ') c = '_';
    const bool isLetter = (c >= 'a' && c <= 'z') || c == '_';
    if (!isLetter && (valid.empty() || c < '0' || c > '9')) return "";
    valid += c;
  }
  return valid;
}

// Keeps only what the server accepts: plain values with valid names.
Properties ValidContext(const Properties& context) {
  constexpr auto tag = "Analytics - Util";
  Properties valid;
  for (const auto& [name, value] : context) {
    const std::string known = ContextName(name);
    if (known.empty()) {
      AnalyticsLogger::WrappedCustomLogException(
          tag, std::make_exception_ptr(
                   base::ArgumentError("Context Property name '" + name +
                                           "' on MorvikAnalytics event is invalid. Property name must match pattern "
                                           "\"^[a-z_][a-z_0-9]*$\"",
                                       "name")));
    } else if (value.HoldsValues()) {
      const char* type = value.ToJson().starts_with('[') ? "List" : "Properties";
      AnalyticsLogger::WrappedCustomLogException(
          tag, std::make_exception_ptr(base::ArgumentError(
                   std::string("Context Property value on MorvikAnalytics event must not be an object of type ") + type,
                   known)));
    } else if (!value.IsNone()) {  // must not replace another value of the same name
      valid[known] = value;
    }
  }
  return valid;
}

}  // namespace

std::string KelEvent::Content::DataAsJson() const {
  if (dataJson.empty()) return data.IsEmpty() ? "" : data.ToJson();
  if (!base::IsJsonObject(dataJson))
    throw base::InvalidData("The data of the event " + name + " are not a JSON object.");
  std::string json = "{";
  for (const auto& [key, value] : base::JsonMembers(dataJson)) {
    json += (json.size() > 1 ? "," : "") + base::JsonOf(key) + ":" + value;
  }
  return json + "}";
}

std::string KelEvent::GetType(const std::string& name) {
  if (impressionEvents.contains(name)) return EVENT_TYPE_IMPRESSION;
  const bool isKnown = std::ranges::any_of(NamesOf(KelEventName()).entries,
                                           [&](const base::EnumNames::Entry& entry) { return name == entry.name; });
  return isKnown ? EVENT_TYPE_APP : EVENT_TYPE_CUSTOM;
}

std::string KelEvent::ToIsoFormat(base::Date date) {
  std::string text = date.ToText();
  std::ranges::replace(text, ' ', 'T');
  return text + base::Format(".{:03}Z", date.Ticks() / 10000 % 1000);
}

std::string KelEvent::GetTrackingId(const Properties& envelope, const std::string& key) {
  Properties identity;
  for (const char* name : {"id", "name", "type", "session_id", "created_at", "advertising_id", "bundle_id", "platform",
                           "developer_device_id"}) {
    if (const Value* value = envelope.Find(name)) identity[name] = *value;
  }
  return Crypto::ToBase64(Crypto::HmacSha256(key, Crypto::ToBase64(identity.ToJson())));
}

KelEvent KelEvent::Create(const Content& content, const KelEventBasicParameters& p, const KelSessionInfo& session,
                          const std::string& trackingIdKey) {
  KelEvent event;
  event.name_ = content.name;
  event.data_ = content.DataAsJson();
  event.context_ = content.context;
  event.values_ = {{"id", content.id.empty() ? NewUuid() : content.id},
                   {"name", content.name},
                   {"type", content.type.empty() ? GetType(content.name) : content.type},
                   {"created_at", ToIsoFormat(base::Date::UtcNow())},
                   {"session_id", session.id},
                   {"session_length", session.length},
                   {"session_count", session.count},
                   {"mt_version", TextOrNone(p.GetMTVersion())},
                   {"user_id", TextOrNone(p.GetUserId())},
                   {"bundle_id", TextOrNone(p.GetAppBundleId())},
                   {"app_version", TextOrNone(p.GetAppVersion())},
                   {"locale", TextOrNone(p.GetLocale())},
                   {"connectivity", TextOrNone(p.GetConnectivity())},
                   {"app_open_count", p.GetAppLaunchCount()},
                   {"user_game_count", p.GetGameCount()},
                   {"screen_resolution", TextOrNone(p.GetScreenResolution())},
                   {"os_version", TextOrNone(p.GetOSVersion())},
                   {"manufacturer", TextOrNone(p.GetManufacturer())},
                   {"model", TextOrNone(p.GetModel())},
                   {"developer_device_id", TextOrNone(p.GetDeveloperDeviceId())},
                   {"android_scope", p.GetAndroidDeveloperDeviceIdScope()},
                   {"ads_consent_given", p.GetAdsConsentGiven()},
                   {"analytics_consent_given", p.GetAnalyticsConsentGiven()},
                   {"platform", TextOrNone(p.GetPlatform())},
                   {"advertising_id", TextOrNone(p.GetAdvertisingId())},
                   {"limit_ad_tracking", p.HasLimitAdTrackingEnabled()},
                   {"tracking_id", Value()},  // set below
                   {"current_level", TextOrNone(p.GetCurrentLevel())},
                   {"idfa_authorization_status", TextOrNone(p.GetIdfaAuthorizationStatus())},
                   {"mediation", TextOrNone(p.GetMediation())},
                   {"segment_uuid", TextOrNone(p.GetSegmentationUuid())},
                   {"ab_test_uuid", TextOrNone(p.GetAbTestUuid())},
                   {"cohort_uuid", TextOrNone(p.GetAbTestCohortUuid())},
                   {"treatment_id", TextOrNone(p.GetAbTestTreatmentUuid())},
                   {"gaming_id", TextOrNone(p.GetGamingId())},
                   {"install_store", TextOrNone(p.GetInstallStore())},
                   {"first_app_launch_date", TextOrNone(p.GetFirstAppLaunchDate())},
                   {"version_uuid", TextOrNone(p.GetAbTestVersionUuid())},
                   {"attribution_platform", TextOrNone(p.GetAttributionDataName())},
                   {"attribution_user_id", TextOrNone(p.GetAttributionDataUserId())}};
  if (!trackingIdKey.empty()) event.values_["tracking_id"] = GetTrackingId(event.values_, trackingIdKey);
  return event;
}

std::string KelEvent::ToJson() const {
  std::string line = values_.ToJson();
  line.pop_back();
  if (!data_.empty()) line += ",\"data\":" + data_;
  if (!context_.IsEmpty()) line += ",\"context\":" + ValidContext(context_).ToJson();
  return line + "}";
}

}  // namespace sdk
