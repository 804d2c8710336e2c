#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// Draws the meshes of several renderers as one mesh. The renderers must not move, except together with the batch. A
// hidden or destroyed renderer disappears. A renderer that gets other colours, another material or another mesh leaves
// the batch and draws itself. While the batch is inactive, all renderers draw themselves. The batch is destroyed
// together with its last renderer.
class StaticBatch : public Component {
 public:
  // True if the renderer is active and would look the same after merging.
  static bool CanTake(const Renderer& renderer);
  void Merge(const std::vector<Ref<Renderer>>& renderers);  // call once, with renderers of the same material

 private:
  struct Part {
    Ref<Renderer> renderer;
    Ref<Mesh> mesh = nullptr;  // the renderer's own mesh; the renderer does not have it while the batch draws it
    bool isShown = false;
  };
  void OnLateFrame() override;
  void OnDisabled() override;
  bool Takes(const Part& part) const;
  static void GiveBack(Part& part);
  void Refresh();

  std::vector<Part> parts_;
  Ref<Material> material_;
  Ref<Mesh> merged_;
};

}  // namespace game
