#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Keeps its area over an object of the world, as seen by the main camera. Hides when the object is inactive or
// destroyed, until SetFollowObject.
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
