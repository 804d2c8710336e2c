#include "game/tower/PlatformDestructionSystem.h"

#include <algorithm>
#include <vector>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/config/RunConfigs.h"
#include "game/flow/FSMManager.h"
#include "game/levels/LevelManager.h"
#include "game/meta/saga/SingularMissionsManager.h"
#include "game/tower/Base.h"
#include "game/tower/GamePlatformView.h"
#include "game/tower/PlatformMesh.h"
#include "game/tower/Tags.h"

namespace game {
namespace {

constexpr float shrinkSeconds = 0.15f;  // at the end

struct Piece {
  Ref<Transform> place;
  Ref<PlatformMesh> arc;
  Vec3 scale;
};

std::vector<std::vector<Piece>> MakeLists() {
  constexpr std::size_t breaksAtOnce = 12, piecesInRing = 48;
  std::vector<std::vector<Piece>> lists(breaksAtOnce);
  for (std::vector<Piece>& list : lists) list.reserve(piecesInRing);
  return lists;
}

// Those that no break uses at the moment. A running level takes no memory for them.
std::vector<std::vector<Piece>>& SpareLists() {
  static std::vector<std::vector<Piece>> lists = MakeLists();
  return lists;
}

class PieceList {
 public:
  PieceList() {
    if (SpareLists().empty()) return;
    pieces = std::move(SpareLists().back());
    SpareLists().pop_back();
  }
  ~PieceList() {
    pieces.clear();
    SpareLists().push_back(std::move(pieces));
  }
  PieceList(const PieceList&) = delete;
  PieceList& operator=(const PieceList&) = delete;
  std::vector<Piece> pieces;
};

void MakeUntouchable(Transform& place) {
  if (const Ref<MeshCollider> surface = place.Get<MeshCollider>(); surface && surface->IsAwake()) {
    surface->SetEnabled(false);
    place.Object().SetTag(tags::Untagged);
  }
  for (Transform* child : place.Children()) MakeUntouchable(*child);
}

void CollectFragments(Transform& place, std::vector<Piece>& pieces) {
  if (!place.Object().IsActiveInScene()) return;
  if (const Ref<PlatformMesh> arc = place.Get<PlatformMesh>()) pieces.push_back({place, arc, place.Scale()});
  for (Transform* child : place.Children()) CollectFragments(*child, pieces);
}

void CollectPieces(Transform& ring, std::vector<Piece>& pieces) {
  for (Transform* piece : ring.Children()) pieces.push_back({piece, piece->Get<PlatformMesh>(), piece->Scale()});
}

void Detach(const std::vector<Piece>& pieces) {
  const Ref<Base> tower = Base::Instance();
  for (const Piece& piece : pieces) {
    piece.place->Object().SetTag(tags::Untagged);
    piece.place->SetParent(nullptr, Transform::Keep::World);
    if (tower) tower->RegisterDetachedLevelObject(piece.place->Object());
  }
}

// The pieces of one ring on their way, from the moment they come off.
class Flight {
 public:
  Flight(GameObject& layer, Ref<Transform> fragmentsRoot, Ref<Camera> seenFrom)
      : root(fragmentsRoot),
        fromRoot(static_cast<bool>(fragmentsRoot)),
        camera(seenFrom),
        config(Config<PlatformDestructConfig>()),
        duration(std::clamp(config.Duration, 0.05f, 2.0f)) {
    std::vector<Piece>& pieces = list.pieces;
    MakeUntouchable(fromRoot ? *root : layer.Place());
    fromRoot ? CollectFragments(*root, pieces) : CollectPieces(layer.Place(), pieces);
    Detach(pieces);
    if (!camera || (fromRoot && !pieces.empty())) return;
    // What breaks without being a ring flies apart in the ordinary way.
    const Ref<GamePlatformView> view = layer.Get<GamePlatformView>();
    intoPicture = LevelManager::CurrentType() == LevelType::ASRM;
    toBothSides = view && view->platformType == PlatformType::Group;
  }

  bool IsOver() const { return time >= duration; }

  void Move(float seconds) {
    time += seconds;
    speed += seconds * Body::Gravity().y * config.DestructYForce;
    const float size = std::clamp((duration - time) / shrinkSeconds, 0.0f, 1.0f);
    const float spin = config.SpinMultiplier * seconds;
    const Rotation turn = Rotation::Euler(45 * spin, 90 * spin, 20 * spin);
    float side = -1;
    for (const Piece& piece : list.pieces) {
      side = -side;
      if (!piece.place) continue;
      const Vec3 out = WayOut(piece, side);
      piece.place->SetPosition(piece.place->Position() + Vec3{out.x, speed, out.z} * seconds);
      piece.place->SetLocalRotation(piece.place->LocalRotation() * turn);
      piece.place->SetScale(piece.scale * size);
    }
  }

  // Fragments go back to where they are used again.
  void Hide() {
    for (const Piece& piece : list.pieces) {
      if (!piece.place) continue;
      piece.place->SetScale(piece.scale);
      if (fromRoot && !root) {
        piece.place->Object().Destroy();
        continue;
      }
      if (fromRoot) piece.place->SetParent(root, Transform::Keep::World);
      piece.place->Object().SetActive(false);
    }
  }

 private:
  Vec3 WayOut(const Piece& piece, float side) const {
    if (camera && intoPicture) return camera->Place().Forward() * config.CameraFanOut;
    if (camera && toBothSides) return camera->Place().Right() * (config.CameraFanOut * side);
    return PlatformDestructionSystem::GetPlatformChunkForward(*piece.place, piece.arc, config.ChunkFanOut,
                                                              config.CameraFanOut);
  }

  PieceList list;
  Ref<Transform> root;  // of fragments that were cut before
  bool fromRoot;
  Ref<Camera> camera;
  PlatformDestructConfig config;
  float duration;
  bool intoPicture = false;  // in levels of that kind
  bool toBothSides = false;
  float time = 0, speed = 0;
};

}  // namespace

PlatformDestructionSystem::PlatformDestructionSystem(IPlatformDestructionSystemContext& ball) : player(ball) {
  SpareLists();
}

Vec3 PlatformDestructionSystem::GetPlatformChunkForward(Transform& piece, Ref<PlatformMesh> arc, float chunkFanOut,
                                                        float fallbackFanOut) {
  if (!arc) return piece.Forward() * fallbackFanOut;
  return Rotation::Yaw(arc->angle / 2) * piece.Right() * chunkFanOut;
}

Routine PlatformDestructionSystem::destroyLayerCoroutine(Ref<GameObject> layer, Ref<Transform> fragmentsRoot) {
  if (!layer) co_return;
  if (const Ref<FSMManager> phases = FSMManager::Instance(); phases && phases->CurrentPhase == GamePhase::GAME) {
    SingularMissionsManager::Report("BREAK_PLATFORMS", 1);
  }
  if (const Ref<Animator> animator = layer->Get<Animator>()) animator->SetEnabled(false);
  Flight flight(*layer, fragmentsRoot, player.m_camera());
  player.OnBreakPlatform();
  while (!flight.IsOver()) {
    flight.Move(Clock::SmoothedFrameTime());
    co_await NextFrame();
  }
  flight.Hide();
  if (layer) layer->SetActive(false);
}

void PlatformDestructionSystem::ForceDestroyVisual(GameObject& layer, Ref<Transform> fragmentsRoot) {
  player.StartRoutine(destroyLayerCoroutine(layer, fragmentsRoot));
}

}  // namespace game
