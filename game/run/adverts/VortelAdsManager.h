#pragma once
#include <functional>
#include <limits>
#include <optional>
#include <string>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/GamePhase.h"

namespace sdk {
struct AdReport;
}

namespace game {
struct RvRecoveryConfig;

struct AdData {
  int onBoardingMaxLevel = 0;  // no interstitials before this level, counted from 0
  bool forceAd = false;        // has no effect: InterstitialManager always checks the SDK's rules
};

// Shows all adverts of the game. Calls back exactly once for each request, even if the network reports nothing. Also
// shows and hides the banner with the screens and the phases of a level, and keeps a rewarded video loaded. Lives as
// long as the program.
class VortelAdsManager : public SingletonMB<VortelAdsManager> {
 public:
  inline static bool isAdsAvailable = false;
  inline static Event<float> MyBannerDisplayedCallback;
  inline static Event<bool> BannerAnswered;  // a banner was requested; passes whether the network has one
  AdData baseAdData;
  std::optional<AdData> currentAdData;

  // Both call back when the advert is over, or at once if none is due. ShowForcedInterstitial also shows adverts
  // before `onBoardingMaxLevel`.
  void ShowInterstitial(std::function<void()> onComplete, const std::string& adTag);
  void ShowForcedInterstitial(std::function<void()> onComplete, const std::string& adTag);

  bool IsVideoReady() const;
  void ShowVideo(std::function<void(bool watched)> onComplete, const std::string& placement);
  void ForceReloadRewardedVideo();  // at most as often as the configuration allows
  static const RvRecoveryConfig& RvRecovery();

  void ShowBanner() { ApplyBannerState(true); }
  void HideBanner() { ApplyBannerState(false); }
  void SetSagaMapBanner(bool sagaMapActive);
  static bool CanShowBanner();
  static constexpr float bannerHeight = 150;  // in pixels of a screen that is 1080 wide
  bool IsBannerShown() const { return bannerShown_.value_or(false); }

 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnPause(bool paused) override;

 private:
  static constexpr float RV_RECOVERY_CHECK_INTERVAL = 0.5f;
  static constexpr double never = -std::numeric_limits<double>::infinity();

  void ApplyBannerState(bool show);
  void OnGamePhaseChanged(GamePhase previous, GamePhase phase);
  void OnBannerClicked();
  void OnCoverChanged(bool isCovered);
  void OnAdvertReported(const sdk::AdReport& report);
  void HoldRun(int order);  // pauses the run until the player taps; `order` is the canvas order of the cover
  void ResumeFromBannerClick();

  std::optional<bool> bannerShown_;
  Ref<GameObject> bannerPauseOverlay_;
  double nextRvRecoveryCheckTime_ = 0;
  double rvUnavailableSince_ = never, lastRvForcedReloadTime_ = never;
};

}  // namespace game
