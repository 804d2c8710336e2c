/*
 * Turns the JSON text of a plug-in event into calls of the subscribers' handlers. ForwardEvent
 * checks the text, reads its members through LyrEventValues, chooses the event object by the name
 * and hands it with its values to InvokeEvent. That takes a copy of the handler list and either
 * queues each call for the main thread or makes it at once. The event objects are created on first
 * use and shared by the whole program.
 */
#include "sdk/lyr/LyrSdkCallbacks.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <stdexcept>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/ParseNumber.h"
#include "base/Record.h"
#include "sdk/lyr/LyrLogger.h"
#include "sdk/lyr/LyrOstraThreadExecutor.h"

namespace sdk {

std::string LyrAdInfo::ToText() const {
  return base::Format("[LyrAdInfo: name={0}, id={1}, adFormat={2}, revenue={3}, creativeId={4}]", name, id, adFormat,
                      revenue, creativeId);
}
std::string LyrErrorInfo::ToText() const { return base::Format("[ErrorInfo code: {0}, message: {1}]", code, message); }

// ---- the values of an event ----

// Parses a number in formats such as " 1,200 ", "(5)", "7-", "1e3", "¤0.25".
static std::optional<double> ParseNumber(const std::string& written) {
  // The order of the steps matters: spaces, commas and the currency sign go first, so that a sign
  // or bracket is then found at the very edge. For example, " 1,200 " becomes "1200", "(5)" gives
  // -5 and "7-" gives -7.
  std::string text(base::Trim(written));
  // Commas are dropped wherever they stand, as group separators: "1,5" reads as 15, not as 1.5.
  std::erase(text, ',');
  constexpr std::string_view currency = "¤";  // the general currency sign
  // Only the first currency sign is removed. It takes more than one byte in UTF-8, hence the
  // erasing by its size.
  if (const std::size_t place = text.find(currency); place != text.npos) text.erase(place, currency.size());
  bool negative = false;
  // The brackets must enclose something, so "()" does not count as a negative number.
  if (text.size() > 2 && text.front() == '(' && text.back() == ')') {
    negative = true;
    text = text.substr(1, text.size() - 2);
  } else if (!text.empty() && (text.back() == '-' || text.back() == '+')) {
    negative = text.back() == '-';
    text.pop_back();
  } else if (!text.empty() && (text.front() == '-' || text.front() == '+')) {
    negative = text.front() == '-';
    text.erase(0, 1);
  }
  // Only one mark of the sign is allowed: "(-5)" and "-5-" both arrive here as "-5" and are
  // rejected.
  if (text.starts_with('-') || text.starts_with('+')) return std::nullopt;  // a second sign
  const auto number = base::ParseNumber(text);
  return number && negative ? -*number : number;
}

LyrEventValues::LyrEventValues(const std::string& json) {
  for (auto& [key, value] : base::JsonMembers(json)) {
    // A null is not stored, so the getters treat it like a missing key and return `otherwise`. The
    // other values stay as raw JSON until they are read.
    if (value != "null") values_[key] = std::move(value);
  }
}

std::string LyrEventValues::GetText(const std::string& key, const std::string& otherwise) const {
  const auto found = values_.find(key);
  if (found == values_.end()) return otherwise;
  std::string text = found->second;  // the JSON of a number or boolean, unless it is a text
  // Only a quoted value needs decoding. Thus 0.25 and "0.25" both come out as the same text, which
  // lets GetInt, GetDouble and GetBool accept either form.
  if (text.starts_with('"')) base::FromJsonValue(found->second, text);
  return text;
}
bool LyrEventValues::GetBool(const std::string& key, bool otherwise) const {
  const std::string text = GetText(key);
  const auto says = [&text](const char* word) { return base::IsSameInAnyCase(base::Trim(text), word); };
  // Only a clear "true" or "false" decides, in any case and with spaces around it. Other text,
  // such as "yes", gives `otherwise`, just like a missing value.
  return says("true") || (!says("false") && otherwise);
}
int LyrEventValues::GetInt(const std::string& key, int otherwise) const {
  const auto number = ParseNumber(GetText(key));
  using Limits = std::numeric_limits<int>;
  // The range is checked before the cast, because casting a double that does not fit into an int
  // is undefined behaviour. "3.0" gives 3, while "3.5" and "3e9" give `otherwise`.
  const bool fits = number && *number == std::trunc(*number) && *number >= Limits::min() && *number <= Limits::max();
  return fits ? static_cast<int>(*number) : otherwise;
}
double LyrEventValues::GetDouble(const std::string& key, double otherwise) const {
  return ParseNumber(GetText(key)).value_or(otherwise);
}

// ---- the events ----

LyrSdkCallbacks::Format::Format(const std::string& name)
    : OnAdLoaded(name + ".OnAdLoaded"),
      OnAdDisplayed(name + ".OnAdDisplayed"),
      OnAdClicked(name + ".OnAdClicked"),
      OnAdImpression(name + ".OnAdImpression"),
      OnAdLoadFailed(name + ".OnAdLoadFailed") {}

base::SharedEvent<void(bool)>& LyrSdkCallbacks::OnSdkInitialized() {
  // Created on first use and never destroyed, so that code still running while the program ends
  // can use it. The same holds for the two formats below.
  static auto& event = *new base::SharedEvent<void(bool)>("OnSdkInitialized");
  return event;
}
LyrSdkCallbacks::InterstitialFormat& LyrSdkCallbacks::Interstitial() {
  static auto& format = *new InterstitialFormat;
  return format;
}
LyrSdkCallbacks::RewardedFormat& LyrSdkCallbacks::Rewarded() {
  static auto& format = *new RewardedFormat;
  return format;
}

// More than five handlers only cause a warning; they are still called. The result just says
// whether there is a handler at all.
template <class Handlers>
static bool CanInvokeEvent(const Handlers& handlers) {
  if (handlers.size() > 5) {
    LyrLogger::LogWarning("Event {} has too many subscribers (>5)", handlers.back().Name());
  }
  return !handlers.empty();
}

// InvokeEvent passes all its values here, so the number of values selects the overload. An event
// with a new combination of values needs its own overload, or the call does not compile.
static void LogParameters(const std::string&, const auto&) {}
static void LogParameters(const std::string& name, bool rewardsUser, const LyrAdInfo& ad) {
  LyrLogger::LogDebug("Invoking event: {0}. Params: {1}, {2}", name, rewardsUser ? "True" : "False", ad.ToText());
}

// Calls the present subscribers: at once on this thread, or on the main thread in its next frame.
template <class... Args, class... Values>
static void InvokeEvent(const base::SharedEvent<void(Args...)>& event, const std::string& name, bool inBackground,
                        const Values&... values) {
  // A copy of the list, so handlers that are added or removed during the loop do not disturb it.
  const auto handlers = event.Handlers();
  if (!CanInvokeEvent(handlers)) return;
  LogParameters(name, values...);
  for (const auto& handler : handlers) {
    if (!inBackground) {
      // Captures copies of the handler and the values, because the caller's objects are gone when
      // the queued call runs.
      LyrOstraThreadExecutor::ExecuteOnUpdate([handler, ... values = values] { handler(values...); });
      continue;
    }
    // Caught separately for each handler, so that one that throws does not keep the next ones from
    // being called.
    try {
      handler(values...);
    } catch (...) {
      LyrLogger::LogError("Error in event: {0}, {1}", name, base::Describe(std::current_exception()));
    }
  }
}

void LyrSdkCallbacks::ForwardEvent(const std::string& json) {
  std::string text;  // with broken characters replaced, so that they cannot cost the player a video's reward
  // Writes the whole text as one JSON string and reads it back, which does the replacing. The
  // event inside is not parsed yet.
  base::FromJsonValue(base::JsonOf(json), text);
  // An empty slip means valid JSON. The exception ends in the ForwardEvent of LyrSdk.cpp, which
  // logs it.
  if (const std::string slip = base::JsonSlip(text); !slip.empty()) {
    throw std::invalid_argument("invalid JSON at " + slip + " on");
  }
  // Valid JSON can still be a list or a bare number, which has no members to read. That is logged,
  // not thrown.
  if (!base::IsJsonObject(text)) return LyrLogger::LogError("Failed to forward event due to invalid event data");
  const LyrEventValues values(text);
  const std::string name = values.GetText("name");
  if (name.empty()) return LyrLogger::LogError("Event name is missing in the forwarded event data");
  // Handled before the adverts because it carries no advert data. A missing flag counts as a
  // failed start.
  if (name == "OnSdkInitializedEvent") {
    return InvokeEvent(OnSdkInitialized(), name, false, values.GetBool("isSuccessfullyInitialized", false));
  }

  const bool isRewarded = name.starts_with("OnRewardedAd");
  // A name without the rewarded prefix gets the interstitial format, even if it is unknown. That
  // has no effect, since the full names are compared below. The cast gives both branches a common
  // type; without it the expression does not compile.
  Format& format = isRewarded ? static_cast<Format&>(Rewarded()) : Interstitial();
  // The name field receives the name of the event. Missing texts become empty and a missing
  // revenue becomes 0.
  const LyrAdInfo ad{name, values.GetText("id"), values.GetText("adFormat"), values.GetDouble("revenue", 0),
                     values.GetText("creativeId")};
  const auto is = [&name](const char* interstitial, const char* rewarded) {
    return name == interstitial || name == rewarded;
  };
  if (is("OnInterstitialLoadedEvent", "OnRewardedAdLoadedEvent")) {
    InvokeEvent(format.OnAdLoaded, name, false, ad);
  } else if (is("OnInterstitialLoadFailedEvent", "OnRewardedAdLoadFailedEvent")) {
    InvokeEvent(format.OnAdLoadFailed, name, false,
                LyrErrorInfo{values.GetInt("errorCode", -1), values.GetText("errorMessage")});
  } else if (is("OnInterstitialDisplayedEvent", "OnRewardedAdDisplayedEvent")) {
    InvokeEvent(format.OnAdDisplayed, name, false, ad);
  } else if (is("OnInterstitialClickedEvent", "OnRewardedAdClickedEvent")) {
    InvokeEvent(format.OnAdClicked, name, false, ad);
  } else if (name == "OnInterstitialHiddenEvent") {
    // The two hidden events are not part of Format, because their handlers take different
    // parameters. Hence they are compared separately.
    InvokeEvent(Interstitial().OnAdHidden, name, false, ad);
  } else if (name == "OnRewardedAdHiddenEvent") {
    // The reward is withheld only if the plug-in clearly says "false". A missing or unreadable
    // value counts as true, in the player's favour.
    InvokeEvent(Rewarded().OnAdHidden, name, false, values.GetBool("rewardUser", true), ad);
  } else if (is("OnInterstitialImpressionEvent", "OnRewardedAdImpressionEvent")) {
    InvokeEvent(format.OnAdImpression, name, true, ad);
  } else {
    LyrLogger::LogWarning("Unknown LYR Ads event fired: {}", name);
  }
}

}  // namespace sdk
