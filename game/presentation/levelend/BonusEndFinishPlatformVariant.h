#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// The first platform of the bonus end in two versions: one fades away, the other consists of pieces that can break.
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
