/*
 * Shatters platform pieces around the place where the ball lands: their renderers are hidden, and
 * pooled chunks and small debris fly off instead. Prepare has to come first, since the other steps
 * read the tuning it stores. Break chooses the pieces, BreakPiece dresses pooled objects as
 * shards, and Start gives them a velocity and adds them to the list that Move advances by one
 * frame per call. A shard whose time is over goes back to its pool. SpawnEffect stands apart from
 * this cycle: its particles are fresh copies that are destroyed after a set time.
 */
#include "game/run/finish/PlatformShards.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Random.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/Expected.h"
#include "game/levels/LevelData.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/effects/ParticleEffects.h"
#include "game/run/finish/BonusEndMultiplierLabels.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/BreakChunkCache.h"

namespace game {
namespace {
constexpr float degreesPerRadian = 180 / std::numbers::pi_v<float>;

Vec3 Level(Vec3 way) { return {way.x, 0, way.z}; }
float AngleOf(Vec3 way) { return std::atan2(way.z, way.x) * degreesPerRadian; }
bool IsLabel(const Renderer& renderer) {
  return renderer.FindAbove<BonusEndMultiplierPlatformLabel>() ||
         renderer.FindAbove<BonusEndMultiplierBillboardLabel>();
}

// Returns the angle between the piece and the place where the ball has landed, in degrees; 0 if the ball is on the
// piece.
float DistanceFrom(float impactAngle, const Renderer& piece, Vec3 axis) {
  // Adding unit directions gives a middle that does not depend on where the angles wrap: for 170
  // and -170 degrees the sum points to 180, while the plain mean would be 0, on the opposite side.
  const Matrix& toWorld = piece.Place().ToWorld();
  Vec3 sum;
  for (const Mesh::Vertex& vertex : piece.ShownMesh()->vertices) {
    sum += Level(toWorld * vertex.position - axis).Normalized();
  }
  const float middle = AngleOf(sum);
  float low = 360, high = -360;
  for (const Mesh::Vertex& vertex : piece.ShownMesh()->vertices) {
    const float angle = AngleBetween(AngleOf(toWorld * vertex.position - axis) - middle);
    low = std::min(low, angle);
    high = std::max(high, angle);
  }
  const float impact = AngleBetween(impactAngle - middle);
  // With an extent of -20 to 20, an impact at 35 gives 15, and one at 5 gives 0 because both
  // differences are negative. A mesh without vertices keeps 360 and -360 and so gets at least 360,
  // which loses to real pieces nearby.
  return std::max({low - impact, impact - high, 0.0f});
}

// Returns the piece under the ball, and all others that are closer to the ball than `reach`, in degrees.
std::vector<Ref<Transform>> FindLandedPieces(const BonusEndPlatformView& platform, Vec3 impact, float reach) {
  const Vec3 axis = platform.Place().Position();
  const float angle = AngleOf(impact - axis);
  std::vector<Ref<Transform>> landed;
  Ref<Transform> nearest;
  float smallest = 1000;
  for (const Ref<Renderer>& piece : platform.Object().FindAllBelow<Renderer>()) {
    if (!piece->IsAwake() || !piece->ShownMesh() || IsLabel(*piece)) continue;
    const float distance = DistanceFrom(angle, *piece, axis);
    // A distance is never negative, so a reach of 0 adds nothing here and the result is just the
    // nearest piece. With a reach of 12, pieces at 0, 8 and 15 degrees give the first two.
    if (distance < reach) landed.emplace_back(piece->Place());
    if (distance >= smallest) continue;
    smallest = distance;
    nearest = piece->Place();
  }
  if (landed.empty() && nearest) landed.push_back(nearest);
  return landed;
}

// Also true for the root itself, so a renderer nested in a landed piece shares the fate of that
// piece.
bool IsBelow(const Transform& place, const Transform& root) {
  for (Ref<Transform> at = place.Parent(); at; at = at->Parent()) {
    if (at.Get() == &root) return true;
  }
  return &place == &root;
}

// Returns a random point on the surface, or in the bounding box if the mesh could not be cut.
Vec3 AnyPoint(const BreakChunkCache::Entry& cut, const Mesh& mesh) {
  // The result is in the mesh's own space; the caller applies the world matrix. The fallback
  // scales a point of the unit sphere by half the box size, so it stays in the ellipsoid that fits
  // the box.
  Random& random = Random::OfDecoration();
  const auto count = static_cast<int>(cut.surfacePoints.size());
  if (count > 0) return cut.surfacePoints[static_cast<std::size_t>(random.Below(count))];
  const auto [low, high] = mesh.Ends();
  const Vec3 reach = (high - low) * 0.5f, part = random.InUnitSphere();
  return low + reach + Vec3{reach.x * part.x, reach.y * part.y, reach.z * part.z};
}

// Raises the weaker channels toward the strongest, so the brightest channel stays as it is. At 40
// percent, (1, 0.5, 0) becomes (1, 0.7, 0.4); at 100 the color is grey.
Color Greyer(Color color, float percent) {
  const float most = std::max({color.r, color.g, color.b}), part = 1 - percent / 100;
  return {most - (most - color.r) * part, most - (most - color.g) * part, most - (most - color.b) * part, color.a};
}
}  // namespace

// ---- reused pieces ----

void PlatformShards::Prepare(const MultiplierFeedbackTuning& how, Scene& where) {
  // Stored before the early return, so a later call changes the tuning but keeps the pools at
  // their size. Only the pointer is kept: the tuning must outlive its use here.
  tuning_ = &how;
  if (poolRoot_) return;
  const int pieces = tuning_->prewarmPieces;
  chunkPool_.clear();
  debrisPool_.clear();
  poolRoot_ = where.AddObject("VTL Break Pool").Place();
  for (int i = 0; i < std::max(tuning_->slicesPerPiece, 1) * pieces; ++i) chunkPool_.push_back(NewChunk());
  for (int i = 0; tuning_->shardPrefab && i < tuning_->debrisPerPiece * pieces; ++i) debrisPool_.push_back(NewDebris());
}

Transform& PlatformShards::NewChunk() {
  GameObject& chunk = poolRoot_->Object().AddChild("BreakChunk");
  chunk.SetActive(false);
  chunk.Add<Renderer>();
  return chunk.Place();
}
Transform& PlatformShards::NewDebris() {
  GameObject& debris = tuning_->shardPrefab.Copy(poolRoot_);
  debris.SetActive(false);
  return debris.Place();
}

// Passes over entries whose object is gone and makes a new object when the pool runs dry, so
// prewarming sets no upper limit. The object is still inactive; Start activates it.
Transform& PlatformShards::Take(bool debris) {
  Pool& pool = debris ? debrisPool_ : chunkPool_;
  while (!pool.empty()) {
    const Ref<Transform> spare = pool.back();
    pool.pop_back();
    if (spare) return *spare;
  }
  return debris ? NewDebris() : NewChunk();
}
// Leaves `shards_` alone, so that Move can call it while it is erasing from that list.
void PlatformShards::Return(const Shard& shard) {
  if (!shard.place) return;
  shard.place->Object().SetActive(false);
  (shard.debris ? debrisPool_ : chunkPool_).push_back(shard.place);
}

void PlatformShards::Clear() {
  for (const Shard& shard : shards_) Return(shard);
  shards_.clear();
}
// Shards in flight go too, as they stay children of the pool root while in use.
void PlatformShards::Dispose() {
  if (poolRoot_) poolRoot_->Object().Destroy();
}

// ---- the break ----

void PlatformShards::Break(BonusEndPlatformView& platform, Vec3 impact) {
  const Ref<mc> ball = mc::Instance();
  // Only downward speed counts: a vertical velocity of -8 gives 8, a rising or missing ball gives
  // 0.
  const float fall = ball ? std::max(-ball->m_rigidbody().Velocity().y, 0.0f) : 0;
  constexpr float ballReach = 12;  // the ball touches what is closer, in degrees
  const bool keepsLanded = tuning_->keepsLandedPieces, breaksAll = platform.isFinishPlatform && !keepsLanded;
  const std::vector<Ref<Transform>> landed = FindLandedPieces(platform, impact, keepsLanded ? ballReach : 0);
  const auto isLanded = [&landed](const Renderer& piece) {
    return std::ranges::any_of(landed, [&](const auto& one) { return IsBelow(piece.Place(), *one); });
  };
  for (const Ref<Renderer>& piece : platform.Object().FindAllBelow<Renderer>()) {
    // If landed pieces are kept, the others break. Otherwise just the landed one breaks, or the
    // whole platform if it is the finish.
    if (!piece->IsAwake() || (!breaksAll && isLanded(*piece) == keepsLanded)) continue;
    piece->SetEnabled(false);
    if (piece->ShownMesh() && !IsLabel(*piece)) BreakPiece(*piece, {impact, platform.Place().Position(), fall});
  }
  // Includes the colliders of pieces that stay visible, so the ball no longer hits any part of
  // this platform.
  for (const Ref<Collider>& collider : platform.Object().FindAllBelow<Collider>()) {
    if (collider->Object().IsActiveInScene()) collider->SetEnabled(false);
  }

  if (const Ref<MainCamera> camera = Expected<MainCamera>()) {
    camera->Shake(tuning_->breakShakeDuration, tuning_->breakShakeFrequency, tuning_->breakShakeAmplitude,
                  tuning_->breakShakeType, true);
  }
  HapticController::Play(tuning_->breakHaptic);
}

void PlatformShards::BreakPiece(Renderer& piece, const Impact& impact) {
  const Transform& place = piece.Place();
  // The difference of two converted points is a direction, free of the piece's position. Its
  // length follows the scale: 0.5 for a piece scaled evenly by 2.
  const Vec3 axis = place.ToLocal(impact.axis), up = place.ToLocal(impact.axis + Vec3::Up) - axis;
  const BreakChunkCache::Entry& cut = BreakChunkCache::Get(piece.ShownMesh(), axis, up, tuning_->slicesPerPiece);
  const Matrix& toWorld = place.ToWorld();
  // The lengths of the matrix axes include the scale of the parents, which the pool root does not
  // share.
  const Vec3 scale = {toWorld.x.Length(), toWorld.y.Length(), toWorld.z.Length()};
  const Ref<Material> material = piece.SharedMaterial();

  for (const BreakChunkCache::Chunk& chunk : cut.chunks) {
    Transform& shard = Take(false);
    const Ref<Renderer> look = shard.Get<Renderer>();
    // A pooled chunk still has the layer, mesh and material of its last use, so they are all set
    // again.
    shard.Object().SetLayer(piece.Object().Layer());
    look->SetMesh(chunk.mesh);
    look->SetMaterial(material);
    shard.SetPosition(toWorld * chunk.localCentroid);
    shard.SetRotation(place.Rotation());
    shard.SetScale(scale);
    Start(shard, impact, false);
  }
  Random& random = Random::OfDecoration();
  for (int i = 0; tuning_->shardPrefab && i < tuning_->debrisPerPiece; ++i) {
    Transform& shard = Take(true);
    shard.SetPosition(toWorld * AnyPoint(cut, *piece.ShownMesh()));
    const Rotation roll = Rotation::Around(Vec3::Forward, random.Between(0.0f, 360.0f));
    shard.SetRotation(Rotation::Looking(random.InUnitSphere()) * roll);
    const float size = random.Between(tuning_->debrisScaleRange.x, tuning_->debrisScaleRange.y);
    // Starts from the prefab's scale, not the object's own, because Move has shrunk a reused one.
    // It must be set before Start, which records it as the full size.
    shard.SetScale(tuning_->shardPrefab.Prototype().Place().Scale() * size);
    if (const Ref<Renderer> look = shard.Get<Renderer>()) look->SetMaterial(material);
    Start(shard, impact, true);
  }
}

// Throws the piece away from the impact, but never toward the axis of the tower.
void PlatformShards::Start(Transform& place, const Impact& impact, bool debris) {
  Random& random = Random::OfDecoration();
  const Vec3 aside = Level(place.Position() - impact.position), outward = Level(place.Position() - impact.axis);
  const float anyAngle = random.Between(0.0f, 360.0f);
  Vec3 way = aside.Length() > 0.01f ? aside.Normalized() : Rotation::Yaw(anyAngle) * Vec3::Right;
  if (outward.Length() > 0.01f) {
    const Vec3 out = outward.Normalized();
    // Removes the part of the direction that points inward, then adds the bias. With outward (1,
    // 0, 0), a bias of 0.5 and a way of (-0.6, 0, 0.8), the sum is (0.5, 0, 0.8) before it is
    // normalized.
    way = (way - out * std::min(Dot(way, out), 0.0f) + out * tuning_->outwardBias).Normalized();
  }
  const float up = random.Between(tuning_->breakUpSpeed.x, tuning_->breakUpSpeed.y);
  const float speed = tuning_->breakSpeed * random.Between(0.8f, 1.2f);
  // Falls from 1 at the impact to 0.35 at `breakRadius` and beyond; halfway it is 0.675.
  const float part = 1 - 0.65f * std::clamp(aside.Length() / tuning_->breakRadius, 0.0f, 1.0f);
  Shard& shard = shards_.emplace_back();
  shard.place = place;
  // The ball's fall counts against the upward speed: 5 up with a share of 0.3 and a fall of 10
  // leaves 2. A faster ball can drive shards downward.
  shard.velocity = (way * speed + Vec3::Up * (up - tuning_->inheritBallSpeed * impact.ballFall)) * part;
  // The direction is the axis of the turn and the length its speed; Move separates the two.
  shard.spin = random.InUnitSphere() * tuning_->shardSpin;
  shard.scale = place.Scale();
  shard.debris = debris;
  place.Object().SetActive(true);
}

void PlatformShards::Move() {
  const float seconds = Clock::FrameTime();
  std::erase_if(shards_, [&](Shard& shard) {
    shard.age += seconds;
    if (!shard.place || shard.age >= tuning_->shardLifetime) {
      Return(shard);
      return true;
    }
    shard.velocity.y -= tuning_->shardGravity * seconds;
    shard.place->SetPosition(shard.place->Position() + shard.velocity * seconds);
    shard.place->Turn(shard.spin.Normalized(), shard.spin.Length() * seconds);
    // With a lifetime of 2 and a shrink time of 0.5, the shard has full size until age 1.5 and
    // half size at 1.75. The scale comes from the recorded one, so the shrinking does not build up
    // over frames.
    const float left = (tuning_->shardLifetime - shard.age) / std::max(tuning_->shardShrinkTime, 0.01f);
    shard.place->SetScale(shard.scale * std::min(left, 1.0f));
    return false;
  });
}

void PlatformShards::SpawnEffect(Vec3 position, std::optional<Color> platformColor) const {
  if (!tuning_->breakVfxPrefab) return;
  GameObject& effect = tuning_->breakVfxPrefab.Copy(nullptr, {.position = position + tuning_->breakVfxOffset});
  effect.Place().SetRotation({});
  for (const Ref<Particles>& particles : effect.FindAllBelow<Particles>()) {
    ParticleStyle style = particles->Style();
    // Can only switch real time on; a prefab that already uses it keeps it.
    style.realTime |= tuning_->breakVfxUnscaled;
    // Without a platform color the particles keep the prefab's colors.
    if (platformColor) {
      style.colors.clear();
      style.color = Greyer(*platformColor, tuning_->breakVfxDesaturate);
    }
    particles->SetStyle(std::move(style));
  }
  PlayAll(effect);
  effect.DestroyAfter(tuning_->breakVfxLifetime);
}

}  // namespace game
