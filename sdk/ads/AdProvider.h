#pragma once
#include <functional>
#include <optional>
#include <string>

#include "base/Event.h"

namespace sdk {

enum class AdFormat { RewardedVideo, Interstitial };

// What a network tells about an advert. What it does not tell is empty.
struct MorvikAdInfo {
  std::string id = {}, network = {};
  std::optional<double> revenue = {};  // in dollars
  std::string creative = {};
};

// Why a network has none. The numbers are its own.
struct AdError {
  int code = -1;
  std::string message = {};
};

// Where adverts come from. MorvikAds decides when one is loaded and shown; a provider does it. Main thread only.
class AdProvider {
 public:
  virtual ~AdProvider() = default;

  // After the player's consent; before it nothing else is called.
  virtual void Initialize(bool consent) = 0;
  virtual void ChangeConsent(bool) {}  // the player has changed his mind

  virtual void Load(AdFormat format) = 0;  // in place of what is loaded; answers with Loaded or LoadFailed
  virtual bool IsLoaded(AdFormat format) const = 0;
  virtual MorvikAdInfo Info(AdFormat) const { return {}; }  // of the latest that was loaded
  // Calls back once when the advert has closed: whether it was shown, or for a video, watched to its reward. False, and
  // nobody is called back, when there is nothing to show.
  virtual bool Show(AdFormat format, const std::string& placement, std::function<void(bool done)> closed) = 0;
  // Whether the advert covers the game, or is still to come. MorvikAds gives up on one that does neither and does not
  // answer; a provider that cannot tell says true, and must answer.
  virtual bool IsShowing() const { return true; }

  virtual bool ShowBanner() = 0;  // whether there is one to display
  virtual void HideBanner() = 0;

  base::Event<AdFormat> Loaded;
  base::Event<AdFormat, const AdError&> LoadFailed;
  base::Event<AdFormat> Impression;  // the advert counts as seen, and is paid
  base::Event<AdFormat> Clicked;
  base::Event<AdFormat, const std::string&> Reviewed;  // the network's inspection has a name for the creative
  // The player has complained about the advert that is shown: why, as "USER_DEFINED_APP|...", and what it was for.
  base::Event<AdFormat, const std::string&, const std::string&> Incident;
  base::Event<> BannerClicked;
};

}  // namespace sdk
