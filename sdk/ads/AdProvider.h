#pragma once
#include <functional>
#include <optional>
#include <string>

#include "base/Event.h"

namespace sdk {

enum class AdFormat { RewardedVideo, Interstitial };

// What a network tells about an advert. Unknown values are empty.
struct MorvikAdInfo {
  std::string id = {}, network = {};
  std::optional<double> revenue = {};  // in dollars
  std::string creative = {};
};

// Why a network has no advert. The codes are the network's own.
struct AdError {
  int code = -1;
  std::string message = {};
};

// A source of adverts. MorvikAds decides when an advert is loaded and shown; the provider does it. Main thread only,
// except for the callback of Show, which may be called on any thread.
class AdProvider {
 public:
  virtual ~AdProvider() = default;

  // Called after the player has answered the consent question, before all else.
  virtual void Initialize(bool consent) = 0;
  virtual void ChangeConsent(bool) {}  // the player has changed the consent

  virtual void Load(AdFormat format) = 0;                   // replaces the loaded advert; raises Loaded or LoadFailed
  virtual bool IsLoaded(AdFormat format) const = 0;         // false once the loaded advert has expired
  virtual MorvikAdInfo Info(AdFormat) const { return {}; }  // the advert that was loaded last
  // Returns false, and never calls `closed`, if there is nothing to show. `done` is true if an interstitial was shown,
  // or if a video was watched up to its reward.
  virtual bool Show(AdFormat format, const std::string& placement, std::function<void(bool done)> closed) = 0;

  virtual bool ShowBanner() = 0;  // returns whether there is a banner to display
  virtual void HideBanner() = 0;

  base::Event<AdFormat> Loaded;
  base::Event<AdFormat, const AdError&> LoadFailed;
  // The advert covers the game. Networks that do not report this raise only Impression. If neither event comes within a
  // few seconds, MorvikAds gives the advert up.
  base::Event<AdFormat> Appeared;
  base::Event<AdFormat> Impression;  // the advert counts as seen, and earns money
  base::Event<AdFormat> Clicked;
  // The network has reviewed the shown advert. Passes the id that the review gave to the creative.
  base::Event<AdFormat, const std::string&> Reviewed;
  // The player has complained about the advert. Passes the reasons, such as "USER_DEFINED_APP|...", and the name of the
  // promoted app, or "Unknown".
  base::Event<AdFormat, const std::string&, const std::string&> Incident;
  base::Event<> BannerClicked;
};

}  // namespace sdk
