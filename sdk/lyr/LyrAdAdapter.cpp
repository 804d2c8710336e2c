#include "sdk/lyr/LyrAdAdapter.h"

#include <utility>

#include "base/MainThread.h"
#include "sdk/lyr/LyrLogger.h"
#include "sdk/lyr/LyrSdk.h"

namespace sdk {

// The differences between the two formats.
struct LyrAdAdapter::Kind {
  AdFormat format;
  const char* tag;
  void (*load)();
  bool (*isReady)();
  void (*show)();
  const char *notReady, *loaded, *failed, *displayed, *clicked, *closed, *impression;  // log texts
};
const LyrAdAdapter::Kind LyrAdAdapter::interstitials{.format = AdFormat::Interstitial,
                                                     .tag = "LyrInterstitialAdapter",
                                                     .load = LyrSdk::LoadInterstitial,
                                                     .isReady = LyrSdk::IsInterstitialReady,
                                                     .show = LyrSdk::ShowInterstitial,
                                                     .notReady = "ShowAd - Interstitial ad is not ready",
                                                     .loaded = "OnInterstitialLoaded",
                                                     .failed = "OnInterstitialFailed",
                                                     .displayed = "OnInterstitialDisplayed",
                                                     .clicked = "OnInterstitialClicked",
                                                     .closed = "OnInterstitialDismissed",
                                                     .impression = "OnInterstitialImpression"};
const LyrAdAdapter::Kind LyrAdAdapter::videos{.format = AdFormat::RewardedVideo,
                                              .tag = "LyrRewardedVideoAdapter",
                                              .load = LyrSdk::LoadRewardedAd,
                                              .isReady = LyrSdk::IsRewardedAdReady,
                                              .show = LyrSdk::ShowRewardedAd,
                                              .notReady = "ShowAd - RewardedVideo ad is not ready",
                                              .loaded = "OnRewardedAdLoaded",
                                              .failed = "OnRewardedAdFailed",
                                              .displayed = "OnRewardedAdDisplayed",
                                              .clicked = "OnRewardedAdClicked",
                                              .closed = "OnRewardedAdHidden",
                                              .impression = "OnRewardedAdImpressionEvent"};

LyrAdAdapter::LyrAdAdapter(AdProvider& ads, const Kind& kind)
    : ads_(ads),
      kind_(kind),
      events_(kind.format == AdFormat::Interstitial
                  ? static_cast<LyrSdkCallbacks::Format&>(LyrSdkCallbacks::Interstitial())
                  : LyrSdkCallbacks::Rewarded()) {}

void LyrAdAdapter::CreateAd() {
  const auto self = shared_from_this();
  DestroyAd();  // avoids subscribing twice
  LyrSdkCallbacks::OnSdkInitialized().Add<&LyrAdAdapter::OnSdkInitialized>(self);
  events_.OnAdLoaded.Add<&LyrAdAdapter::OnLoaded>(self);
  events_.OnAdLoadFailed.Add<&LyrAdAdapter::OnLoadFailed>(self);
  events_.OnAdDisplayed.Add<&LyrAdAdapter::OnDisplayed>(self);
  events_.OnAdImpression.Add<&LyrAdAdapter::OnImpression>(self);
  events_.OnAdClicked.Add<&LyrAdAdapter::OnClicked>(self);
  if (kind_.format == AdFormat::Interstitial) {
    LyrSdkCallbacks::Interstitial().OnAdHidden.Add<&LyrAdAdapter::OnInterstitialHidden>(self);
  } else {
    LyrSdkCallbacks::Rewarded().OnAdHidden.Add<&LyrAdAdapter::OnVideoHidden>(self);
  }
}
void LyrAdAdapter::DestroyAd() {
  LyrSdkCallbacks::OnSdkInitialized().Remove<&LyrAdAdapter::OnSdkInitialized>(this);
  events_.OnAdLoaded.Remove<&LyrAdAdapter::OnLoaded>(this);
  events_.OnAdLoadFailed.Remove<&LyrAdAdapter::OnLoadFailed>(this);
  events_.OnAdDisplayed.Remove<&LyrAdAdapter::OnDisplayed>(this);
  events_.OnAdImpression.Remove<&LyrAdAdapter::OnImpression>(this);
  events_.OnAdClicked.Remove<&LyrAdAdapter::OnClicked>(this);
  LyrSdkCallbacks::Interstitial().OnAdHidden.Remove<&LyrAdAdapter::OnInterstitialHidden>(this);
  LyrSdkCallbacks::Rewarded().OnAdHidden.Remove<&LyrAdAdapter::OnVideoHidden>(this);
}

void LyrAdAdapter::LoadAd() {
  info_.reset();
  isLoaded_ = false;
  isWaiting_ = !isToldOfStart_ && !LyrSdk::IsSdkInitialized();
  if (!isWaiting_) kind_.load();
}
bool LyrAdAdapter::IsLoaded() const { return isLoaded_ && kind_.isReady(); }
MorvikAdInfo LyrAdAdapter::GetInfo() const {
  if (!info_) return {};
  return {.id = info_->id, .network = "MORVIK_BIDDING", .revenue = info_->revenue, .creative = info_->creativeId};
}
bool LyrAdAdapter::ShowAd(std::function<void(bool)> closed) {
  isLoaded_ = false;
  if (!kind_.isReady()) {
    AdsLog().ErrorTag(kind_.tag, kind_.notReady);
    return false;
  }
  closed_ = std::move(closed);
  isEarlierOpen_ = std::exchange(isDisplayed_, false);
  kind_.show();
  return true;
}

void LyrAdAdapter::Log(const char* event, const std::string& record) const {
  AdsLog().InfoTag(kind_.tag, "{} - {}", event, record);
}

void LyrAdAdapter::OnSdkInitialized(bool) {
  // the network may raise the event again
  LyrSdkCallbacks::OnSdkInitialized().Remove<&LyrAdAdapter::OnSdkInitialized>(this);
  if (std::exchange(isToldOfStart_, true)) return;
  if (kind_.format == AdFormat::Interstitial) AdsLog().InfoTag("LyrAdsAdapter", "Lyr Sdk is initialized");
  if (std::exchange(isWaiting_, false)) kind_.load();
}
void LyrAdAdapter::OnLoaded(const LyrAdInfo& info) {
  Log(kind_.loaded, info.ToText());
  info_ = info;
  isLoaded_ = true;
  ads_.Loaded.Raise(kind_.format);
}
void LyrAdAdapter::OnLoadFailed(const LyrErrorInfo& error) {
  Log(kind_.failed, error.ToText());
  info_.reset();
  isLoaded_ = false;
  ads_.LoadFailed.Raise(kind_.format, {.code = error.code, .message = error.message});
}
void LyrAdAdapter::OnDisplayed(const LyrAdInfo& info) {
  Log(kind_.displayed, info.ToText());
  isDisplayed_ = true;
  isEarlierOpen_ = false;
  ads_.Appeared.Raise(kind_.format);
}
void LyrAdAdapter::OnClicked(const LyrAdInfo& info) {
  Log(kind_.clicked, info.ToText());
  ads_.Clicked.Raise(kind_.format);
}
void LyrAdAdapter::OnInterstitialHidden(const LyrAdInfo& info) {
  Log(kind_.closed, info.ToText());
  Close(true);
}
void LyrAdAdapter::OnVideoHidden(bool isRewarded, const LyrAdInfo& info) {
  Log(kind_.closed, (isRewarded ? "True - " : "False - ") + info.ToText());
  Close(isRewarded);
}
void LyrAdAdapter::Close(bool isDone) {
  if (std::exchange(isEarlierOpen_, false)) return;  // the previous advert has closed; `closed_` belongs to the latest
  isDisplayed_ = false;
  const auto closed = std::exchange(closed_, nullptr);
  if (closed) closed(isDone);
}
void LyrAdAdapter::OnImpression(const LyrAdInfo& info) {
  Log(kind_.impression, info.ToText());
  base::MainThread::Post([weak = weak_from_this()] {
    if (const auto self = weak.lock()) self->ads_.Impression.Raise(self->kind_.format);
  });
}

}  // namespace sdk
