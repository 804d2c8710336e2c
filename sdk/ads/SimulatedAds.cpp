#include "sdk/ads/SimulatedAds.h"

#include "base/MainThread.h"

namespace sdk {

static AdScreen* screen = nullptr;

void SimulatedAds::SetScreen(AdScreen* wanted) { screen = wanted; }

void SimulatedAds::Initialize(bool) {
  Load(AdFormat::Interstitial);
  Load(AdFormat::RewardedVideo);
}

void SimulatedAds::Load(AdFormat format) {
  base::MainThread::Post([self = base::Ref<SimulatedAds>(this), format] {
    if (!self || self->IsLoaded(format)) return;
    self->loaded_[static_cast<std::size_t>(format)] = true;
    self->Loaded.Raise(format, true);
  });
}

bool SimulatedAds::IsLoaded(AdFormat format) const { return loaded_[static_cast<std::size_t>(format)]; }

void SimulatedAds::Show(AdFormat format, const std::string& placement, std::function<void(bool)> closed) {
  loaded_[static_cast<std::size_t>(format)] = false;
  Load(format);
  if (Debug::neverAnswers) return;
  if (screen) {
    // An interstitial counts as shown however early it is closed.
    screen->ShowAd(format, placement, [format, closed = std::move(closed)](bool watched) {
      closed(watched || format == AdFormat::Interstitial);
    });
  } else {
    base::MainThread::Post([closed = std::move(closed)] { closed(true); });
  }
}

bool SimulatedAds::IsShowing() const { return screen && screen->IsShowing(); }

bool SimulatedAds::ShowBanner() {
  if (!screen) return false;
  screen->ShowBanner([self = base::Ref<SimulatedAds>(this)] {
    if (self) self->BannerClicked.Raise();
  });
  return true;
}

void SimulatedAds::HideBanner() {
  if (screen) screen->HideBanner();
}

}  // namespace sdk
