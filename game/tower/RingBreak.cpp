#include "game/tower/RingBreak.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Tween.h"
#include "game/config/TowerConfigs.h"
#include "game/levels/rings/Tags.h"
#include "game/tower/Base.h"
#include "game/tower/PlatformGlassReaction.h"
#include "game/tower/RingDebris.h"
#include "game/tower/mesh/PlatformMesh.h"
#include "game/tower/mesh/PlatformShape.h"

namespace game {
namespace {

constexpr float shrinkSeconds = 0.15f;  // at the end
constexpr float hidingSpeed = 8;        // parts of their size a second
constexpr float ringMiddle = 9.2f;      // from the axis
constexpr int cubesPerWedge = 4;
constexpr float wedgeAngle = 30;  // longer pieces fall into such

struct Piece {
  Ref<Transform> place;
  Ref<PlatformMesh> arc;
  Vec3 scale = {1, 1, 1};
  float angle = noArc;            // of what is drawn
  Ref<Mesh> whole = nullptr;      // what it showed before it fell into wedges
  Ref<Renderer> wedge = nullptr;  // one that was lent for the break
  Vec3 way = {};                  // level, units per second
  float side = 1;                 // neighbours have opposite ones
  float room = 1;                 // less: it makes itself small to keep the ball in view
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
    for (const Piece& piece : pieces) {
      if (piece.wedge && RingDebris::Instance()) RingDebris::Instance()->Return(*piece.wedge);
      if (piece.whole && piece.arc && piece.arc->meshFilter) piece.arc->meshFilter->SetMesh(piece.whole);
    }
    pieces.clear();
    SpareLists().push_back(std::move(pieces));
  }
  PieceList(const PieceList&) = delete;
  PieceList& operator=(const PieceList&) = delete;
  std::vector<Piece> pieces;
};

void MakeUntouchable(Transform& place) {
  if (const Ref<MeshCollider> surface = place.Get<MeshCollider>(); surface && place.Object().IsActiveInScene()) {
    surface->SetEnabled(false);
    place.Object().SetTag(tags::Untagged);
  }
  for (Transform* child : place.Children()) MakeUntouchable(*child);
}

Piece PieceAt(Transform& place, Ref<PlatformMesh> arc) {
  return {.place = place, .arc = arc, .angle = arc ? arc->angle : noArc};
}

void CollectFragments(Transform& place, std::vector<Piece>& pieces) {
  if (!place.Object().IsActiveInScene()) return;
  if (const Ref<PlatformMesh> arc = place.Get<PlatformMesh>()) pieces.push_back(PieceAt(place, arc));
  for (Transform* child : place.Children()) CollectFragments(*child, pieces);
}

// Glass that shatters leaves the ring by itself.
void CollectPieces(Transform& ring, std::vector<Piece>& pieces) {
  for (Transform* piece : ring.Children()) {
    const Ref<PlatformGlassReaction> glass = piece->Get<PlatformGlassReaction>();
    if (!glass || !glass->IsBroken()) pieces.push_back(PieceAt(*piece, piece->Get<PlatformMesh>()));
  }
}

void Detach(std::vector<Piece>& pieces) {
  const Ref<Base> tower = Base::Instance();
  for (Piece& piece : pieces) {
    piece.place->Object().SetTag(tags::Untagged);
    piece.place->SetParent(nullptr, Transform::Keep::World);
    piece.scale = piece.place->Scale();  // also that of its ring
    if (tower) tower->RegisterDetachedLevelObject(piece.place->Object());
  }
}

bool CarriesSomething(const Transform& piece) {
  return std::any_of(piece.Children().begin(), piece.Children().end(), [](const Transform* child) {
    return child->Object().IsActive() && (child->Get<Renderer>() || !child->Children().empty());
  });
}

// Shows the first wedge in place of the whole piece, and the others beside it.
void FallIntoWedges(std::vector<Piece>& pieces, std::size_t index) {
  const Piece whole = pieces[index];
  const int count = static_cast<int>(whole.angle / wedgeAngle);
  PlatformMesh::CachedMeshes meshes;
  if (count < 2 || whole.angle != wedgeAngle * static_cast<float>(count)) return;
  if (!whole.arc->meshFilter || !whole.arc->shape || CarriesSomething(*whole.place)) return;
  if (whole.arc->HasOverrides()) return;  // the shared wedges look otherwise
  if (!PlatformMesh::TryGetCachedMeshesForAngle(*whole.arc->shape, wedgeAngle, meshes)) return;
  if (RingDebris::Instance()->WedgesLeft() < count - 1) return;
  Renderer& look = *whole.arc->meshFilter;
  for (int i = 1; i < count; ++i) {
    Renderer& wedge = RingDebris::Instance()->TakeWedge();
    wedge.SetMesh(meshes.visual);
    wedge.SetMaterial(look.SharedMaterial());
    wedge.overrides = look.overrides;
    Transform& place = wedge.Place();
    place.SetPosition(whole.place->Position());
    place.SetRotation(whole.place->Rotation() * Rotation::Yaw(wedgeAngle * static_cast<float>(i)));
    place.SetScale(whole.scale);
    pieces.push_back({.place = place, .arc = whole.arc, .scale = whole.scale, .angle = wedgeAngle, .wedge = wedge});
  }
  pieces[index].whole = look.ShownMesh();
  pieces[index].angle = wedgeAngle;
  look.SetMesh(meshes.visual);
}

// Nothing flies into the player's face: what comes toward the camera gives way to the nearer side.
Vec3 PastCamera(Vec3 way, Vec3 toCamera) {
  constexpr float leastAngle = 0.9f, halfTurn = 3.14159265f;
  const Vec3 front = Vec3{toCamera.x, 0, toCamera.z}.Normalized(), side = Cross(Vec3::Up, front);
  const float angle = std::atan2(Dot(way, side), Dot(way, front));
  const float bent = std::copysign(leastAngle + std::abs(angle) * (1 - leastAngle / halfTurn), angle);
  return (front * std::cos(bent) + side * std::sin(bent)) * way.Length();
}

// 0 when a point hides the ball from the camera, 1 when it is well out of the way.
float RoomBeside(Vec3 point, Vec3 ball, Vec3 eye) {
  constexpr float hidden = 3, free = 6.5f;  // half a piece and the ball
  const Vec3 sight = (eye - ball).Normalized(), way = point - ball;
  const float near = Dot(way, sight);
  if (near < 0) return 1;
  return std::clamp(((way - sight * near).Length() - hidden) / (free - hidden), 0.0f, 1.0f);
}

// Of what is drawn: the origin of an arc lies on the axis of the tower.
Vec3 MiddleOf(const Piece& piece) {
  if (!piece.arc || !piece.arc->shape) return {};
  return Rotation::Yaw(piece.angle / 2) * Vec3::Right * piece.arc->circleRadius.Value();
}

// Turns round a point of the piece, and says where it is now.
Vec3 Fly(const Piece& piece, Vec3 center, Vec3 step, const Rotation& turn, float size) {
  const Vec3 before = piece.place->ToWorld(center);
  piece.place->SetLocalRotation(piece.place->LocalRotation() * turn);
  piece.place->SetScale(piece.scale * size);
  piece.place->SetPosition(piece.place->Position() + before + step - piece.place->ToWorld(center));
  return before + step;
}

// The pieces of one ring on their way, from the moment they come off.
class Flight {
 public:
  Flight(GameObject& ring, const RingBreak& wanted)
      : how_(wanted),
        fromRoot_(static_cast<bool>(wanted.fragments)),
        config_(Config<PlatformDestructConfig>()),
        style_(RingDebris::CurrentStyle()),
        duration_(std::clamp(config_.Duration * (how_.smashed ? 1.0f : style_.passedFactor), 0.05f, 2.0f)),
        speed_(how_.smashed ? style_.smashUpSpeed : 0) {
    std::vector<Piece>& pieces = list_.pieces;
    MakeUntouchable(fromRoot_ ? *how_.fragments : ring.Place());
    fromRoot_ ? CollectFragments(*how_.fragments, pieces) : CollectPieces(ring.Place(), pieces);
    Detach(pieces);
    const bool wouldHideBall = style_.clearsView && how_.way == RingBreak::Way::ToBothSides;
    if (!how_.seenFrom || wouldHideBall || (fromRoot_ && !pieces.empty())) how_.way = RingBreak::Way::Outward;
    const std::size_t count = pieces.size();
    for (std::size_t i = 0; i < count && RingDebris::Instance() && how_.way == RingBreak::Way::Outward; ++i) {
      if (pieces[i].arc) FallIntoWedges(pieces, i);
    }
    if (how_.smashed && RingDebris::Instance()) RingDebris::Instance()->Sparkle(ring.Place().Position());
    float side = 1;
    for (Piece& piece : pieces) {
      piece.side = side;
      piece.way = WayOut(piece);
      side = -side;
      if (how_.smashed) ThrowCubes(piece);
    }
  }

  bool IsOver() const { return time_ >= duration_; }

  void Move(float seconds) {
    time_ += seconds;
    speed_ += seconds * Body::Gravity().y * config_.DestructYForce;
    const float spin = config_.SpinMultiplier * seconds;
    const Rotation turn = Rotation::Euler(45 * spin, 90 * spin, 20 * spin);
    for (Piece& piece : list_.pieces) {
      if (!piece.place) continue;
      if (style_.clearsView) {
        MoveOutOfView(piece, seconds, turn);
      } else {
        piece.way = WayOut(piece);  // the way turns with the piece
        Fly(piece, {}, StepOf(piece, seconds), turn, 1);
      }
    }
  }

  // Fragments go back to where they are used again.
  void Hide() {
    for (const Piece& piece : list_.pieces) {
      if (!piece.place || piece.wedge) continue;
      piece.place->SetScale(piece.scale);
      if (fromRoot_ && !how_.fragments) {
        piece.place->Object().Destroy();
        continue;
      }
      if (fromRoot_) piece.place->SetParent(how_.fragments, Transform::Keep::World);
      piece.place->Object().SetActive(false);
    }
  }

 private:
  Vec3 StepOf(const Piece& piece, float seconds) const { return Vec3{piece.way.x, speed_, piece.way.z} * seconds; }

  // With `Style::clearsView`: the piece turns on the spot and shrinks, at once while it hides the ball from the camera.
  void MoveOutOfView(Piece& piece, float seconds, const Rotation& turn) {
    const float left = std::clamp((duration_ - time_) / (how_.smashed ? shrinkSeconds : duration_), 0.0f, 1.0f);
    const Vec3 middle = Fly(piece, MiddleOf(piece), StepOf(piece, seconds), turn, left * piece.room);
    if (!how_.seenFrom || !how_.ball) return;
    const float room = RoomBeside(middle, how_.ball->Position(), how_.seenFrom->Place().Position());
    piece.room = std::min(piece.room, std::max(room, piece.room - seconds * hidingSpeed));
  }

  Vec3 WayOut(const Piece& piece) const {
    if (how_.way == RingBreak::Way::IntoPicture) return how_.seenFrom->Place().Forward() * config_.CameraFanOut;
    if (how_.way == RingBreak::Way::ToBothSides)
      return how_.seenFrom->Place().Right() * (config_.CameraFanOut * piece.side);
    const Vec3 out = WayOfPiece(*piece.place, piece.angle, config_.ChunkFanOut, config_.CameraFanOut) *
                     (how_.smashed ? 1.0f : style_.passedFactor);
    if (!style_.clearsView || !how_.seenFrom || !piece.arc) return out;
    return PastCamera(out, how_.seenFrom->Place().Position() - piece.place->Position());
  }

  static void ThrowCubes(const Piece& piece) {
    if (!piece.arc || !piece.arc->meshFilter || !RingDebris::Instance()) return;
    const Vec3 outward = piece.way.Normalized();
    RingDebris::Instance()->ThrowCubes(*piece.arc->meshFilter, piece.place->Position() + outward * ringMiddle, outward,
                                       cubesPerWedge);
  }

  PieceList list_;
  RingBreak how_;
  bool fromRoot_;  // of fragments that were cut before
  PlatformDestructConfig config_;
  RingDebris::Style style_;
  float duration_;
  float speed_, time_ = 0;
};

}  // namespace

Vec3 WayOfPiece(const Transform& piece, float angle, float chunkFanOut, float fallbackFanOut) {
  if (angle < 0) return piece.Forward() * fallbackFanOut;
  return Rotation::Yaw(angle / 2) * piece.Right() * chunkFanOut;
}

void PrepareRingBreaks() { SpareLists(); }

void DrawBackRing(GameObject& ring) {
  constexpr float inTrunk = 0.3f, seconds = 0.25f;
  MakeUntouchable(ring.Place());
  Sequence steps;
  steps.Then(ring.Place().ScaleTo(inTrunk, seconds).Ease(Ease::InOutSine));
  steps.Call([&ring] { ring.SetActive(false); }).Play(ring.Place());
}

Routine BreakRing(Ref<GameObject> ring, RingBreak how) {
  if (!ring) co_return;
  if (const Ref<Animator> animator = ring->Get<Animator>()) animator->SetEnabled(false);
  Flight flight(*ring, how);
  if (how.cameOff) how.cameOff();
  while (!flight.IsOver()) {
    flight.Move(Clock::SmoothedFrameTime());
    co_await NextFrame();
  }
  flight.Hide();
  if (ring) ring->SetActive(false);
}

}  // namespace game
