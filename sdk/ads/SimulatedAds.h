#pragma once
#include <array>

#include "base/Ref.h"
#include "sdk/ads/AdProvider.h"

namespace sdk {

// Draws the placeholders of simulated adverts. The scenes have one.
class AdScreen {
 public:
  virtual ~AdScreen() = default;
  // Shows an advert over everything, and calls back once when it has closed: whether it ran to its end.
  virtual void ShowAd(AdFormat format, const std::string& placement, std::function<void(bool watched)> closed) = 0;
  virtual bool IsShowing() const = 0;  // an advert, not the banner
  virtual void ShowBanner(std::function<void()> clicked) = 0;
  virtual void HideBanner() = 0;
};

// Adverts without a network: there is always one, and it earns nothing. Without a screen to show it on it closes in the
// next frame, watched.
class SimulatedAds : public AdProvider, public base::Referable {
 public:
  static void SetScreen(AdScreen* screen);  // none when the screen goes

  void Initialize(bool consent) override;
  void Load(AdFormat format) override;
  bool IsLoaded(AdFormat format) const override;
  double Cpm(AdFormat) const override { return 0; }
  void Show(AdFormat format, const std::string& placement, std::function<void(bool done)> closed) override;
  bool IsShowing() const override;
  bool ShowBanner() override;
  void HideBanner() override;

  struct Debug {
    inline static bool neverAnswers = false;  // nothing is shown, and nobody is called back
  };

 private:
  std::array<bool, 2> loaded_{};
};

}  // namespace sdk
