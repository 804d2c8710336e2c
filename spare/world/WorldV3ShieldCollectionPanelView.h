#pragma once
#include <functional>
#include <vector>

#include "base/Curve.h"
#include "base/Event.h"
#include "base/Routine.h"
#include "game/common/Game.h"

namespace game {

// One shield, full or empty.
class WorldV3ShieldHudView : public Component {
 public:
  Ref<Picture> shieldBackground, shieldFill;  // set in the scene

  void SetFilled(bool isFilled);
  Wait PlaySolidifyAnimation();
};

// The player's shields beside the map of the world, the time until the next shield, and an optional button for a shield
// in return for a video.
class WorldV3ShieldCollectionPanelView : public Component {
 public:
  // ---- set in the scene ----
  Ref<Rect> shieldContainer;
  Ref<Button> shieldButton;
  // Null: no shield for a video. `shieldAnimationCenterPosition` and `blocker` may then be null, too.
  Ref<Button> rvButton;
  std::vector<Ref<WorldV3ShieldHudView>> shieldViews;
  Ref<Group> newShieldContainer;  // shown while a shield is missing
  Ref<Label> countdownText;
  Ref<Rect> shieldAnimationCenterPosition;  // where a flying shield pauses
  Ref<Picture> rvButtonShield;
  Ref<GameObject> blocker;
  Curve pathEaseToCenter, pathEaseToHud, scaleEaseToHud;
  float shieldContainerHigh = 0, shieldContainerMid = 0;  // Y with and without `newShieldContainer`
  float posXIn = 0, posXOut = 0;                          // X of this panel: hidden, and visible

  Event<> ShieldClick, RvClick;

  void Initialize();  // optional: runs by itself when it is needed; later calls do nothing
  void SetEnabled(bool isEnabled);
  void SetShields(int shields, bool instantly);
  int Shields() const { return shields_; }
  Wait UpdateExpandCollapsedState(bool instantly);
  void ToggleShow(bool isShown, bool instantly);
  // Adds a shield that flies from `sourceShieldImage` to its place. Calls `hideRvButton` when the flight begins, and
  // `reshowRvButton` when it has ended, unless all shields are full. Without parameters, the shield flies from
  // `rvButtonShield`.
  void PlayAddShieldFromRv(Picture& sourceShieldImage, const std::function<void()>& hideRvButton,
                           std::function<void()> reshowRvButton);
  void PlayAddShieldFromRv() {
    if (rvButtonShield) PlayAddShieldFromRv(*rvButtonShield, {}, {});
  }

 private:
  void OnStart() override { Initialize(); }
  void OnFrame() override;
  void OnDisabled() override { LandAtOnce(); }
  void OfferVideo(bool instantly);
  void LandAtOnce();
  Routine AddShield(Ref<WorldV3ShieldHudView> target);
  void OfferVideoAgain();  // unless all shields are full

  int shields_ = 0;
  bool isInitialized_ = false, isExpanded_ = true;
  Vec3 rvButtonStartScale_;  // original scale
  Ref<Picture> flying_;      // the shield on its way
  std::function<void()> reshowRvButton_;
};

}  // namespace game
