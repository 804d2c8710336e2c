#pragma once
#include <map>
#include <string>

#include "base/SharedEvent.h"

namespace sdk {

struct LyrAdInfo {
  std::string name = {}, id = {}, adFormat = {};
  double revenue = 0;
  std::string creativeId = {};
  std::string ToText() const;
};

struct LyrErrorInfo {
  int code = -1;
  std::string message = {};
  std::string ToText() const;
};

// Reports events of the advert network, usually on the main thread in the next frame. Impressions are reported at once
// on the network's thread. Add handlers on the main thread only. A removed handler still receives earlier events: pass
// a shared_ptr unless its object lives forever.
struct LyrSdkCallbacks {
  struct Format {
    explicit Format(const std::string& name);
    base::SharedEvent<void(const LyrAdInfo&)> OnAdLoaded, OnAdDisplayed, OnAdClicked, OnAdImpression;
    base::SharedEvent<void(const LyrErrorInfo&)> OnAdLoadFailed;
  };
  struct InterstitialFormat : Format {
    InterstitialFormat() : Format("Interstitial") {}
    base::SharedEvent<void(const LyrAdInfo&)> OnAdHidden{"Interstitial.OnAdHidden"};
  };
  struct RewardedFormat : Format {
    RewardedFormat() : Format("Rewarded") {}
    base::SharedEvent<void(bool rewardUser, const LyrAdInfo&)> OnAdHidden{"Rewarded.OnAdHidden"};
  };
  static base::SharedEvent<void(bool successfully)>& OnSdkInitialized();
  static InterstitialFormat& Interstitial();
  static RewardedFormat& Rewarded();

  // For LyrSdk: forwards one event of the plug-in, a JSON object with the event's name. Thread-safe. Throws if the text
  // is not JSON.
  static void ForwardEvent(const std::string& json);
};

// Reads the values of one event of the plug-in, a JSON object. The plug-in writes numbers as 0.25 or "0.25". The
// functions return `otherwise` if the value is missing or unreadable.
class LyrEventValues {
 public:
  explicit LyrEventValues(const std::string& json);
  std::string GetText(const std::string& key, const std::string& otherwise = "") const;
  bool GetBool(const std::string& key, bool otherwise) const;
  int GetInt(const std::string& key, int otherwise) const;
  double GetDouble(const std::string& key, double otherwise) const;
  bool IsEmpty() const { return values_.empty(); }

 private:
  std::map<std::string, std::string> values_;
};

}  // namespace sdk
