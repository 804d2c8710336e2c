#pragma once
#include "game/common/Game.h"

// Components that make room for the navigation bar. The first two follow its changes; the others act only when they are
// enabled.
namespace game {

// Moves its object up if the configuration has a banner below the bar.
class NavBarBannerOffsetFollower : public Component {
 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void Apply(float offset);
  Vec2 defaultAnchoredPosition_;
};

// Moves its object up by the height of the navigation bar, or of the banner in the first levels, which have no bar.
class StandsOnNavBar : public Component {
 private:
  void OnStart() override;
  void OnFrame() override;
  void Follow();
  Vec2 place_;
  float scale_ = 1;  // scale of its canvas, which depends on the screen's shape
};

// Always hides its target, even if there is no navigation bar.
class HideIfNavBar : public Component {
 public:
  Ref<GameObject> target;  // null: this object

 private:
  void OnEnabled() override;
};

class ShowIfNavBar : public Component {
 public:
  Ref<GameObject> target;                               // null: the component does nothing
  bool onlyIfNoSagaMap = false, onlyIfSagaMap = false;  // only before the player has reached the map; only after that

 private:
  void OnEnabled() override;
};

enum class NavBarMoveType { rectPos = 0, pos = 1, localPos = 2, offset = 3 };

class MoveIfNavBar : public Component {
 public:
  NavBarMoveType moveType = NavBarMoveType::rectPos;
  bool forceWithNewSkinShop = false;    // must be true: otherwise nothing moves
  float newPosition[4] = {0, 0, 0, 0};  // for `offset`: left, right, top, bottom

 private:
  void OnEnabled() override;
};

}  // namespace game
