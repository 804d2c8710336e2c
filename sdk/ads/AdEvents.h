#pragma once
#include <string>

#include "sdk/ads/AdProvider.h"

namespace sdk {

enum class AdMoment { LoadRequested, Loaded, LoadFailed, Impression, Shown, ShowFailed, Clicked, Closed, Reviewed };

// One moment in the life of an advert.
struct AdReport {
  AdMoment moment;
  AdFormat format;
  std::string impressionId;  // the same from its request to its end
  MorvikAdInfo ad = {};
  int durationMs = 0;                 // Closed: how long it was shown
  bool wasRewarded = false;           // Closed: a video that was watched to its reward
  AdError error = {};                 // LoadFailed
  std::string reviewCreativeId = {};  // Reviewed: the name that the network's own inspection gave it
};

// A player has complained about an advert.
struct AdIncident {
  AdFormat format;
  std::string impressionId;
  std::string reportReasons = {};           // "USER_DEFINED_APP|..."
  std::string userDefinedApplication = {};  // what the advert was for
};

// What MorvikAds tells those who follow the adverts. Main thread only.
struct AdEvents {
  inline static base::Event<const AdReport&> Reported;
  inline static base::Event<const AdIncident&> IncidentReported;
};

}  // namespace sdk
