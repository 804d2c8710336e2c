#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "sdk/ads/AdProvider.h"
#include "sdk/lyr/LyrSdkCallbacks.h"

namespace sdk {

// The loaded and the shown advert of one format, from our own network. Reports their events through the provider `ads`.
// Main thread only.
class LyrAdAdapter : public std::enable_shared_from_this<LyrAdAdapter> {
 public:
  void CreateAd();   // subscribes to the network's events
  void DestroyAd();  // unsubscribes
  void Dispose() { DestroyAd(); }

  void LoadAd();                 // postponed until the network has started
  bool IsLoaded() const;         // false once the loaded advert has expired
  MorvikAdInfo GetInfo() const;  // of the latest loaded advert, also while it is shown; LoadAd clears it
  // False if no advert is ready. Otherwise calls `closed` when the advert has closed, at most once.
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
  void OnImpression(const LyrAdInfo& info);  // called on a thread of the network
  void Log(const char* event, const std::string& record) const;

  AdProvider& ads_;
  const Kind& kind_;
  LyrSdkCallbacks::Format& events_;
  std::optional<LyrAdInfo> info_;
  bool isLoaded_ = false, isWaiting_ = false, isToldOfStart_ = false;
  // `isDisplayed_`: the latest advert is on the screen. `isEarlierOpen_`: the advert before it has not reported its
  // end.
  bool isDisplayed_ = false, isEarlierOpen_ = false;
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
