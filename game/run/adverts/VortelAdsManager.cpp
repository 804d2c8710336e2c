#include "game/run/adverts/VortelAdsManager.h"

#include <utility>

#include "base/Log.h"
#include "base/Time.h"
#include "engine/input/Pointer.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/GamePause.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/common/helpers/Orders.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/adverts/InterstitialManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/tower/Base.h"
#include "sdk/ads/AdEvents.h"
#include "sdk/ads/AdScreen.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using sdk::MorvikTevla;

static constexpr float dissolveSeconds = 0.15f;

void VortelAdsManager::OnCreated() {
  if (!KeepFirst(instance_, *this)) return;
  isAdsAvailable = true;
  Object().KeepBetweenScenes();
  MorvikTevla::SubscribeToBannerClicked(this, &VortelAdsManager::OnBannerClicked);
  sdk::MorvikAds::CoverChanged.Add(this, &VortelAdsManager::OnCoverChanged);
  sdk::AdEvents::Reported.Add(this, &VortelAdsManager::OnAdvertReported);
  FSMManager::onGamePhaseChanged.Add(this, &VortelAdsManager::OnGamePhaseChanged);
}

void VortelAdsManager::OnStart() {
  if (!currentAdData) currentAdData = baseAdData;
  HideBanner();
}

static bool IsRunUnderWay() {
  const Ref<FSMManager> phases = FSMManager::Instance();
  return phases && phases->CurrentPhase == GamePhase::GAME;
}

// ---- interstitials ----

void VortelAdsManager::ShowInterstitial(std::function<void()> onComplete, const std::string& adTag) {
  const AdData& ads = currentAdData ? *currentAdData : baseAdData;
  const int level = Base::currentLevel();
  const Ref<InterstitialManager> presenter = InterstitialManager::Instance();
  if (!presenter || level < ads.onBoardingMaxLevel || level + 1 < Config<AdsExtraConfig>().FSStartFromLevel) {
    if (onComplete) onComplete();
    return;
  }
  if (ads.forceAd) return ShowForcedInterstitial(std::move(onComplete), adTag);
  presenter->ShowInterstitial(std::move(onComplete), false, adTag);
}

void VortelAdsManager::ShowForcedInterstitial(std::function<void()> onComplete, const std::string& adTag) {
  LogError("[VortelAdsManager] --- Forced Interstitial");
  if (const Ref<InterstitialManager> presenter = Expected<InterstitialManager>()) {
    presenter->ShowInterstitial(std::move(onComplete), true, adTag);
  } else if (onComplete) {
    onComplete();
  }
}

// ---- rewarded videos ----

const RvRecoveryConfig& VortelAdsManager::RvRecovery() { return Config<RvRecoveryConfig>(); }
// False while a video is starting: a second tap would start a second video.
bool VortelAdsManager::IsVideoReady() const {
  return !sdk::MorvikAds::RewardedVideo::IsUnderWay() && MorvikTevla::IsRewardedVideoAvailable();
}

void VortelAdsManager::ShowVideo(std::function<void(bool)> onComplete, const std::string& placement) {
  const Ref<VortelAdsManager> self = this;
  MorvikTevla::ShowRewardedVideo(
      [self, onComplete = std::move(onComplete)](bool watched) {
        if (!watched && self && RvRecovery().ReloadOnShowFailure) self->ForceReloadRewardedVideo();
        if (onComplete) onComplete(watched);
      },
      placement);
}

void VortelAdsManager::ForceReloadRewardedVideo() {
  const double now = base::Uptime();
  if (now - lastRvForcedReloadTime_ < RvRecovery().ReloadCooldownSeconds) return;
  lastRvForcedReloadTime_ = now;
  sdk::MorvikAds::RewardedVideo::Load();
}

void VortelAdsManager::OnFrame() {
  if (Pointer::WasPressed() && !sdk::AdScreen::CoversGame()) sdk::MorvikAds::OnGameTouched();
  if (bannerPauseOverlay_ && !IsRunUnderWay()) ResumeFromBannerClick();  // the run has ended while the cover was shown
  const float patience = RvRecovery().ReloadAfterSecondsUnavailable;
  const double now = base::Uptime();
  if (patience <= 0 || now < nextRvRecoveryCheckTime_) return;
  nextRvRecoveryCheckTime_ = now + RV_RECOVERY_CHECK_INTERVAL;
  if (MorvikTevla::IsRewardedVideoAvailable()) {
    rvUnavailableSince_ = never;
  } else if (rvUnavailableSince_ == never) {
    rvUnavailableSince_ = now;
  } else if (now - rvUnavailableSince_ >= patience) {
    rvUnavailableSince_ = now;
    ForceReloadRewardedVideo();
  }
}

void VortelAdsManager::OnPause(bool paused) {
  if (!paused && RvRecovery().ReloadOnForeground && !MorvikTevla::IsRewardedVideoAvailable())
    ForceReloadRewardedVideo();
}

// ---- the banner ----

bool VortelAdsManager::CanShowBanner() {
  return Config<VortelMasterADConfig>().IsMasterBannerEnabled &&
         LevelChoice::Index() + 1 >= Config<AdsExtraConfig>().BannerStartFromLevel;
}

void VortelAdsManager::ApplyBannerState(bool show) {
  const bool wanted = show && CanShowBanner();
  if (bannerShown_ == wanted) return;
  bannerShown_ = wanted;
  if (!wanted) return MorvikTevla::HideBanner();
  MorvikTevla::ShowBanner([self = Ref<VortelAdsManager>(this)](bool isThere) {
    if (self && !isThere) self->bannerShown_ = false;  // so that the next screen asks again
    BannerAnswered.Raise(isThere);
  });
}

void VortelAdsManager::SetSagaMapBanner(bool sagaMapActive) {
  if (sagaMapActive) ApplyBannerState(Config<VTL_BannerTriggerConfig>().sagaMap);
}

void VortelAdsManager::OnGamePhaseChanged(GamePhase, GamePhase phase) {
  const VTL_BannerTriggerConfig& wanted = Config<VTL_BannerTriggerConfig>();
  switch (phase) {
    case GamePhase::MAIN_MENU:
      return ApplyBannerState(wanted.gameplayPreStart);
    case GamePhase::GAME:
      return ApplyBannerState(wanted.gameplay);
    case GamePhase::SUCCESS:
      return ApplyBannerState(wanted.success);
    case GamePhase::FAILURE:
      return ApplyBannerState(wanted.failure);
    case GamePhase::BONUSEND:
      return ApplyBannerState(wanted.bonusEnd);
    case GamePhase::END:
      return;
  }
}

void VortelAdsManager::OnBannerClicked() { HoldRun(CanvasOrder::AdvertCover); }

// The game stands still below an advert, whatever the phone does.
void VortelAdsManager::OnCoverChanged(bool isCovered) {
  constexpr auto reason = GamePause::Reason::Advert;
  isCovered ? GamePause::Hold(reason) : GamePause::Release(reason);
}

// Pauses the run if an advert appears so late that the game has already continued without it.
void VortelAdsManager::OnAdvertReported(const sdk::AdReport& report) {
  const bool isLate = report.moment == sdk::AdMoment::Impression && !sdk::MorvikAds::IsShowing();
  if (isLate) HoldRun(CanvasOrder::Adverts - 1);
}

// Pauses the run and covers it, so that it continues only when the player has returned from the advert and taps.
void VortelAdsManager::HoldRun(int order) {
  if (bannerPauseOverlay_ || !IsRunUnderWay()) return;
  GamePause::Hold(GamePause::Reason::Banner);
  Graphics::Dissolve(dissolveSeconds);
  GameObject& overlay = Scenes::Active().AddObject("BannerPauseOverlay");
  overlay.KeepBetweenScenes();
  bannerPauseOverlay_ = overlay;
  Canvas& canvas = overlay.Add<Canvas>();
  canvas.SetOrder(order);
  Picture& background = canvas.Area().AddChild<Picture>("Background", Layout::Fill());
  background.SetColor(Color::Black.WithAlpha(0.75f));
  background.Object().Add<Button>().Clicked.Add(this, &VortelAdsManager::ResumeFromBannerClick);
  Label& label = background.Area().AddChild<Label>("Label", Layout::Fill());
  label.SetStyle({.size = 60});
  label.SetText(LocalizationManager::GetString("TAP_TO_RESUME"));
}

void VortelAdsManager::ResumeFromBannerClick() {
  if (bannerPauseOverlay_) {
    Graphics::Dissolve(dissolveSeconds);
    bannerPauseOverlay_->Destroy();
  }
  GamePause::Release(GamePause::Reason::Banner);
}

}  // namespace game
