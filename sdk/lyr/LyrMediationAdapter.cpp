#include "sdk/lyr/LyrMediationAdapter.h"

#include <optional>
#include <utility>

#include "base/MainThread.h"
#include "sdk/ads/AdScreen.h"
#include "sdk/lyr/LyrLogger.h"
#include "sdk/lyr/LyrSdk.h"
#include "sdk/lyr/LyrSdkCallbacks.h"
#include "sdk/lyr/LyrWrapper.h"

namespace sdk {

namespace {
// How the two formats differ.
struct Kind {
  const char* tag;
  void (*load)();
  bool (*isReady)();
  void (*show)();
  LyrSdkCallbacks::Format& (*events)();
  const char *notReady, *loaded, *failed, *displayed, *clicked, *closed, *impression;  // in the log
};
constexpr Kind interstitials{.tag = "LyrInterstitialAdapter",
                             .load = LyrSdk::LoadInterstitial,
                             .isReady = LyrSdk::IsInterstitialReady,
                             .show = LyrSdk::ShowInterstitial,
                             .events = LyrSdkCallbacks::Interstitial,
                             .notReady = "ShowAd - Interstitial ad is not ready",
                             .loaded = "OnInterstitialLoaded",
                             .failed = "OnInterstitialFailed",
                             .displayed = "OnInterstitialDisplayed",
                             .clicked = "OnInterstitialClicked",
                             .closed = "OnInterstitialDismissed",
                             .impression = "OnInterstitialImpression"};
constexpr Kind videos{.tag = "LyrRewardedVideoAdapter",
                      .load = LyrSdk::LoadRewardedAd,
                      .isReady = LyrSdk::IsRewardedAdReady,
                      .show = LyrSdk::ShowRewardedAd,
                      .events = LyrSdkCallbacks::Rewarded,
                      .notReady = "ShowAd - RewardedVideo ad is not ready",
                      .loaded = "OnRewardedAdLoaded",
                      .failed = "OnRewardedAdFailed",
                      .displayed = "OnRewardedAdDisplayed",
                      .clicked = "OnRewardedAdClicked",
                      .closed = "OnRewardedAdHidden",
                      .impression = "OnRewardedAdImpressionEvent"};
}  // namespace

// The adverts of one format: one that is loaded or shown.
class LyrMediationAdapter::Unit : public std::enable_shared_from_this<Unit> {
 public:
  Unit(LyrMediationAdapter& adapter, AdFormat format)
      : adapter_(adapter),
        format_(format),
        kind_(format == AdFormat::Interstitial ? interstitials : videos),
        events_(kind_.events()) {}

  void Listen() {
    const auto self = shared_from_this();
    LyrSdkCallbacks::OnSdkInitialized().Add<&Unit::OnSdkInitialized>(self);
    events_.OnAdLoaded.Add<&Unit::OnLoaded>(self);
    events_.OnAdLoadFailed.Add<&Unit::OnLoadFailed>(self);
    events_.OnAdDisplayed.Add<&Unit::OnDisplayed>(self);
    events_.OnAdImpression.Add<&Unit::OnImpression>(self);
    events_.OnAdClicked.Add<&Unit::OnClicked>(self);
    events_.OnAdHidden.Add<&Unit::OnHidden>(self);
  }
  void StopListening() {
    LyrSdkCallbacks::OnSdkInitialized().Remove<&Unit::OnSdkInitialized>(this);
    events_.OnAdLoaded.Remove<&Unit::OnLoaded>(this);
    events_.OnAdLoadFailed.Remove<&Unit::OnLoadFailed>(this);
    events_.OnAdDisplayed.Remove<&Unit::OnDisplayed>(this);
    events_.OnAdImpression.Remove<&Unit::OnImpression>(this);
    events_.OnAdClicked.Remove<&Unit::OnClicked>(this);
    events_.OnAdHidden.Remove<&Unit::OnHidden>(this);
  }

  // The network hears of it when it has started.
  void Load() {
    info_.reset();
    isLoaded_ = false;
    isWaiting_ = !LyrSdk::IsSdkInitialized();
    if (!isWaiting_) kind_.load();
  }
  bool IsLoaded() const { return isLoaded_; }
  MorvikAdInfo Info() const {
    if (!info_) return {};
    return {.id = info_->id, .network = "MORVIK_BIDDING", .revenue = info_->revenue, .creative = info_->creativeId};
  }
  bool Show(std::function<void(bool)> closed) {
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

  void OnSdkInitialized(bool) {
    LyrSdkCallbacks::OnSdkInitialized().Remove<&Unit::OnSdkInitialized>(this);  // it may tell it again
    if (std::exchange(isToldOfStart_, true)) return;
    if (format_ == AdFormat::Interstitial) AdsLog().InfoTag("LyrAdsAdapter", "Lyr Sdk is initialized");
    if (std::exchange(isWaiting_, false)) kind_.load();
  }
  void OnLoaded(const LyrAdInfo& info) {
    Log(kind_.loaded, info);
    info_ = info;
    isLoaded_ = true;
    adapter_.Loaded.Raise(format_, true);
  }
  void OnLoadFailed(const LyrErrorInfo& error) {
    Log(kind_.failed, error);
    info_.reset();
    isLoaded_ = false;
    adapter_.Loaded.Raise(format_, false);
  }
  void OnDisplayed(const LyrAdInfo& info) {
    Log(kind_.displayed, info);
    isDisplayed_ = true;
    isEarlierOpen_ = false;
  }
  void OnClicked(const LyrAdInfo& info) {
    Log(kind_.clicked, info);
    adapter_.Clicked.Raise(format_);
  }
  void OnHidden(bool isRewarded, const LyrAdInfo& info) {
    if (format_ == AdFormat::Interstitial) {
      Log(kind_.closed, info);
    } else {
      AdsLog().InfoTag(kind_.tag, "{} - {} - {}", kind_.closed, isRewarded ? "True" : "False", info.ToText());
    }
    if (std::exchange(isEarlierOpen_, false)) return;  // the game waits for another one by now
    isDisplayed_ = false;
    const auto closed = std::exchange(closed_, nullptr);
    if (closed) closed(isRewarded || format_ == AdFormat::Interstitial);
  }
  // On a thread of the network.
  void OnImpression(const LyrAdInfo& info) {
    Log(kind_.impression, info);
    base::MainThread::Post([weak = weak_from_this()] {
      if (const auto self = weak.lock()) self->adapter_.Impression.Raise(self->format_);
    });
  }

 private:
  void Log(const char* event, const auto& record) const {
    AdsLog().InfoTag(kind_.tag, "{} - {}", event, record.ToText());
  }

  LyrMediationAdapter& adapter_;
  const AdFormat format_;
  const Kind& kind_;
  LyrSdkCallbacks::Format& events_;
  std::optional<LyrAdInfo> info_;
  bool isLoaded_ = false, isWaiting_ = false, isToldOfStart_ = false;
  bool isDisplayed_ = false, isEarlierOpen_ = false;  // the latest advert; the one before, whose end was never told
  std::function<void(bool)> closed_;
};

LyrMediationAdapter::LyrMediationAdapter()
    : units_{std::make_shared<Unit>(*this, AdFormat::Interstitial),
             std::make_shared<Unit>(*this, AdFormat::RewardedVideo)} {
  for (const auto& unit : units_) unit->Listen();
}
LyrMediationAdapter::~LyrMediationAdapter() {
  for (const auto& unit : units_) unit->StopListening();
}

void LyrMediationAdapter::Initialize(bool consent) { LyrWrapper::Setup(LyrSetupMode::Standalone, consent); }
void LyrMediationAdapter::Load(AdFormat format) { Of(format).Load(); }
bool LyrMediationAdapter::IsLoaded(AdFormat format) const { return Of(format).IsLoaded(); }
MorvikAdInfo LyrMediationAdapter::Info(AdFormat format) const { return Of(format).Info(); }
bool LyrMediationAdapter::Show(AdFormat format, const std::string&, std::function<void(bool)> closed) {
  return Of(format).Show(std::move(closed));
}
// A phone does not run the game below an advert; only placeholders let it run.
bool LyrMediationAdapter::IsShowing() const { return AdScreen::CoversGame(); }

}  // namespace sdk
