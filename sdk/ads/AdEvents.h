#pragma once
#include <string>

#include "sdk/ads/AdProvider.h"

namespace sdk {

enum class AdMoment { LoadRequested, Loaded, LoadFailed, Impression, Shown, ShowFailed, Clicked, Closed, Reviewed };

struct AdReport {
  AdMoment moment;
  AdFormat format;
  std::string impressionId;  // the same for all reports of one advert
  MorvikAdInfo ad = {};
  int durationMs = 0;                 // Closed: how long the advert was shown
  bool wasRewarded = false;           // Closed: the player watched the video up to its reward
  AdError error = {};                 // LoadFailed
  std::string reviewCreativeId = {};  // Reviewed: the id that the network's ad review gave to the advert's content
};

// The player has complained about an advert.
struct AdIncident {
  AdFormat format;
  std::string impressionId;
  std::string reportReasons = {};           // "USER_DEFINED_APP|..."
  std::string userDefinedApplication = {};  // the promoted app as the player named it, or "unknown"
};

// Events that MorvikAds raises about adverts. Main thread only.
struct AdEvents {
  inline static base::Event<const AdReport&> Reported;
  inline static base::Event<const AdIncident&> IncidentReported;
};

}  // namespace sdk
