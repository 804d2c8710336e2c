#pragma once
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

#include "sdk/ads/MorvikAds.h"

namespace game {

// An advert network for tests. Its adverts appear at once, unless the test forbids it, and end when the test ends them.
class AdNetwork : public sdk::AdProvider {
 public:
  bool loaded = true, appears = true, banner = false, throws = false;
  int videoLoads = 0;
  std::vector<std::function<void(bool)>> shown;
  std::string placement;  // of the last advert

  void Initialize(bool) override {}
  void Load(sdk::AdFormat format) override { videoLoads += format == sdk::AdFormat::RewardedVideo; }
  bool IsLoaded(sdk::AdFormat) const override { return loaded; }
  bool Show(sdk::AdFormat format, const std::string& where, std::function<void(bool)> closed) override {
    if (throws) throw std::runtime_error("no screen");
    placement = where;
    shown.push_back(closed);
    if (appears) Appeared.Raise(format);
    return true;
  }
  bool ShowBanner() override { return banner = true; }
  void HideBanner() override { banner = false; }
};

}  // namespace game
