#include "game/run/ball/PlatformDestructionSystem.h"

#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/Expected.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/RingBreak.h"

namespace game {

PlatformDestructionSystem::PlatformDestructionSystem(IPlatformDestructionSystemContext& ball) : player_(ball) {
  PrepareRingBreaks();
}

Vec3 PlatformDestructionSystem::GetPlatformChunkForward(const Transform& piece, const Ref<PlatformMesh>& arc,
                                                        float chunkFanOut, float fallbackFanOut) {
  return WayOfPiece(piece, arc ? arc->angle : noArc, chunkFanOut, fallbackFanOut);
}

static RingBreak::Way WayOf(const GameObject& ring) {
  if (LevelManager::CurrentType() == LevelType::ASRM) return RingBreak::Way::IntoPicture;
  const Ref<GamePlatformView> view = ring.Get<GamePlatformView>();
  return view && view->platformType == PlatformType::Group ? RingBreak::Way::ToBothSides : RingBreak::Way::Outward;
}

Routine PlatformDestructionSystem::destroyLayerCoroutine(Ref<GameObject> layer, Ref<Transform> fragmentsRoot) {
  if (!layer) co_return;
  if (const Ref<GamePlatformView> ring = layer->Get<GamePlatformView>()) {
    if (ring->isBroken && !fragmentsRoot) co_return;
    ring->isBroken = true;
  }
  if (const Ref<FSMManager> phases = Expected<FSMManager>(); phases && phases->CurrentPhase == GamePhase::GAME) {
    SingularMissionsManager::Report("BREAK_PLATFORMS", 1);
  }
  const Ref<Base> tower = Base::Instance();
  const bool isRing = !tower || layer != tower->startPlatform || tower->CountsStart();
  co_await BreakRing(layer, {.ball = player_.transform(),
                             .seenFrom = player_.m_camera(),
                             .smashed = player_.IsBurning(),
                             .way = WayOf(*layer),
                             .fragments = fragmentsRoot,
                             .cameOff = [this, isRing] {
                               if (isRing) player_.OnBreakPlatform();
                             }});
}

void PlatformDestructionSystem::ForceDestroyVisual(GameObject& layer, Ref<Transform> fragmentsRoot) {
  player_.StartRoutine(destroyLayerCoroutine(layer, fragmentsRoot));
}

}  // namespace game
