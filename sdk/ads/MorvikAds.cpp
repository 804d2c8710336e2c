#include "sdk/ads/MorvikAds.h"

#include <utility>
#include <vector>

#include "base/Log.h"

namespace sdk {
namespace {
std::unique_ptr<AdProvider> provider;
std::vector<std::function<void()>> earlyCalls;
bool interstitialShowing = false;

void WhenReady(std::function<void()> call) {
  if (provider) {
    call();
  } else {
    earlyCalls.push_back(std::move(call));
  }
}
}  // namespace

void MorvikAds::Initialize(std::unique_ptr<AdProvider> wanted, bool consent) {
  provider = std::move(wanted);
  provider->BannerClicked.Add([] { Banner::Clicked().Raise(); });
  provider->Loaded.Add([](AdFormat format, bool loaded) {
    if (format == AdFormat::RewardedVideo) RewardedVideo::AvailabilityChanged().Raise(loaded);
  });
  provider->Initialize(consent);
  for (const auto& call : std::exchange(earlyCalls, {})) call();
}

void MorvikAds::Close() {
  provider.reset();
  earlyCalls.clear();
  interstitialShowing = false;
}

void MorvikAds::CountGame() {}

void MorvikAds::Banner::Show(std::function<void(bool)> shown) {
  WhenReady([shown = std::move(shown)] {
    const bool displayed = provider->ShowBanner();
    if (shown) shown(displayed);
  });
}
void MorvikAds::Banner::Hide() {
  WhenReady([] { provider->HideBanner(); });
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
  if (!provider) return completed(false);
  if (!provider->IsLoaded(AdFormat::Interstitial)) return refuse("Interstitial is not initialized or disabled");
  if (interstitialShowing) return refuse("An interstitial from this adapter is already showing");
  if (!ignoreConditions && !AreDisplayConditionsMet()) return refuse("Interstitial display conditions not met");
  interstitialShowing = true;
  provider->Show(AdFormat::Interstitial, placement, [completed = std::move(completed)](bool shown) {
    interstitialShowing = false;
    completed(shown);
  });
}
bool MorvikAds::Interstitial::IsLoaded() { return provider && provider->IsLoaded(AdFormat::Interstitial); }
bool MorvikAds::Interstitial::AreDisplayConditionsMet() { return provider != nullptr; }

void MorvikAds::RewardedVideo::Load() {
  if (provider) provider->Load(AdFormat::RewardedVideo);
}
void MorvikAds::RewardedVideo::Show(std::function<void(bool)> completed, const std::string& placement) {
  if (!IsAvailable()) return completed(false);
  provider->Show(AdFormat::RewardedVideo, placement, std::move(completed));
}
bool MorvikAds::RewardedVideo::IsAvailable() { return provider && provider->IsLoaded(AdFormat::RewardedVideo); }
void MorvikAds::RewardedVideo::ButtonShown(const std::string&) {}
base::Event<bool>& MorvikAds::RewardedVideo::AvailabilityChanged() {
  static base::Event<bool> changed;
  return changed;
}

}  // namespace sdk
