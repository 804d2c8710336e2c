#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Event.h"
#include "sdk/ads/AdProvider.h"
#include "sdk/ads/AdStatistics.h"

namespace sdk {

// Decides which adverts are loaded and shown, and when. Game code shows adverts with MorvikTevla. Main thread only.
//
// Before Initialize, calls of Banner and ButtonShown are kept, and the other Show functions fail at once.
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
    static int CountSinceInstall();                         // of interstitials that were shown
  };
  struct RewardedVideo {
    static void Load();
    // `completed` gets false if the advert comes too late. If the player still watches it to its end, the next reward
    // needs no video. The same holds if the game ends while a video is open that the player has watched long enough.
    static void Show(std::function<void(bool watched)> completed, const std::string& placement);
    static bool IsUnderWay();  // a caller is waiting for the result of a video
    static bool IsAvailable();
    static void ButtonShown(const std::string& placement);
    static base::Event<bool>& AvailabilityChanged();
    static int CountSinceInstall();
  };

  static const AdStatistics& Statistics(AdFormat format);  // since the installation

  struct Debug {
    inline static bool skipRewardedVideos = false;  // gives the rewards at once, without a video
    inline static bool forceInterstitialAsRewarded = false;
  };

  inline static base::Event<const std::string&> OnMediationNameChanged;  // the mediation: "maxads" or "lyr"

  static void CountGame();  // call after each game; interstitials are paced by it

  static bool IsShowing();  // a caller is waiting for the end of a full-screen advert
  // True from the appearance of this advert to its end. The game must stand still meanwhile: an iPhone lets it run on
  // below the advert.
  static bool CoversGame();
  inline static base::Event<bool> CoverChanged;  // passes CoversGame()
  // Call when the player touches the game. No advert covers it then, even if the network has not reported the end.
  static void OnGameTouched();

  // For the start and the end of the SDK, and for the player's consent.
  static void Preload();  // raises OnMediationNameChanged with the configured mediation
  static void Initialize(std::unique_ptr<AdProvider> provider, bool consent);
  static void ChangeConsent(bool consent);
  static void Close();
};

}  // namespace sdk
