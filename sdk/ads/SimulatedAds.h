#pragma once
#include <array>

#include "base/Ref.h"
#include "base/Routine.h"
#include "sdk/ads/AdScreen.h"

namespace sdk {

// Adverts without a network and without earnings. Without an AdScreen, adverts close in the next frame and count as
// watched.
class SimulatedAds : public AdProvider, public base::Referable {
 public:
  void Initialize(bool) override {}
  void Load(AdFormat format) override;
  bool IsLoaded(AdFormat format) const override;
  bool Show(AdFormat format, const std::string& placement, std::function<void(bool done)> closed) override;
  bool ShowBanner() override;
  void HideBanner() override;

  struct Debug {
    inline static bool neverAnswers = false;  // shows nothing and never calls back
    inline static bool neverEnds = false;     // shows adverts, but does not report that they have closed
    inline static bool hasNone = false;       // loading fails, and loaded adverts have expired
    inline static double delay = 0;           // seconds before an advert appears, and again before `closed` is called
    inline static double loadSeconds = 3;     // how long loading takes, except for the first advert of each format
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
