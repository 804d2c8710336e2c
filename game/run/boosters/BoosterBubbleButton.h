#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/run/boosters/BoostersManager.h"

namespace game {
class RVLoadingSprite;

// A booster to choose, with the number that the player has. If the player has none, the button offers a video or says
// where to win the booster. In a level in which the booster cannot help, the button is disabled.
class BoosterBubbleButton : public Component {
 public:
  BoostersManager::BoosterType boosterType = BoostersManager::BoosterType::None;

  // All of these may be null.
  Ref<Picture> picture;
  Ref<GameObject> rvIcon, lockIcon, tooltipObject;
  Ref<RVLoadingSprite> loading;  // replaces rvIcon while a video loads
  Ref<Label> counter;
  Ref<GameObject> counterBadge;

  bool tellsAtOnce = true;  // shows where to win the booster at once; false: only after a tap
  bool keepsLock = true;    // shows the lock even if a video can give the booster

  void RefreshBoosterInformation();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnQuantityChanged();
  void OnVideoLoaded(bool isLoaded);  // disables a button that needs a video while none is loaded
  void OnBoosterButtonClicked(BoostersManager::BoosterType type);
  void ShowTooltip();

  Ref<BoostersManager> manager_;
  Playback tooltip_;
  bool isEmpty_ = false, hasVideo_ = false, isUseful_ = true;
};

}  // namespace game
