#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Draws what several renderers show as one mesh. Each of them stays its own: who is hidden or destroyed is gone from
// the picture, who gets other colours, another material or another mesh shows them, and while the batch is not awake
// all show their own meshes. It ends with the last of them.
class StaticBatch : public Component {
 public:
  static bool CanTake(const Renderer& renderer);            // it is awake, and merged it looks the same
  void Merge(const std::vector<Ref<Renderer>>& renderers);  // once, of the same material

 private:
  struct Part {
    Ref<Renderer> renderer;
    Ref<Mesh> mesh = nullptr;  // its own, which it does not have while the batch shows it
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
