#include "sdk/ads/MorvikAds.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "base/Log.h"
#include "base/Routine.h"
#include "engine/platform/Clock.h"
#include "sdk/ads/AdDisplayConditions.h"
#include "sdk/analytics/AnalyticsManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/facade/RemoteTuning.h"

namespace sdk {
namespace {
struct Manager {
  std::unique_ptr<AdProvider> provider;
  AdDisplayConditions conditions;
  bool interstitialShowing = false;
};
std::optional<Manager> manager;
std::vector<std::function<void()>> earlyCalls;

constexpr double patience = 3;  // seconds

// Time in which the game does not run is not counted: there may be an advert over it.
base::Routine GiveUpLater(std::function<void(bool)> closed) {
  for (double waited = 0; waited < patience;) {
    co_await base::NextFrame();
    if (!manager) co_return;
    waited = manager->provider->IsShowing() ? 0 : waited + std::min(engine::Clock::RealFrameTime(), 0.1f);
  }
  closed(false);
}

// Calls back once, whatever the provider does.
void ShowAdvert(AdFormat format, const std::string& placement, std::function<void(bool)> closed) {
  const auto waiting = std::make_shared<base::RoutineHandle>();
  const auto answer = [waiting, closed = std::make_shared<std::function<void(bool)>>(std::move(closed))](bool done) {
    waiting->Stop();
    if (const auto call = std::exchange(*closed, nullptr)) call(done);
  };
  *waiting = base::Routines::Start(GiveUpLater(answer), nullptr);
  manager->provider->Show(format, placement, answer);
}

void WhenReady(std::function<void()> call) {
  if (manager) {
    call();
  } else {
    earlyCalls.push_back(std::move(call));
  }
}

// Why an interstitial is shown in place of a rewarded video; none when the video is.
const char* ReplacementReason() {
  const AdProvider& provider = *manager->provider;
  const auto rules = RemoteTuning::Item<AdFrequencyConfiguration>();
  if (!provider.IsLoaded(AdFormat::Interstitial)) return nullptr;
  if (MorvikAds::Debug::forceInterstitialAsRewarded) return "debug_force_fs_instead_of_rv";
  if (rules.enableReplaceRewardedIfNotLoaded && !provider.IsLoaded(AdFormat::RewardedVideo)) return "rv_not_loaded";
  const bool earnsMore = provider.Cpm(AdFormat::Interstitial) > provider.Cpm(AdFormat::RewardedVideo);
  return rules.enableReplaceRewardedIfInterstitialCpmHigher && earnsMore ? "fs_higher_cpm" : nullptr;
}
}  // namespace

void MorvikAds::Initialize(std::unique_ptr<AdProvider> provider, bool consent) {
  manager.emplace();
  manager->provider = std::move(provider);
  manager->provider->BannerClicked.Add([] { Banner::Clicked().Raise(); });
  manager->provider->Loaded.Add([](AdFormat format, bool loaded) {
    if (format == AdFormat::RewardedVideo) RewardedVideo::AvailabilityChanged().Raise(loaded);
  });
  manager->provider->Initialize(consent);
  for (const auto& call : std::exchange(earlyCalls, {})) call();
}

void MorvikAds::ChangeConsent(bool consent) {
  if (manager) manager->provider->ChangeConsent(consent);
}

void MorvikAds::Close() {
  manager.reset();
  earlyCalls.clear();
  Banner::Clicked() = {};
  RewardedVideo::AvailabilityChanged() = {};
}

void MorvikAds::CountGame() {
  if (manager) manager->conditions.OnGamePlayed();
}

void MorvikAds::Banner::Show(std::function<void(bool)> shown) {
  WhenReady([shown = std::move(shown)] {
    const bool displayed = manager->provider->ShowBanner();
    if (shown) shown(displayed);
  });
}
void MorvikAds::Banner::Hide() {
  WhenReady([] { manager->provider->HideBanner(); });
}
base::Event<>& MorvikAds::Banner::Clicked() {
  static base::Event<> clicked;
  return clicked;
}

void MorvikAds::Interstitial::Show(std::function<void(bool)> completed, bool ignoreConditions,
                                   const std::string& placement) {
  const auto refuse = [&](const char* reason) {
    base::LogWarning("{}. Interstitial not shown", reason);
    completed(false);
  };
  if (!manager) return completed(false);
  if (manager->interstitialShowing) return refuse("An interstitial from this adapter is already showing");
  if (!IsLoaded()) return refuse("Interstitial is not initialized or disabled");
  if (!ignoreConditions && !AreDisplayConditionsMet()) return refuse("Interstitial display conditions not met");
  manager->interstitialShowing = true;
  AnalyticsManager::TrackAd("fs_trigger", placement);
  ShowAdvert(AdFormat::Interstitial, placement, [completed = std::move(completed), placement](bool shown) {
    if (manager) {
      manager->interstitialShowing = false;
      if (shown) manager->conditions.OnInterstitialShown();
    }
    AnalyticsManager::TrackAd(shown ? "fs_shown" : "fs_failed", placement);
    completed(shown);
  });
}
bool MorvikAds::Interstitial::IsLoaded() { return manager && manager->provider->IsLoaded(AdFormat::Interstitial); }
bool MorvikAds::Interstitial::AreDisplayConditionsMet() {
  return manager && manager->conditions.AreInterstitialConditionsMet();
}

void MorvikAds::RewardedVideo::Load() {
  if (manager) manager->provider->Load(AdFormat::RewardedVideo);
}
void MorvikAds::RewardedVideo::Show(std::function<void(bool)> completed, const std::string& placement) {
  if (!manager) return completed(false);
  if (Debug::skipRewardedVideos) {
    base::LogWarning("Rewarded video skipped by debug flag. Reward granted");
    return completed(true);
  }
  if (const char* reason = ReplacementReason()) {
    base::LogInfo("Showing interstitial as rewarded: {}", reason);
    return Interstitial::Show(std::move(completed), true, placement);
  }
  if (!manager->provider->IsLoaded(AdFormat::RewardedVideo)) return completed(false);
  AnalyticsManager::TrackAd("rv_shown", placement);
  ShowAdvert(AdFormat::RewardedVideo, placement, [completed = std::move(completed), placement](bool watched) {
    if (watched) {
      if (manager) manager->conditions.OnRewardedVideoCompleted();
      AnalyticsStorageHelper::Instance().IncreaseRewardedWatchedPerGame();
      AnalyticsManager::TrackAd("rv_watched", placement);
    }
    completed(watched);
  });
}
bool MorvikAds::RewardedVideo::IsAvailable() {
  return manager &&
         (Debug::skipRewardedVideos || ReplacementReason() || manager->provider->IsLoaded(AdFormat::RewardedVideo));
}
void MorvikAds::RewardedVideo::ButtonShown(const std::string& placement) {
  WhenReady([placement] { AnalyticsManager::TrackAd("rv_trigger", placement); });
}
base::Event<bool>& MorvikAds::RewardedVideo::AvailabilityChanged() {
  static base::Event<bool> changed;
  return changed;
}

}  // namespace sdk
