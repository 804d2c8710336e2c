#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Keeps its area over a thing of the world, seen by the main camera. When that sleeps or is gone it hides, and comes
// back with the next thing to follow.
class GSUIWorldFollow : public Component {
 public:
  std::string tag;
  Ref<GameObject> followObject;

  const std::string& GetTag() const { return tag; }
  void SetFollowObject(Ref<GameObject> object);
  static void PlaceOver(const Component& area, const GameObject& thing);

 private:
  void OnLateFrame() override;
  int LateOrder() const override;
};

}  // namespace game
