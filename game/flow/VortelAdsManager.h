#pragma once
#include <functional>
#include <string>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

// Shows adverts when the game wants one. Its callbacks always come.
class VortelAdsManager : public SingletonMB<VortelAdsManager> {
 public:
  void ShowInterstitial(std::function<void()> onComplete, const std::string& adTag) {
    sdk::MorvikTevla::ShowInterstitial([onComplete](bool) { onComplete(); }, false, adTag);
  }
  bool IsVideoReady() const { return sdk::MorvikTevla::IsRewardedVideoAvailable(); }
  void ShowVideo(std::function<void(bool watched)> onComplete, const std::string& placement) {
    sdk::MorvikTevla::ShowRewardedVideo(std::move(onComplete), placement);
  }
  void HideBanner() { sdk::MorvikTevla::HideBanner(); }
};

}  // namespace game
