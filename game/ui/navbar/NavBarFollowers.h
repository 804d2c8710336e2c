#pragma once
#include "game/Game.h"

// What other parts of the interface carry to make room for the navigation bar. Each acts when it is enabled.
namespace game {

// Stands higher while a banner lies under the bar.
class NavBarBannerOffsetFollower : public Component {
 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void Apply(float offset);
  Vec2 defaultAnchoredPosition_;
};

// Stands so much higher as the bar, or a banner in its place, takes of the screen.
class StandsOnNavBar : public Component {
 private:
  void OnStart() override;
  void OnFrame() override;
  void Follow();
  Vec2 place_;
  float scale_ = 1;  // of its canvas, which a screen of another shape changes
};

class HideIfNavBar : public Component {
 public:
  Ref<GameObject> target;  // none: its own object

 private:
  void OnEnabled() override;
};

class ShowIfNavBar : public Component {
 public:
  Ref<GameObject> target;
  bool onlyIfNoSagaMap = false, onlyIfSagaMap = false;  // while he has not reached the map; once he has

 private:
  void OnEnabled() override;
};

enum class NavBarMoveType { rectPos = 0, pos = 1, localPos = 2, offset = 3 };

class MoveIfNavBar : public Component {
 public:
  NavBarMoveType moveType = NavBarMoveType::rectPos;
  bool forceWithNewSkinShop = false;    // without it nothing moves
  float newPosition[4] = {0, 0, 0, 0};  // of an offset: left, right, top, bottom

 private:
  void OnEnabled() override;
};

}  // namespace game
