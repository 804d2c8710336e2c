/*
 * Supplies the session id and the locale at once, and the attribution id as a task. The locale
 * comes from the LanguageCode function if this returns text, otherwise from the device's language,
 * and both pass through NormalizeLocale. The attribution id is decided by a race between the
 * service's callback and a time limit.
 */
#include "sdk/facade/NakamaMtParamsGenerator.h"

#include <set>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Log.h"
#include "engine/platform/Device.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/StartState.h"

namespace sdk {

static void LogCultureFallbackOnce(const std::string& reason, const std::string& message) {
  static std::set<std::string>& loggedFallbackKeys = *new std::set<std::string>;
  // insert reports true only for a new key, so a reason that recurs with every request is logged
  // once in the life of the process.
  if (loggedFallbackKeys.insert(reason).second) base::LogWarning("[NakamaMtParams] {}", message);
}

// " pt-BR " is trimmed, cut at the "-" and returned as "PT"; "fr" has no separator and is taken
// whole. "IV" stands for the invariant culture, which is no language, so it becomes empty.
std::string NakamaMtParamsGenerator::NormalizeLocale(const std::string& code) {
  const std::string trimmed(base::Trim(code));
  const std::size_t end = trimmed.find_first_of("-_");
  const std::string language = base::ToUpper(end == 0 ? trimmed : trimmed.substr(0, end));
  return language == "IV" ? "" : language;
}

// Returns empty, and logs the reason, if the device's language must be used.
static std::string GetLocalizationLanguageCode() {
  const auto& property = NakamaMtParamsGenerator::LanguageCode;
  if (!property) {
    LogCultureFallbackOnce(
        "member-not-found",
        "Morvik.Distribution.Localization.LanguageCode not found (package absent, not loaded yet, or "
        "renamed); falling back to device UI culture (may be omitted). Preserve that member in builds that ship the "
        "localization package.");
    return "";
  }
  try {
    const std::string code = property();
    if (code.empty()) {
      LogCultureFallbackOnce("empty-LanguageCode-property",
                             "Localization.LanguageCode property returned null/empty (not initialized yet?); falling "
                             "back to device UI culture (may be omitted).");
    }
    return code;
  } catch (...) {
    const std::string type = base::TypeNameOf(std::current_exception());
    // The type is part of the key, so each type of exception is logged once.
    LogCultureFallbackOnce("property-threw-" + type, "Localization.LanguageCode property threw (" + type +
                                                         "); falling back to device UI culture (may be omitted).");
    return "";
  }
}

std::string NakamaMtParamsGenerator::ResolveLocale() {
  // Any text that is not empty settles the matter here: for "iv" the result is empty, and the
  // device's language is not tried.
  if (const std::string code = GetLocalizationLanguageCode(); !code.empty()) return NormalizeLocale(code);
  const std::string locale = NormalizeLocale(engine::Device::KnownLanguage());
  if (locale.empty()) {
    LogCultureFallbackOnce("invariant-culture",
                           "CurrentUICulture is InvariantCulture (unset/'C' locale on CI/container/headless); omitting "
                           "locale rather than shipping \"IV\".");
  }
  return locale;
}

std::map<std::string, std::string> NakamaMtParamsGenerator::GetParameters() {
  std::map<std::string, std::string> parameters = {
      {"session_id", AnalyticsSessionManager::Instance().SessionInfo().id}};
  if (const std::string locale = ResolveLocale(); !locale.empty()) parameters["locale"] = locale;
  return parameters;
}

// Static, with its own copy of the patience, so the task does not need the generator to stay
// alive.
base::SharedTask<std::string> NakamaMtParamsGenerator::GetAdjustAdIdAsync(std::int64_t patienceMs) {
  if (!StartState::Get().vendors.attribution) co_return LIMITED_AD_TRACKING_ID;  // no service would answer
  const base::SharedCompletion<std::string> id;
  // The callback holds its own copy of `id`, so an answer after the time limit still finds a valid
  // completion, and TrySucceed ignores it.
  MorvikTevla::GetAdjustId([id](std::string known) { id.TrySucceed(std::move(known)); });
  co_await base::EndsWithin(id.Task(), patienceMs);
  // Has no effect if the service has answered. Otherwise it completes the task, so that Result has
  // a value to return.
  id.TrySucceed(LIMITED_AD_TRACKING_ID);
  co_return id.Task().Result();
}

std::map<std::string, base::SharedTask<std::string>> NakamaMtParamsGenerator::GetParametersAsync() {
  return {{"adjust_ad_Id", GetAdjustAdIdAsync(patienceMs_)}};
}

}  // namespace sdk
