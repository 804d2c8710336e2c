#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Draws what several renderers show as one mesh. Each of them stays its own: who is hidden or destroyed is gone from
// the picture, and while the batch is not awake they show their own meshes. It ends with the last of them.
class StaticBatch : public Component {
 public:
  void Merge(const std::vector<Ref<Renderer>>& renderers);  // once, of the same material

 private:
  struct Part {
    Ref<Renderer> renderer;
    Ref<Mesh> mesh;
    bool isShown = false;
  };
  void OnLateFrame() override;
  void OnDisabled() override;
  void Refresh();

  std::vector<Part> parts_;
  Ref<Mesh> merged_;
};

}  // namespace game
