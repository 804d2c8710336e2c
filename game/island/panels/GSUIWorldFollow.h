#pragma once
#include <string>

#include "game/common/Game.h"

namespace game {

// Keeps its area over an object of the world, as seen by the main camera. When that object is inactive or destroyed,
// the area is deactivated. SetFollowObject activates the area again.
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
