#pragma once
#include <functional>
#include <optional>
#include <string>

namespace sdk {

// The native half of the advert network: the Android class "io.lyr.ostraplugin.publisher.LyrOstraPlugin", whose static
// methods have these names: initialize, isInitialized, setPublisherSignal, setPublisherSignals, setVerboseLogging,
// setSdkParameter, setTestMode, logSdkDebugInfo, loadInterstitial, isInterstitialReady, showInterstitial,
// loadRewardedAd, isRewardedAdReady, showRewardedAd. None of them blocks: results are passed to `onEvent`, which stands
// for the method "onEvent" of "io.lyr.ostraplugin.publisher.LyrOstraCallback".
class LyrPlugin {
 public:
  virtual ~LyrPlugin() = default;

  // `onEvent` is called on any thread, with the texts that LyrSdkCallbacks understands.
  virtual void Initialize(std::function<void(const std::string& event)> onEvent) = 0;
  virtual bool IsInitialized() const = 0;
  virtual void SetPublisherSignal(const std::string& key, const std::string& value) = 0;
  virtual void SetPublisherSignals(const std::string& json) = 0;
  virtual void SetVerboseLogging(bool enabled) = 0;
  virtual void SetSdkParameter(const std::string& key, const std::string& value) = 0;
  virtual void SetTestMode(bool enabled) = 0;
  virtual std::optional<std::string> LogSdkDebugInfo() = 0;

  virtual void LoadInterstitial() = 0;
  virtual bool IsInterstitialReady() const = 0;
  virtual void ShowInterstitial() = 0;
  virtual void LoadRewardedAd() = 0;
  virtual bool IsRewardedAdReady() const = 0;
  virtual void ShowRewardedAd() = 0;
};

}  // namespace sdk
