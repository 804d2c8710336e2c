#include "debugger/pages/AdsPage.h"

#include "debugger/AdsDebugManager.h"
#include "debugger/DebuggerCanvas.h"
#include "debugger/Screen.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/ads/SimulatedAds.h"
#include "sdk/facade/MorvikTevla.h"

namespace debugger {
using sdk::MorvikAds;
using sdk::MorvikTevla;

namespace {
std::string YesNo(bool yes) { return yes ? "yes" : "no"; }

void AddSwitch(Screen& screen, const std::string& label, bool& value) {
  screen.Toggle(label, value, [&value](bool on) { value = on; }, [&value] { return value; });
}
}  // namespace

void AdsPage::SetupScreen(Screen& screen) {
  screen.Label("Interstitial is loaded", [] { return YesNo(MorvikTevla::IsInterstitialAvailable()); });
  screen.Label("Interstitial is due", [] { return YesNo(MorvikAds::Interstitial::AreDisplayConditionsMet(false)); });
  screen.Label("Rewarded video is loaded", [] { return YesNo(MorvikTevla::IsRewardedVideoAvailable()); });
  screen.Label("Shown since the installation", [] {
    const auto& videos = MorvikAds::Statistics(sdk::AdFormat::RewardedVideo);
    return Format("{} interstitials, {} videos ({} watched)", MorvikAds::Interstitial::CountSinceInstall(),
                  videos.Shown(), videos.Watched());
  });
  screen.Button("Show an interstitial", [] {
    DebuggerCanvas::Instance()->Close();
    MorvikTevla::ShowInterstitial([](bool) {}, true, "debug");
  });
  screen.Button("Show a rewarded video", [] {
    DebuggerCanvas::Instance()->Close();
    MorvikTevla::ShowRewardedVideo([](bool) {}, "debug");
  });
  screen.Separator(24);
  AddSwitch(screen, "Rewards without a video", MorvikAds::Debug::skipRewardedVideos);
  AddSwitch(screen, "Interstitials in place of videos", MorvikAds::Debug::forceInterstitialAsRewarded);
  AddSwitch(screen, "Adverts never answer", sdk::SimulatedAds::Debug::neverAnswers);
  AddSwitch(screen, "No adverts", sdk::SimulatedAds::Debug::hasNone);
  screen.Separator(24);
  using Badges = AdsDebugManager;
  screen.Toggle("Badge: interstitial is loaded", Badges::IsInterstitialAdStateBadgeEnabled(),
                Badges::SetInterstitialAdStateBadgeEnabled, Badges::IsInterstitialAdStateBadgeEnabled);
  screen.Toggle("Badge: rewarded video is loaded", Badges::IsRewardedVideoAdStateBadgeEnabled(),
                Badges::SetRewardedVideoAdStateBadgeEnabled, Badges::IsRewardedVideoAdStateBadgeEnabled);
}

}  // namespace debugger
