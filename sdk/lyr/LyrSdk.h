#pragma once
#include <memory>
#include <optional>
#include <string>

#include "sdk/lyr/LyrPlugin.h"

namespace sdk {

// Our own advert network. Loads and shows its adverts; how that went is told by LyrSdkCallbacks. Without a plug-in, as
// on a device that has none, nothing happens and every question is answered with no. Main thread only.
class LyrSdk {
 public:
  static constexpr const char* PluginVersion = "3.1.0";

  static void Initialize();  // the plug-in starts once, also when that fails
  static bool IsSdkInitialized();

  static void SetTestAdsEnabled(bool enabled);
  static void SetDebugModeEnabled(bool enabled);
  static void SetSdkParameter(const std::string& key, const std::string& value);
  static void SetPublisherSignal(const std::string& key, const std::string& value);
  static void SetPublisherSignals(const std::string& json);  // all of them; see LyrPublisherSignals
  static std::optional<std::string> LogSdkStateSnapshot();   // the plug-in's report about itself

  static void LoadInterstitial();
  static bool IsInterstitialReady();
  static void ShowInterstitial();
  static void LoadRewardedAd();
  static bool IsRewardedAdReady();
  static void ShowRewardedAd();

  // For the start-up.
  static void Connect(std::unique_ptr<LyrPlugin> plugin);  // none at the end
};

}  // namespace sdk
