#pragma once
#include <functional>
#include <string>

#include "base/Event.h"

namespace sdk {

enum class AdFormat { Interstitial, RewardedVideo };

// Where adverts come from. MorvikAds decides when one is shown; a provider loads and shows it. Main thread only.
class AdProvider {
 public:
  virtual ~AdProvider() = default;

  // After the player's consent; before it nothing else is called.
  virtual void Initialize(bool consent) = 0;
  virtual void ChangeConsent(bool) {}  // the player has changed his mind

  virtual void Load(AdFormat format) = 0;
  virtual bool IsLoaded(AdFormat format) const = 0;
  virtual double Cpm(AdFormat format) const = 0;  // what the loaded one earns; 0 when that is not known
  // Calls back once when the advert has closed or failed: whether it was shown, or for a video, watched to its reward.
  virtual void Show(AdFormat format, const std::string& placement, std::function<void(bool done)> closed) = 0;
  // Whether the advert covers the game, or is still to come. MorvikAds gives up on one that does neither and does not
  // answer; a provider that cannot tell says true, and must answer.
  virtual bool IsShowing() const { return true; }

  virtual bool ShowBanner() = 0;  // whether there is one to display
  virtual void HideBanner() = 0;

  base::Event<AdFormat, bool> Loaded;  // a load has ended, with success or without
  base::Event<> BannerClicked;
};

}  // namespace sdk
