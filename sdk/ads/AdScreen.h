#pragma once
#include <functional>
#include <string>

#include "sdk/ads/AdProvider.h"

namespace sdk {

// Draws the placeholders of simulated adverts, and covers the game while a video is on its way. On a phone the networks
// draw their adverts themselves.
class AdScreen {
 public:
  virtual ~AdScreen() = default;
  // Shows an advert over everything, and calls back once when it has closed: whether it ran to its end.
  virtual void ShowAd(AdFormat format, const std::string& placement, std::function<void(bool watched)> closed) = 0;
  virtual bool IsShowing() const = 0;  // an advert, not the banner
  // Calls back when the player does not want to wait any more.
  virtual void ShowWaiting(std::function<void()> stopped) = 0;
  virtual void HideWaiting() = 0;
  virtual void ShowOwed() = 0;  // tells him for a moment that his next reward needs no video
  virtual void ShowBanner(std::function<void()> clicked) = 0;
  virtual void HideBanner() = 0;

  inline static AdScreen* Current = nullptr;
  static bool CoversGame() { return Current && Current->IsShowing(); }
};

}  // namespace sdk
