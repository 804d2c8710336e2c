#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// The first platform of the bonus end, in two versions. Select shows one of them and hides the other.
class BonusEndFinishPlatformVariant : public Component {
 public:
  std::vector<Ref<GameObject>> legacyVisuals;  // whole; fades away
  Ref<GameObject> generatedVisual;             // consists of pieces that can break; may be null

  void Select(bool useGenerated);
  Ref<Transform> GeneratedFragmentsRoot() const;

 private:
  bool generatedVisualPrepared_ = false;
};

}  // namespace game
