#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// The first platform of the bonus end in two looks: one that fades away, and one of pieces that can break.
class BonusEndFinishPlatformVariant : public Component {
 public:
  std::vector<Ref<GameObject>> legacyVisuals;
  Ref<GameObject> generatedVisual;

  void Select(bool useGenerated);
  Ref<Transform> GeneratedFragmentsRoot() const;

 private:
  bool generatedVisualPrepared_ = false;
};

}  // namespace game
