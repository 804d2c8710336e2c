#include "game/run/tower/RingBreak.h"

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
#include "game/common/config/TowerConfigs.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/meshes/PlatformShape.h"
#include "game/run/obstacles/PlatformGlassReaction.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/RingDebris.h"

namespace game {
namespace {

constexpr float shrinkSeconds = 0.15f;  // time at the end in which smashed pieces shrink
constexpr float hidingSpeed = 8;        // part of its size that a piece loses per second while it hides the ball
constexpr float ringMiddle = 9.2f;      // distance from the axis to the middle of a ring
constexpr int cubesPerWedge = 4;
constexpr float wedgeAngle = 30;  // longer pieces are divided into wedges of this angle

struct Piece {
  Ref<Transform> place;
  Ref<PlatformMesh> arc;
  Vec3 scale = {1, 1, 1};
  float angle = noArc;            // angle of the visible mesh
  Ref<Mesh> whole = nullptr;      // original mesh of a piece that was divided into wedges
  Ref<Renderer> wedge = nullptr;  // set if the piece is a borrowed wedge of RingDebris
  Vec3 way = {};                  // horizontal speed
  float side = 1;                 // 1 or -1; neighbours fly to opposite sides
  float room = 1;                 // scale from 0 to 1; smaller while the piece would hide the ball
};

std::vector<std::vector<Piece>> MakeLists() {
  constexpr std::size_t breaksAtOnce = 12, piecesInRing = 48;
  std::vector<std::vector<Piece>> lists(breaksAtOnce);
  for (std::vector<Piece>& list : lists) list.reserve(piecesInRing);
  return lists;
}

// Lists that no break uses at the moment. They are reused, so that breaks allocate no memory during a run.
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

// Leaves out broken glass, since it leaves the ring by itself.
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
    piece.scale = piece.place->Scale();  // includes the scale of the ring
    if (tower) tower->RegisterDetachedLevelObject(piece.place->Object());
  }
}

bool CarriesSomething(const Transform& piece) {
  return std::any_of(piece.Children().begin(), piece.Children().end(), [](const Transform* child) {
    return child->Object().IsActive() && (child->Get<Renderer>() || !child->Children().empty());
  });
}

// Replaces a long piece by wedges: the piece itself shows the first wedge, borrowed renderers show the others. Does
// nothing if the piece cannot be divided.
void FallIntoWedges(std::vector<Piece>& pieces, std::size_t index) {
  const Piece whole = pieces[index];
  const int count = static_cast<int>(whole.angle / wedgeAngle);
  PlatformMesh::CachedMeshes meshes;
  if (count < 2 || whole.angle != wedgeAngle * static_cast<float>(count)) return;
  if (!whole.arc->meshFilter || !whole.arc->shape || CarriesSomething(*whole.place)) return;
  if (whole.arc->HasOverrides()) return;  // the shared wedges would look different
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

// Turns the direction away from the camera: pieces that would fly toward the camera pass it on the nearer side.
Vec3 PastCamera(Vec3 way, Vec3 toCamera) {
  constexpr float leastAngle = 0.9f, halfTurn = 3.14159265f;
  const Vec3 front = Vec3{toCamera.x, 0, toCamera.z}.Normalized(), side = Cross(Vec3::Up, front);
  const float angle = std::atan2(Dot(way, side), Dot(way, front));
  const float bent = std::copysign(leastAngle + std::abs(angle) * (1 - leastAngle / halfTurn), angle);
  return (front * std::cos(bent) + side * std::sin(bent)) * way.Length();
}

// Returns 0 if the point hides the ball from the camera, and 1 if it is far enough away.
float RoomBeside(Vec3 point, Vec3 ball, Vec3 eye) {
  constexpr float hidden = 3, free = 6.5f;  // distances from the line of sight; half a piece plus the ball
  const Vec3 sight = (eye - ball).Normalized(), way = point - ball;
  const float near = Dot(way, sight);
  if (near < 0) return 1;
  return std::clamp(((way - sight * near).Length() - hidden) / (free - hidden), 0.0f, 1.0f);
}

// Returns the middle of the visible part. The origin of an arc is on the axis of the tower.
Vec3 MiddleOf(const Piece& piece) {
  if (!piece.arc || !piece.arc->shape) return {};
  return Rotation::Yaw(piece.angle / 2) * Vec3::Right * piece.arc->circleRadius.Value();
}

// Moves the piece and turns it around `center`, a point of the piece. Returns the new position of this point.
Vec3 Fly(const Piece& piece, Vec3 center, Vec3 step, const Rotation& turn, float size) {
  const Vec3 before = piece.place->ToWorld(center);
  piece.place->SetLocalRotation(piece.place->LocalRotation() * turn);
  piece.place->SetScale(piece.scale * size);
  piece.place->SetPosition(piece.place->Position() + before + step - piece.place->ToWorld(center));
  return before + step;
}

// The flying pieces of one ring.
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
        piece.way = WayOut(piece);  // the direction turns together with the piece
        Fly(piece, {}, StepOf(piece, seconds), turn, 1);
      }
    }
  }

  // Deactivates the pieces. Prepared fragments return to their parent, where they are used again.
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

  // Used with `Style::clearsView`: the flying piece turns around its middle and shrinks. It shrinks faster while it
  // hides the ball from the camera.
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
  bool fromRoot_;  // true if the pieces are prepared fragments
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
