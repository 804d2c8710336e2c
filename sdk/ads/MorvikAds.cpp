#include "sdk/ads/MorvikAds.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <utility>

#include "base/FromAnyThread.h"
#include "base/Letters.h"
#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Ref.h"
#include "base/Routine.h"
#include "base/Time.h"
#include "engine/platform/Clock.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/platform/Preferences.h"
#include "sdk/ads/AdDisplayConditions.h"
#include "sdk/ads/AdEvents.h"
#include "sdk/ads/AdMediation.h"
#include "sdk/ads/AdScreen.h"
#include "sdk/analytics/AnalyticsManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/core/Uuid.h"
#include "sdk/facade/RemoteTuning.h"
#include "sdk/facade/StartState.h"

namespace sdk {
namespace {
// Seconds until an advert that was asked for must appear. Players wait longer for a video, since they want its reward;
// after `untilCover` a cover is shown, which they can leave.
constexpr double interstitialPatience = 3, videoPatience = 60, untilCover = 1.5;
constexpr double appearance = 2;                        // seconds in which touches may still reach the game
constexpr double longAdvert = 20;                       // seconds until the cover is also shown below an advert
constexpr double usualVideo = 30;                       // seconds after which the player has surely earned the reward
constexpr double loadPatience = 60;                     // seconds until the network must answer
constexpr double expiryCheckPause = 1;                  // seconds between two checks of a loaded advert
constexpr double shortestPause = 2, longestPause = 64;  // seconds before the next attempt after a failure
constexpr double longestFrame = 0.1, longestRest = 2;   // longest frame and rest that count as waiting

// The adverts of one format: the advert that is loaded or loading, and the advert that is shown.
struct Slot {
  ~Slot() { nextTry.Stop(); }
  std::string impressionId;
  base::RoutineHandle nextTry;  // calls Load when the loading has failed or the loaded advert has expired
  double pause = shortestPause;
  struct {
    std::string impressionId;
    MorvikAdInfo ad;
    double since = 0;
    std::string placement;
    bool isSeen = false, isClosed = false;
    bool isAwaited = false;               // a caller waits for the end
    std::optional<double> appeared = {};  // when the advert appeared
    bool coversGame = false;              // from then on, until it has ended or the player touches the game
  } shown;
};

struct Manager : base::Referable {
  Slot& SlotOf(AdFormat format) { return slots[static_cast<std::size_t>(format)]; }
  std::unique_ptr<AdProvider> provider;
  AdDisplayConditions conditions;
  std::array<Slot, 2> slots;
  bool interstitialShowing = false;
  int videosUnderWay = 0, owedUnderWay = 0;
  bool isOpenVideoOwed = false;  // see OweOpenVideo
  bool hasThrown = false;
};
std::optional<Manager> manager;

// If the network throws, it has no advert. Only the first failure is logged, since some callers ask in each frame.
template <class Question>
auto Ask(Question question) {
  if (!manager) return decltype(question(*manager->provider))();
  try {
    return question(*manager->provider);
  } catch (...) {
    if (!std::exchange(manager->hasThrown, true))
      base::LogException("the advert network threw, and counts as having no advert");
    return decltype(question(*manager->provider))();
  }
}
bool IsReady(AdFormat format) {
  return Ask([format](const AdProvider& ads) { return ads.IsLoaded(format); });
}
MorvikAdInfo InfoOf(AdFormat format) {
  return Ask([format](const AdProvider& ads) { return ads.Info(format); });
}
base::Event<> earlyCalls;

const std::string owedKey = "MorvikTevla.RewardedVideo.Owed";

// ---- loading ----

void Load(AdFormat format);
const char* ReplacementReason();  // why an interstitial replaces a rewarded video; null if the video is shown

base::Routine LoadLater(AdFormat format, double seconds) {
  co_await engine::ForegroundSeconds(seconds);  // also while the screen is not touched
  Load(format);
}

void Load(AdFormat format) {
  if (!manager) return;
  Slot& slot = manager->SlotOf(format);
  slot.impressionId = NewUuid();
  slot.nextTry.Stop();
  slot.nextTry = base::Routines::Start(LoadLater(format, loadPatience), nullptr);
  AdEvents::Reported.Raise({AdMoment::LoadRequested, format, slot.impressionId});
  Ask([format](AdProvider& ads) { ads.Load(format); });
}

// Tells subscribers if no video is available any more.
void TellIfGone() {
  if (!MorvikAds::RewardedVideo::IsAvailable()) MorvikAds::RewardedVideo::AvailabilityChanged().Raise(false);
}

base::Routine LoadWhenExpired(AdFormat format) {
  do {
    co_await engine::ForegroundSeconds(expiryCheckPause);
  } while (IsReady(format));
  TellIfGone();
  Load(format);
}

// Call when no advert of this format is loading: loads one, at once or when the loaded advert has expired.
void KeepLoaded(AdFormat format) {
  if (!IsReady(format)) return Load(format);
  Slot& slot = manager->SlotOf(format);
  slot.nextTry.Stop();
  slot.nextTry = base::Routines::Start(LoadWhenExpired(format), nullptr);
}

void OnLoadFailed(AdFormat format, const AdError& error) {
  Slot& slot = manager->SlotOf(format);
  slot.nextTry.Stop();
  slot.nextTry = base::Routines::Start(LoadLater(format, slot.pause), nullptr);
  slot.pause = std::min(2 * slot.pause, longestPause);
  AdReport report{AdMoment::LoadFailed, format, slot.impressionId};
  report.error = error;
  AdEvents::Reported.Raise(report);
  if (format != AdFormat::RewardedVideo) return;
  // A reward may still be available without a video: an interstitial can replace the video.
  MorvikAds::RewardedVideo::AvailabilityChanged().Raise(MorvikAds::RewardedVideo::IsAvailable());
}
void OnLoaded(AdFormat format) {
  if (!IsReady(format)) return OnLoadFailed(format, {.message = "The advert is reported as loaded, but not ready"});
  Slot& slot = manager->SlotOf(format);
  slot.pause = shortestPause;
  KeepLoaded(format);
  AdEvents::Reported.Raise({AdMoment::Loaded, format, slot.impressionId, InfoOf(format)});
  AnalyticsManager::TrackAd("ad_loaded", "");
  const bool bringsVideo = format == AdFormat::RewardedVideo || ReplacementReason();
  if (bringsVideo) MorvikAds::RewardedVideo::AvailabilityChanged().Raise(true);
}

// ---- showing ----

void SetCover(AdFormat format, bool coversGame) {
  const bool before = MorvikAds::CoversGame();
  manager->SlotOf(format).shown.coversGame = coversGame;
  if (MorvikAds::CoversGame() != before) MorvikAds::CoverChanged.Raise(!before);
}

// If nobody waits for the advert any more, the game has already gone on, and VortelAdsManager covers a run.
void OnAppeared(AdFormat format) {
  auto& shown = manager->SlotOf(format).shown;
  if (!shown.isAwaited || shown.appeared) return;
  shown.appeared = base::Uptime();
  SetCover(format, true);
}

AdReport ReportOfShown(AdMoment moment, AdFormat format) {
  const auto& shown = manager->SlotOf(format).shown;
  return {moment, format, shown.impressionId, shown.ad};
}

// "rv_click", "fs_click" and the like.
void TrackShown(AdFormat format, const char* what) {
  if (!manager) return;
  AnalyticsManager::TrackAd(std::string(format == AdFormat::RewardedVideo ? "rv_" : "fs_") + what,
                            manager->SlotOf(format).shown.placement);
}

// The attribution service compares the player's earnings with the costs of the installation.
void OnImpression(AdFormat format) {
  OnAppeared(format);
  auto& shown = manager->SlotOf(format).shown;
  if (std::exchange(shown.isSeen, true)) return;  // some networks report it twice
  shown.since = base::Uptime();
  MorvikAds::Statistics(format).AddShown();
  const AdReport report = ReportOfShown(AdMoment::Impression, format);
  AdEvents::Reported.Raise(ReportOfShown(AdMoment::Shown, format));
  AdEvents::Reported.Raise(report);
  TrackShown(format, "shown");
  if (!report.ad.revenue || !manager) return;
  AnalyticsManager::TrackAdRevenue(manager->SlotOf(format).shown.placement, *report.ad.revenue);
  const Vendors& vendors = StartState::Get().vendors;
  const auto& attribution = vendors.attribution;
  if (attribution && vendors.MayShareUsage())
    StartState::SendSafely([&] { attribution->TrackAdRevenue(*report.ad.revenue, "USD", ""); });
}

// `how` is Closed or ShowFailed.
void OnEnded(AdMoment how, AdFormat format, bool done) {
  manager->SlotOf(format).shown.isClosed = how == AdMoment::Closed;
  AdReport report = ReportOfShown(how, format);
  report.durationMs = static_cast<int>(std::lround((base::Uptime() - manager->SlotOf(format).shown.since) * 1000));
  report.wasRewarded = done && format == AdFormat::RewardedVideo;
  AdEvents::Reported.Raise(report);
  if (!manager) return;  // a subscriber has ended the SDK
  const bool neverCame = how == AdMoment::ShowFailed && !manager->SlotOf(format).shown.isSeen;
  KeepLoaded(format);
  if (neverCame && format == AdFormat::RewardedVideo) TrackShown(format, "failed");
}

int Owed() { return engine::Preferences::GetInt(owedKey); }
// Rewards under way do not count: two quick taps must not both use the same owed reward.
bool HasOwed() { return Owed() > manager->owedUnderWay; }

// Call when an owed reward is given, or when the video for which it was owed has closed. Saved in the same frame as the
// reward.
void SettleOwed() {
  if (manager) --manager->owedUnderWay;
  engine::Preferences::Set(owedKey, std::max(Owed() - 1, 0));
}

// Call when the player has watched an open video long enough. The network reports the reward only when the advert
// closes, and the phone may end the game before that: the next reward then needs no video.
void OweOpenVideo(const std::string& placement) {
  if (std::exchange(manager->isOpenVideoOwed, true)) return;
  base::LogInfo("Rewarded video '{}': still open. If the game ends now, the next reward needs no video", placement);
  ++manager->owedUnderWay;
  engine::Preferences::Set(owedKey, Owed() + 1);
}

void Uncover() {
  if (AdScreen::Current) AdScreen::Current->HideWaiting();
}

// Gives an advert up that does not appear, or has gone without a report of its end. Also shows the cover below a long
// advert: if the network has forgotten to report the end, the player sees the cover, and can go on. Time in which the
// game does not run is not counted, since an advert may cover the game. The game's own rests count.
base::Routine GiveUpLater(AdFormat format, bool isRewarded, std::function<void()> giveUp) {
  using engine::Clock;
  double patience = isRewarded ? videoPatience : interstitialPatience;
  bool isCovered = false;
  double lastFrame = Clock::ForegroundTime();
  for (double waited = 0, watched = 0; waited < patience;) {
    co_await base::NextFrame();
    const double passed = Clock::ForegroundTime() - std::exchange(lastFrame, Clock::ForegroundTime());
    const auto& shown = manager->SlotOf(format).shown;
    if (shown.appeared) patience = interstitialPatience;  // after the advert, only its end is still to be reported
    const double seconds = std::min(passed, Clock::HasRested() ? longestRest : longestFrame);
    waited = shown.coversGame ? 0 : waited + seconds;
    watched = shown.coversGame ? watched + seconds : 0;
    if (isRewarded && watched >= usualVideo) OweOpenVideo(shown.placement);
    const bool needsCover = watched >= longAdvert || (isRewarded && waited >= untilCover);
    if (std::exchange(isCovered, needsCover) == needsCover) continue;
    if (!needsCover) {
      Uncover();
    } else if (AdScreen::Current) {
      AdScreen::Current->ShowWaiting(giveUp);
    }
  }
  giveUp();
}

void CountWatched(const std::string& placement) {
  if (manager) manager->conditions.OnRewardedVideoCompleted();
  AnalyticsStorageHelper::Instance().IncreaseRewardedWatchedPerGame();
  MorvikAds::Statistics(AdFormat::RewardedVideo).AddWatched();
  AnalyticsManager::TrackAd("rv_watched", placement);
}

// The player was refused the reward of this video, so the next wanted video counts as paid.
void OnWatchedLate(const std::string& placement) {
  base::LogInfo("Rewarded video '{}': watched too late for its reward, so the next reward needs no video", placement);
  CountWatched(placement);
  engine::Preferences::Set(owedKey, Owed() + 1);
  MorvikAds::RewardedVideo::AvailabilityChanged().Raise(true);
  if (AdScreen::Current) AdScreen::Current->ShowOwed();
}

// Calls `closed` once, whatever the provider does. Gives at most one reward.
void ShowAdvert(AdFormat format, bool isRewarded, const std::string& placement, std::function<void(bool)> closed) {
  const auto waiting = std::make_shared<base::RoutineHandle>();
  const auto once = std::make_shared<std::function<void(bool)>>(std::move(closed));
  const auto isPaid = std::make_shared<bool>(false);
  const auto end = [format, isRewarded, placement, waiting, once, isPaid](AdMoment how, bool done) {
    const auto call = std::exchange(*once, nullptr);
    // Some networks report the end twice.
    if (done && std::exchange(*isPaid, true)) return;
    if (!call) {  // shown too late; still delays the next interstitial
      if (manager && done && format == AdFormat::Interstitial) manager->conditions.OnInterstitialShown();
      const bool isNews = manager && how == AdMoment::Closed && !manager->SlotOf(format).shown.isClosed;
      if (isNews) OnEnded(how, format, done);
      if (done && isRewarded) OnWatchedLate(placement);
      return;
    }
    waiting->Stop();
    if (manager) {
      manager->SlotOf(format).shown.isAwaited = false;
      manager->videosUnderWay -= isRewarded;
      if (isRewarded && std::exchange(manager->isOpenVideoOwed, false)) SettleOwed();
      SetCover(format, false);
    }
    Uncover();
    if (manager) OnEnded(how, format, done);
    const char* const missed = isRewarded ? "not watched, no reward" : "not watched";
    base::LogInfo("{} '{}': {}", isRewarded ? "Rewarded video" : "Interstitial", placement, done ? "watched" : missed);
    call(done);
  };
  Slot& slot = manager->SlotOf(format);
  slot.nextTry.Stop();  // OnEnded loads the next advert
  const auto close = [format, end, id = slot.impressionId](bool done) {
    const bool isLatest = manager && manager->SlotOf(format).shown.impressionId == id;
    const bool wasSeen = done || (isLatest && manager->SlotOf(format).shown.isSeen);
    end(wasSeen ? AdMoment::Closed : AdMoment::ShowFailed, done);
  };
  slot.shown = {slot.impressionId, InfoOf(format), base::Uptime(), placement};
  slot.shown.isAwaited = true;
  const auto giveUp = [end] { end(AdMoment::ShowFailed, false); };
  manager->videosUnderWay += isRewarded;
  const bool wasAvailable = MorvikAds::RewardedVideo::IsAvailable();
  *waiting = base::Routines::Start(GiveUpLater(format, isRewarded, giveUp), &*manager);
  // False if the advert has expired since the check.
  const bool isShown = Ask([&](AdProvider& ads) { return ads.Show(format, placement, base::FromAnyThread(close)); });
  if (wasAvailable) TellIfGone();
  if (isShown) return;
  end(AdMoment::ShowFailed, false);
}

void WhenReady(std::function<void()> call) {
  if (manager) {
    call();
  } else {
    earlyCalls.Add(std::move(call));
  }
}

const char* ReplacementReason() {
  const auto cpm = [](AdFormat format) { return IsReady(format) ? InfoOf(format).revenue.value_or(0) : 0; };
  if (!IsReady(AdFormat::Interstitial)) return nullptr;
  if (MorvikAds::Debug::forceInterstitialAsRewarded) return "debug_force_fs_instead_of_rv";
  const auto rules = RemoteTuning::Item<AdFrequencyConfiguration>();
  if (rules.enableReplaceRewardedIfNotLoaded && !IsReady(AdFormat::RewardedVideo)) return "rv_not_loaded";
  const bool earnsMore = cpm(AdFormat::Interstitial) > cpm(AdFormat::RewardedVideo);
  return rules.enableReplaceRewardedIfInterstitialCpmHigher && earnsMore ? "fs_higher_cpm" : nullptr;
}
}  // namespace

void MorvikAds::Preload() {
  OnMediationNameChanged.Raise(base::ToLower(base::NameOf(RemoteTuning::Item<AdMediationConfiguration>().mediation)));
}

void MorvikAds::Initialize(std::unique_ptr<AdProvider> provider, bool consent) {
  manager.emplace();
  manager->provider = std::move(provider);
  AdProvider& ads = *manager->provider;
  ads.BannerClicked.Add([] {
    AnalyticsManager::TrackAd("banner_click", "");
    Banner::Clicked().Raise();
  });
  ads.Loaded.Add(OnLoaded);
  ads.LoadFailed.Add(OnLoadFailed);
  ads.Appeared.Add(OnAppeared);
  ads.Impression.Add(OnImpression);
  ads.Clicked.Add([](AdFormat format) {
    AdEvents::Reported.Raise(ReportOfShown(AdMoment::Clicked, format));
    TrackShown(format, "click");
  });
  ads.Reviewed.Add([](AdFormat format, const std::string& creative) {
    AdReport report = ReportOfShown(AdMoment::Reviewed, format);
    report.reviewCreativeId = creative;
    AdEvents::Reported.Raise(report);
    TrackShown(format, "ad_review");
  });
  ads.Incident.Add([](AdFormat format, const std::string& reasons, const std::string& application) {
    AdEvents::IncidentReported.Raise({format, manager->SlotOf(format).shown.impressionId, reasons, application});
  });
  try {
    ads.Initialize(consent);
  } catch (...) {
    manager.reset();  // not used if its start failed
    throw;
  }
  for (const AdFormat format : {AdFormat::Interstitial, AdFormat::RewardedVideo}) KeepLoaded(format);
  std::exchange(earlyCalls, {}).Raise();
}

const AdStatistics& MorvikAds::Statistics(AdFormat format) {
  const auto stored = [](const char* key) { return std::make_shared<StoredAdCounter>(key); };
  static const AdStatistics interstitials(stored("MorvikTevla.Interstitial.Count"), nullptr);
  static const AdStatistics videos(stored("MorvikTevla.RewardedVideo.Count"),
                                   stored("MorvikTevla.RewardedVideo.Watched"));
  return format == AdFormat::Interstitial ? interstitials : videos;
}

void MorvikAds::ChangeConsent(bool consent) {
  if (manager) manager->provider->ChangeConsent(consent);
}

void MorvikAds::Close() {
  const bool wasCovered = CoversGame();
  if (manager) Uncover();
  manager.reset();
  earlyCalls = {};
  OnMediationNameChanged = {};
  Banner::Clicked() = {};
  RewardedVideo::AvailabilityChanged() = {};
  if (wasCovered) CoverChanged.Raise(false);
}

bool MorvikAds::IsShowing() { return manager && (manager->interstitialShowing || manager->videosUnderWay > 0); }
bool MorvikAds::CoversGame() {
  return manager && std::ranges::any_of(manager->slots, [](const Slot& slot) { return slot.shown.coversGame; });
}
void MorvikAds::OnGameTouched() {
  for (const AdFormat format : {AdFormat::Interstitial, AdFormat::RewardedVideo}) {
    if (!manager) return;
    const auto& shown = manager->SlotOf(format).shown;
    if (shown.coversGame && base::Uptime() - *shown.appeared > appearance) SetCover(format, false);
  }
}

void MorvikAds::CountGame() {
  if (manager) manager->conditions.OnGamePlayed();
}

void MorvikAds::Banner::Show(std::function<void(bool)> shown) {
  WhenReady([shown = std::move(shown)] {
    const bool displayed = Ask([](AdProvider& ads) { return ads.ShowBanner(); });
    if (displayed) AnalyticsManager::TrackAd("banner_shown", "");
    if (shown) shown(displayed);
  });
}
void MorvikAds::Banner::Hide() {
  WhenReady([] { Ask([](AdProvider& ads) { ads.HideBanner(); }); });
}
base::Event<>& MorvikAds::Banner::Clicked() {
  static base::Event<> clicked;
  return clicked;
}

static void ShowInterstitial(std::function<void(bool)> completed, bool isRewarded, bool ignoreConditions,
                             const std::string& placement) {
  const auto refuse = [&](const char* reason) {
    base::LogWarning("{}", reason);
    completed(false);
  };
  if (!manager) return completed(false);
  if (manager->interstitialShowing)
    return refuse("An interstitial from this adapter is already showing. Interstitial not shown");
  if (!MorvikAds::Interstitial::IsLoaded())
    return refuse("Interstitial is not initialized or disabled. Interstitial not shown");
  if (!ignoreConditions && !MorvikAds::Interstitial::AreDisplayConditionsMet()) {
    return refuse("Interstitial display conditions not met. Interstitial not shown");
  }
  manager->interstitialShowing = true;
  AnalyticsManager::TrackAd("fs_trigger", placement);
  if (!manager) return completed(false);  // a subscriber has ended the SDK
  ShowAdvert(AdFormat::Interstitial, isRewarded, placement, [completed = std::move(completed), placement](bool shown) {
    if (manager) {
      manager->interstitialShowing = false;
      if (shown) manager->conditions.OnInterstitialShown();
    }
    AnalyticsManager::TrackAd(shown ? "fs_watched" : "fs_failed", placement);
    completed(shown);
  });
}
void MorvikAds::Interstitial::Show(std::function<void(bool)> completed, bool ignoreConditions,
                                   const std::string& placement) {
  ShowInterstitial(std::move(completed), false, ignoreConditions, placement);
}
bool MorvikAds::Interstitial::IsLoaded() { return IsReady(AdFormat::Interstitial); }
bool MorvikAds::Interstitial::AreDisplayConditionsMet(bool logs) {
  return manager && manager->conditions.AreInterstitialConditionsMet(logs);
}

int MorvikAds::Interstitial::CountSinceInstall() { return Statistics(AdFormat::Interstitial).Shown(); }

void MorvikAds::RewardedVideo::Load() {
  const bool wasAvailable = IsAvailable();
  sdk::Load(AdFormat::RewardedVideo);
  if (wasAvailable) TellIfGone();
}
void MorvikAds::RewardedVideo::Show(std::function<void(bool)> completed, const std::string& placement) {
  if (!manager) return completed(false);
  if (Debug::skipRewardedVideos) {
    base::LogWarning("Rewarded video skipped by debug flag. Reward granted");
    return completed(true);
  }
  if (HasOwed()) {
    base::LogInfo("The player watched an earlier video without a reward. Reward granted");
    ++manager->videosUnderWay;
    ++manager->owedUnderWay;
    // posted: as with a video, `completed` is never called within this call
    base::MainThread::Post([completed = std::move(completed)] {
      if (manager) --manager->videosUnderWay;
      SettleOwed();
      completed(true);
    });
    TellIfGone();
    return;
  }
  if (const char* reason = ReplacementReason()) {
    base::LogInfo("Showing interstitial as rewarded: {}", reason);
    return ShowInterstitial(std::move(completed), true, true, placement);
  }
  if (!IsReady(AdFormat::RewardedVideo)) return completed(false);
  ShowAdvert(AdFormat::RewardedVideo, true, placement, [completed = std::move(completed), placement](bool watched) {
    if (watched) CountWatched(placement);
    completed(watched);
  });
}
bool MorvikAds::RewardedVideo::IsAvailable() {  // some callers ask in each frame, so cheap checks come first
  return manager && (Debug::skipRewardedVideos || IsReady(AdFormat::RewardedVideo) || HasOwed() || ReplacementReason());
}
bool MorvikAds::RewardedVideo::IsUnderWay() { return manager && manager->videosUnderWay > 0; }
void MorvikAds::RewardedVideo::ButtonShown(const std::string& placement) {
  WhenReady([placement] { AnalyticsManager::TrackAd("rv_trigger", placement); });
}
int MorvikAds::RewardedVideo::CountSinceInstall() { return Statistics(AdFormat::RewardedVideo).Shown(); }
base::Event<bool>& MorvikAds::RewardedVideo::AvailabilityChanged() {
  static base::Event<bool> changed;
  return changed;
}

}  // namespace sdk
