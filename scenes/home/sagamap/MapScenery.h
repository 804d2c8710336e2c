#pragma once
#include <array>

#include "engine/scene/Component.h"
#include "game/common/helpers/Orders.h"

namespace engine {
class Camera;
class GameObject;
class Label;
class Rect;
class Renderer;
class Transform;
}  // namespace engine

namespace scenes {

float MapHorizon(const engine::Camera& camera);  // the Z up to which the map is visible; clouds hide the rest

// Keeps islands, water and the clouds on the horizon in front of the main camera, wherever it is along the path.
class MapScenery : public engine::Component {
 public:
  base::Ref<engine::Rect> signs;  // parent of the numbers on the stones

 private:
  void OnCreated() override;
  void OnEnabled() override { Follow(); }
  void OnLateFrame() override { Follow(); }
  int LateOrder() const override { return game::LateMove::AfterCamera; }

  void Follow();
  void Show(int island, bool isFar, float horizon);
  void ShowStones(int firstLevel);

  struct Place {  // reused for one island after another
    base::Ref<engine::Renderer> land;
    int island = -1;
    bool isPassed = false;  // the player is on this island or beyond it
  };
  std::array<Place, 8> places_;
  float passed_ = 0;  // the player's progress, along Z
  base::Ref<engine::Renderer> harbour_;
  base::Ref<engine::Transform> water_, horizon_;
  struct Stone {  // stands for a level before the first level object of the map
    base::Ref<engine::GameObject> object;
    base::Ref<engine::Label> number;
  };
  std::array<Stone, 5> stones_;
  int firstLevel_ = 0;  // the level after these stones
};

}  // namespace scenes
