#pragma once
#include <functional>
#include <string>

#include "sdk/ads/AdProvider.h"

namespace sdk {

// Draws placeholders for simulated adverts, and covers the game while it waits for a network. On a phone the networks
// draw their adverts themselves.
class AdScreen {
 public:
  virtual ~AdScreen() = default;
  // Shows an advert over everything. Calls `closed` once when it has closed; `watched` if it ran to its end.
  virtual void ShowAd(AdFormat format, const std::string& placement, std::function<void(bool watched)> closed) = 0;
  virtual bool IsShowing() const = 0;  // a full-screen advert, not a banner
  // Covers the game, below adverts. Calls `stopped` if the player no longer wants to wait.
  virtual void ShowWaiting(std::function<void()> stopped) = 0;
  virtual void HideWaiting() = 0;
  virtual void ShowOwed() = 0;  // briefly tells the player that the next reward needs no video
  virtual void ShowBanner(std::function<void()> clicked) = 0;
  virtual void HideBanner() = 0;

  inline static AdScreen* Current = nullptr;
  static bool CoversGame() { return Current && Current->IsShowing(); }
};

}  // namespace sdk
