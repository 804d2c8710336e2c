#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "sdk/ads/AdProvider.h"
#include "sdk/lyr/LyrSdkCallbacks.h"

namespace sdk {

// The adverts of one format from our own network: the one that is loaded, and the one that is shown. What happens to
// them is reported as events of the provider that it belongs to. Main thread only.
class LyrAdAdapter : public std::enable_shared_from_this<LyrAdAdapter> {
 public:
  void CreateAd();   // begins to listen to the network
  void DestroyAd();  // ends it
  void Dispose() { DestroyAd(); }

  void LoadAd();  // the network hears of it when it has started
  bool IsLoaded() const { return isLoaded_; }
  MorvikAdInfo GetInfo() const;  // of the one that is loaded
  // False when there is none that is ready. Otherwise it calls back once when the advert has closed.
  bool ShowAd(std::function<void(bool done)> closed);

 protected:
  struct Kind;
  LyrAdAdapter(AdProvider& ads, const Kind& kind);
  static const Kind interstitials, videos;

 private:
  void OnSdkInitialized(bool);
  void OnLoaded(const LyrAdInfo& info);
  void OnLoadFailed(const LyrErrorInfo& error);
  void OnDisplayed(const LyrAdInfo& info);
  void OnClicked(const LyrAdInfo& info);
  void OnInterstitialHidden(const LyrAdInfo& info);
  void OnVideoHidden(bool isRewarded, const LyrAdInfo& info);
  void Close(bool isDone);
  void OnImpression(const LyrAdInfo& info);  // on a thread of the network
  void Log(const char* event, const std::string& record) const;

  AdProvider& ads_;
  const Kind& kind_;
  LyrSdkCallbacks::Format& events_;
  std::optional<LyrAdInfo> info_;
  bool isLoaded_ = false, isWaiting_ = false, isToldOfStart_ = false;
  bool isDisplayed_ = false, isEarlierOpen_ = false;  // the latest advert; the one before, whose end was never told
  std::function<void(bool)> closed_;
};

class LyrInterstitialAdapter : public LyrAdAdapter {
 public:
  explicit LyrInterstitialAdapter(AdProvider& ads) : LyrAdAdapter(ads, interstitials) {}
};
class LyrRewardedVideoAdapter : public LyrAdAdapter {
 public:
  explicit LyrRewardedVideoAdapter(AdProvider& ads) : LyrAdAdapter(ads, videos) {}
};

}  // namespace sdk
