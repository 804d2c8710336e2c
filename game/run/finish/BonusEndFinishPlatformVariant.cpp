/*
 * Switches the first platform between its whole look and one made of breakable pieces, and gives
 * callers the root of those pieces, or null if there is no generated visual.
 */
#include "game/run/finish/BonusEndFinishPlatformVariant.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/Objects.h"
#include "game/parts/meshes/PlatformMesh.h"

namespace game {

void BonusEndFinishPlatformVariant::Select(bool useGenerated) {
  SetActiveAll(legacyVisuals, !useGenerated);
  if (!generatedVisual) return;
  generatedVisual->SetActive(useGenerated);
  // The meshes are built once, when the pieces are first shown; later calls only switch
  // visibility.
  if (!useGenerated || generatedVisualPrepared_) return;
  generatedVisualPrepared_ = true;
  for (const Ref<PlatformMesh>& piece : generatedVisual->FindAllBelow<PlatformMesh>()) piece->UpdateMesh();
}

Ref<Transform> BonusEndFinishPlatformVariant::GeneratedFragmentsRoot() const {
  return generatedVisual ? Ref<Transform>(generatedVisual->Place()) : nullptr;
}

}  // namespace game
