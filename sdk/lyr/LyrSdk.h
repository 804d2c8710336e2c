#pragma once
#include <memory>
#include <optional>
#include <string>

#include "sdk/lyr/LyrPlugin.h"

namespace sdk {

// Loads and shows adverts of our own network. LyrSdkCallbacks reports the results. Without a plug-in, calls do nothing
// and questions return false. Main thread only.
class LyrSdk {
 public:
  static constexpr const char* PluginVersion = "3.1.0";

  static void Initialize();  // starts the plug-in at most once, even if that fails
  static bool IsSdkInitialized();

  static void SetTestAdsEnabled(bool enabled);
  static void SetDebugModeEnabled(bool enabled);
  static void SetSdkParameter(const std::string& key, const std::string& value);
  static void SetPublisherSignal(const std::string& key, const std::string& value);
  static void SetPublisherSignals(const std::string& json);  // replaces all signals; see LyrPublisherSignals
  static std::optional<std::string> LogSdkStateSnapshot();   // returns the plug-in's report about its state

  static void LoadInterstitial();
  static bool IsInterstitialReady();
  static void ShowInterstitial();
  static void LoadRewardedAd();
  static bool IsRewardedAdReady();
  static void ShowRewardedAd();

  // For the start-up.
  static void Connect(std::unique_ptr<LyrPlugin> plugin);  // null at the end
};

}  // namespace sdk
