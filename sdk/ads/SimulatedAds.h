#pragma once
#include <array>

#include "base/Ref.h"
#include "base/Routine.h"
#include "sdk/ads/AdScreen.h"

namespace sdk {

// Adverts without a network: there is always one, the next one after some seconds, and it earns nothing. Without a
// screen to show it on it closes in the next frame, watched.
class SimulatedAds : public AdProvider, public base::Referable {
 public:
  void Initialize(bool) override {}
  void Load(AdFormat format) override;
  bool IsLoaded(AdFormat format) const override;
  bool Show(AdFormat format, const std::string& placement, std::function<void(bool done)> closed) override;
  bool IsShowing() const override { return AdScreen::CoversGame(); }
  bool ShowBanner() override;
  void HideBanner() override;

  struct Debug {
    inline static bool neverAnswers = false;  // nothing is shown, and nobody is called back
    inline static double delay = 0;           // seconds until an advert appears, and until its answer comes
    inline static double loadSeconds = 3;     // until there is another one
  };

 private:
  void Open(AdFormat format, const std::string& placement, std::function<void(bool done)> closed);
  base::Routine ShowLater(AdFormat format, std::string placement, std::function<void(bool done)> closed);
  static base::Routine AnswerLater(bool done, std::function<void(bool done)> closed);

  base::Routine FinishLater(AdFormat format);
  void FinishLoading(AdFormat format);

  std::array<bool, 2> loaded_{}, wasLoaded_{};
};

}  // namespace sdk
