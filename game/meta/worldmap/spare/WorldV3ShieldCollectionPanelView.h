#pragma once
#include <functional>
#include <vector>

#include "base/Curve.h"
#include "base/Event.h"
#include "base/Routine.h"
#include "game/Game.h"

namespace game {

// One shield, there or not.
class WorldV3ShieldHudView : public Component {
 public:
  Ref<Picture> shieldBackground, shieldFill;  // placed by the author

  void SetFilled(bool isFilled);
  Wait PlaySolidifyAnimation();
};

// The player's shields beside the map of the world, when the next one comes, and perhaps a button for one in return for
// a video.
class WorldV3ShieldCollectionPanelView : public Component {
 public:
  // ---- placed by the author ----
  Ref<Rect> shieldContainer;
  Ref<Button> shieldButton;
  Ref<Button> rvButton;  // or none, where no video brings a shield; then it needs no place to rest and no blocker
  std::vector<Ref<WorldV3ShieldHudView>> shieldViews;
  Ref<Group> newShieldContainer;  // while one can still be earned
  Ref<Label> countdownText;
  Ref<Rect> shieldAnimationCenterPosition;  // where an earned shield rests on its way
  Ref<Picture> rvButtonShield;
  Ref<GameObject> blocker;
  Curve pathEaseToCenter, pathEaseToHud, scaleEaseToHud;
  float shieldContainerHigh = 0, shieldContainerMid = 0;  // with and without the next one below them
  float posXIn = 0, posXOut = 0;                          // hidden and shown

  Event<> ShieldClick, RvClick;

  void Initialize();  // once; the others do it, too
  void SetEnabled(bool isEnabled);
  void SetShields(int shields, bool instantly);
  int Shields() const { return shields_; }
  Wait UpdateExpandCollapsedState(bool instantly);
  void ToggleShow(bool isShown, bool instantly);
  // One more flies to its place, from this picture or from that of the button.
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
  void OfferVideoAgain();  // where the shield came from, unless it was the last one

  int shields_ = 0;
  bool isInitialized_ = false, isExpanded_ = true;
  Vec3 rvButtonStartScale_;  // as its author placed it
  Ref<Picture> flying_;      // an earned shield on its way
  std::function<void()> reshowRvButton_;
};

}  // namespace game
