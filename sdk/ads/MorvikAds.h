#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Event.h"
#include "sdk/ads/AdProvider.h"
#include "sdk/ads/AdStatistics.h"

namespace sdk {

// Decides which adverts are loaded and shown, and when. Game code reaches it through MorvikTevla; only the reloading of
// videos is its own. Main thread only.
//
// Until Initialize there are no adverts: banner calls are kept and repeated then, the others answer false at once.
class MorvikAds {
 public:
  struct Banner {
    static void Show(std::function<void(bool displayed)> shown = nullptr);
    static void Hide();
    static base::Event<>& Clicked();
  };
  struct Interstitial {
    static void Show(std::function<void(bool shown)> completed, bool ignoreConditions, const std::string& placement);
    static bool IsLoaded();
    static bool AreDisplayConditionsMet(bool logs = true);  // see AdDisplayConditions
    static int CountSinceInstall();                         // of those that were shown
  };
  struct RewardedVideo {
    static void Load();
    // One that is watched after all, when it has been given up and answered with false, pays for the next one.
    static void Show(std::function<void(bool watched)> completed, const std::string& placement);
    static bool IsUnderWay();  // somebody waits for what it brings
    static bool IsAvailable();
    static void ButtonShown(const std::string& placement);
    static base::Event<bool>& AvailabilityChanged();
    static int CountSinceInstall();
  };

  static const AdStatistics& Statistics(AdFormat format);  // since the installation

  struct Debug {
    inline static bool skipRewardedVideos = false;  // their rewards are given at once
    inline static bool forceInterstitialAsRewarded = false;
  };

  inline static base::Event<const std::string&> OnMediationNameChanged;  // who chooses among the networks: "maxads"

  static void CountGame();  // one more game has been played; interstitials are paced by it

  static bool IsShowing();  // a full-screen advert

  // For the start-up.
  static void Preload();  // reads who chooses among the networks
  static void Initialize(std::unique_ptr<AdProvider> provider, bool consent);
  static void ChangeConsent(bool consent);
  static void Close();
};

}  // namespace sdk
