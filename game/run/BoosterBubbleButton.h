#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/run/BoostersManager.h"

namespace game {
class RVLoadingSprite;

// A booster to choose, with how many there are. An empty one offers a video, or says where to win it.
class BoosterBubbleButton : public Component {
 public:
  BoostersManager::BoosterType boosterType = BoostersManager::BoosterType::None;

  // All of these may be missing.
  Ref<Picture> picture;
  Ref<GameObject> rvIcon, lockIcon, tooltipObject;
  Ref<RVLoadingSprite> loading;  // in place of the rvIcon
  Ref<Label> counter;
  Ref<GameObject> counterBadge;

  bool tellsAtOnce = true;  // where to win it, and not only after a tap
  bool keepsLock = true;    // also on an empty one that a video fills

  void RefreshBoosterInformation();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnQuantityChanged();
  void OnVideoLoaded(bool isLoaded);  // an empty one that a video fills waits for it
  void OnBoosterButtonClicked(BoostersManager::BoosterType type);
  void ShowTooltip();

  Ref<BoostersManager> manager_;
  Playback tooltip_;
  bool isEmpty_ = false, hasVideo_ = false;
};

}  // namespace game
