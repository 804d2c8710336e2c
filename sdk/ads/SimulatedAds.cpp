/*
 * Plays an advert from start to end without a network. Load ends in FinishLoading, which sets the
 * flag of the format and raises Loaded or LoadFailed. Show clears that flag and leads, at once or
 * after a delay, to Open, which hands the advert to the current AdScreen. The Debug switches are
 * read anew at each step, so changing one can also affect an advert that is already under way.
 */
#include "sdk/ads/SimulatedAds.h"

#include <utility>

#include "base/MainThread.h"
#include "engine/platform/ForegroundSeconds.h"

namespace sdk {

void SimulatedAds::Load(AdFormat format) {
  // The first load of a format finds false here and skips the wait; with loadSeconds at 0, no load
  // waits.
  if (std::exchange(wasLoaded_[static_cast<std::size_t>(format)], true) && Debug::loadSeconds > 0) {
    base::Routines::Start(FinishLater(format), this);
    return;
  }
  // Posted, so that no event is raised inside Load itself. The Ref covers an object that is gone
  // by then.
  base::MainThread::Post([self = base::Ref<SimulatedAds>(this), format] {
    if (self) self->FinishLoading(format);
  });
}

base::Routine SimulatedAds::FinishLater(AdFormat format) {
  co_await engine::ForegroundSeconds(Debug::loadSeconds);
  FinishLoading(format);
}

void SimulatedAds::FinishLoading(AdFormat format) {
  loaded_[static_cast<std::size_t>(format)] = !Debug::hasNone;
  Debug::hasNone ? LoadFailed.Raise(format, {.message = "no advert for this player now"}) : Loaded.Raise(format);
}

bool SimulatedAds::IsLoaded(AdFormat format) const {
  return loaded_[static_cast<std::size_t>(format)] && !Debug::hasNone;
}

bool SimulatedAds::Show(AdFormat format, const std::string& placement, std::function<void(bool)> closed) {
  loaded_[static_cast<std::size_t>(format)] = false;
  if (Debug::neverAnswers) return true;
  if (Debug::delay > 0) {
    base::Routines::Start(ShowLater(format, placement, std::move(closed)), this);
    return true;
  }
  Open(format, placement, std::move(closed));
  return true;
}

// Takes copies, because the coroutine outlives the call of Show. With a delay of 2, the advert
// opens after 2 seconds and `closed` runs 2 seconds after its end.
base::Routine SimulatedAds::ShowLater(AdFormat format, std::string placement, std::function<void(bool)> closed) {
  co_await base::RealSeconds(Debug::delay);
  Open(format, placement, [self = base::Ref<SimulatedAds>(this), closed](bool done) {
    if (self) base::Routines::Start(AnswerLater(done, closed), self.Get());
  });
}

base::Routine SimulatedAds::AnswerLater(bool done, std::function<void(bool)> closed) {
  co_await base::RealSeconds(Debug::delay);
  closed(done);
}

void SimulatedAds::Open(AdFormat format, const std::string& placement, std::function<void(bool)> closed) {
  if (AdScreen* screen = AdScreen::Current) {
    Impression.Raise(format);
    // An interstitial counts as shown even if the player closes it early.
    screen->ShowAd(format, placement, [format, closed = std::move(closed)](bool watched) {
      if (!Debug::neverEnds) closed(watched || format == AdFormat::Interstitial);
    });
  } else {
    base::MainThread::Post([closed = std::move(closed)] { closed(true); });
  }
}

bool SimulatedAds::ShowBanner() {
  if (!AdScreen::Current) return false;
  AdScreen::Current->ShowBanner([self = base::Ref<SimulatedAds>(this)] {
    if (self) self->BannerClicked.Raise();
  });
  return true;
}

void SimulatedAds::HideBanner() {
  if (AdScreen::Current) AdScreen::Current->HideBanner();
}

}  // namespace sdk
