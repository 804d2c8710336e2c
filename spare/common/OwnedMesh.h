#pragma once
#include "engine/render/Mesh.h"
#include "game/common/Game.h"

namespace game {

// Destroys a mesh together with the object that shows it.
class OwnedMesh : public Component {
 public:
  Ref<Mesh> mesh;

 protected:
  void OnDestroyed() override {
    if (mesh) mesh->Destroy();
  }
};

}  // namespace game
