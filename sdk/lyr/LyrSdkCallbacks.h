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

// Tells what happens in the advert network, usually on the main thread in the next frame. Impressions are told at once
// on the network's own thread. Handlers may be added on the main thread only. One that is removed still hears what has
// happened before: give it with a shared pointer, unless its object stays for good.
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

  // For LyrSdk: one event as the plug-in tells it, a JSON object with its name. From any thread. Throws when the text
  // is no JSON.
  static void ForwardEvent(const std::string& json);
};

// The values of such an object, which the plug-in writes as it likes: 0.25 or "0.25". The given value when there is
// none or one that cannot be read.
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
