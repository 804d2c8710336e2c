#pragma once
#include <array>

#include "engine/scene/Component.h"
#include "game/kits/Orders.h"

namespace engine {
class Camera;
class GameObject;
class Label;
class Rect;
class Renderer;
class Transform;
}  // namespace engine

namespace scenes {

float MapHorizon(const engine::Camera& camera);  // how far along Z the map is seen; clouds hide the rest

// Keeps islands, water and the clouds on the horizon in front of the main camera, however far it goes along the path.
class MapScenery : public engine::Component {
 public:
  base::Ref<engine::Rect> signs;  // where the numbers of its stones are written

 private:
  void OnCreated() override;
  void OnEnabled() override { Follow(); }
  void OnLateFrame() override { Follow(); }
  int LateOrder() const override { return game::LateMove::AfterCamera; }

  void Follow();
  void Show(int island, bool isFar, float horizon);
  void ShowStones(int firstLevel);

  struct Place {  // takes one island after the other
    base::Ref<engine::Renderer> land;
    int island = -1;
    bool isPassed = false;  // the player is on it, or further on
  };
  std::array<Place, 8> places_;
  float passed_ = 0;  // how far the player has come, along Z
  base::Ref<engine::Renderer> harbour_;
  base::Ref<engine::Transform> water_, horizon_;
  struct Stone {  // of a level so far behind that the map has none for it
    base::Ref<engine::GameObject> object;
    base::Ref<engine::Label> number;
  };
  std::array<Stone, 5> stones_;
  int firstLevel_ = 0;  // in front of these stones
};

}  // namespace scenes
