#pragma once
#include <array>
#include <memory>

#include "sdk/ads/AdProvider.h"

namespace sdk {

// Serves the game with adverts of our own network alone. It has no banners.
class LyrMediationAdapter : public AdProvider {
 public:
  LyrMediationAdapter();
  ~LyrMediationAdapter() override;

  void Initialize(bool consent) override;
  void Load(AdFormat format) override;
  bool IsLoaded(AdFormat format) const override;
  MorvikAdInfo Info(AdFormat format) const override;
  bool Show(AdFormat format, const std::string& placement, std::function<void(bool done)> closed) override;
  bool IsShowing() const override;
  bool ShowBanner() override { return false; }
  void HideBanner() override {}

 private:
  class Unit;
  Unit& Of(AdFormat format) const { return *units_[static_cast<std::size_t>(format)]; }
  std::array<std::shared_ptr<Unit>, 2> units_;
};

}  // namespace sdk
