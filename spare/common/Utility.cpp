/*
 * Collects helpers for layer masks, delayed calls, texts, ground positions, rotations, chunks and
 * bounds. They keep no state of their own, but the random ones draw from the shared generator and
 * so advance it for its other users. The rotation helpers build a target direction from cross
 * products and leave the turn itself to FromTo, which returns no rotation when a vector has no
 * length.
 */
#include "spare/common/Utility.h"

#include <bit>
#include <cstdint>
#include <utility>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Text.h"
#include "engine/physics/Casts.h"
#include "engine/render/Particles.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/PerlinNoise.h"
#include "spare/common/GameObjects.h"

namespace game {

bool IsInMask(int layer, int mask) { return (static_cast<unsigned>(mask) >> (layer & 31) & 1) != 0; }
// The mask 0b1010 is 4 bits wide and gives 3. A negative mask has its top bit set and gives 31.
int GetSelectedLayer(int mask) { return static_cast<int>(std::bit_width(static_cast<unsigned>(mask))) - 1; }

void OnComplete(Component&, const std::function<void()>& action) { Given(action, "action")(); }
// The routine holds the action by value, because it must outlive the wait.
Routine OnCompleteDelay(Component&, std::function<void()> action, float delay) {
  Given(action, "action");
  co_await Seconds(delay);
  action();
}

std::string SubstringAfterLastIndexOf(const std::string& text, const std::string& separator) {
  const std::size_t last = text.rfind(separator);
  if (last != text.npos) return text.substr(last + separator.size());
  // An empty separator is found at the end of the text, so the length here is at least 1 and the
  // subtraction cannot wrap. Without "::" in it, "abc" gives "bc".
  return text.substr(base::CutToUtf16(text, base::Utf16Length(separator) - 1).size());
}

float Utility::PerlinNoiseRandomizator(float time) { return PerlinNoise(time + 0.2f, time); }

// ---- positions ----

bool Utility::RandomPositionOnNavmesh(Vec3 source, Vec3& position) {
  constexpr float farthest = 120, reach = 50;
  const Vec2 aside = Random::Shared().InUnitDisc() * Random::Shared().Between(0.0f, farthest);
  // The ray starts 50 above the source and is 100 long, so it ends 50 below.
  const Hit ground = CastRay(source + Vec3{aside.x, reach, aside.y}, -Vec3::Up, 2 * reach);
  position = ground ? ground.point : source;
  return static_cast<bool>(ground);
}

Vec3 Utility::GetTerrainPosition(Vec3 position, int layerMask) {
  Hit ground;
  // Each layer in the mask gets its own ray from the same height, so the shortest distance means
  // the highest ground.
  for (int layer = 0; layer < static_cast<int>(Layer::Any); ++layer) {
    if (!IsInMask(layer, layerMask)) continue;
    const Hit hit = CastRay({position.x, 50, position.z}, -Vec3::Up, 2000, static_cast<Layer>(layer));
    if (hit && (!ground || hit.distance < ground.distance)) ground = hit;
  }
  return ground ? ground.point : position;
}

// ---- rotations ----

static Rotation FromTo(Vec3 from, Vec3 to) {  // returns the shorter rotation; no rotation if a vector has the length 0
  const Vec3 start = from.Normalized(), end = to.Normalized();
  if (start == Vec3() || end == Vec3()) return {};
  Vec3 axis = Cross(start, end);
  // Parallel and opposite vectors have no usable cross product. Opposite ones still need an axis
  // for the half turn, so a perpendicular one is made from a vector that is not close to the
  // start.
  if (axis.Length() < 1e-5f) axis = Cross(start, std::abs(start.x) < 0.9f ? Vec3::Right : Vec3::Up);
  // Rounding can push the dot product slightly past 1, where acos would return NaN.
  return Rotation::Around(axis, std::acos(std::clamp(Dot(start, end), -1.0f, 1.0f)) * 57.29578f);
}

Rotation Utility::RotateMyAxisWithThisDirection(Vec3 direction, Vec3 axis, const Transform&) {
  // The target is perpendicular to the axis, so the result is a quarter turn, or none if the
  // direction is parallel to the axis.
  return FromTo(axis, Cross(direction, axis));
}
void Utility::MatchAxisTODirection(Transform& rotor, Vec3 axisSelector, Vec3 direction) {
  const bool isUp = std::abs(axisSelector.y) == 1;
  if (!isUp && std::abs(axisSelector.x) != 1) return;
  const Vec3 along = isUp ? rotor.Up() : rotor.Right();
  // The double cross product removes the part along the axis: for the up axis (0, 1, 0), the
  // direction (3, 4, 0) leaves (3, 0, 0), which is then negated. If nothing is left, the rotor
  // loses its rotation.
  rotor.SetRotation(FromTo(Vec3::Up, -Cross(along, Cross(direction, along))));
}
void Utility::DirectROtation(Transform& object, Vec3 towards, Vec3 cross, Vec3 axis) {
  object.SetRotation(FromTo(axis, -Cross(Cross(cross, towards - object.Position()), object.Forward())));
}

// ---- parts of a whole ----

std::vector<int> Utility::GetEqualChunks(int total, int count) {
  if (count < 1) throw ArgumentRangeError("The number of parts must be at least 1.", "count", Format("{}", count));
  std::vector<int> ends;
  // The 64-bit counter keeps the product from overflowing. A total of 10 in 3 parts gives the ends
  // 3, 6 and 10.
  for (std::int64_t i = 1; i <= count; ++i) ends.push_back(static_cast<int>(total * i / count));
  return ends;
}
std::vector<int> Utility::GetRandomChunksFOrLoop(int total, int count) {
  std::vector<int> ends = GetEqualChunks(total, count);
  int begin = 0;
  for (std::size_t i = 0; i + 1 < ends.size(); ++i) {
    // Lengths are measured between the unmoved ends, so a moved end cannot pass the one before it.
    // With 3, 6 and 10, the second end stays within 4 to 6, and the last never moves.
    const int part = ends[i] - std::exchange(begin, ends[i]);
    if (Random::Shared().Below(2) == 1) ends[i] -= Random::Shared().Below(part);
  }
  return ends;
}

Bounds Utility::GetMaxBoundsOmniKnowing(const GameObject& object) {
  const std::vector<Ref<Particles>> streams = object.FindAllBelow<Particles>();
  const Vec3 place = object.Place().Position();
  Bounds all = CalculateBounds(object).value_or(streams.empty() ? Bounds{place, place} : Bounds());
  for (const Ref<Particles>& stream : streams) {
    all.Add(stream->Place().Position());
    const float aside = std::max(stream->Style().size, stream->Style().endSize) / 2;
    for (const Vec3 point : stream->Points()) {
      // Two opposite corners are enough to include the whole cube around the point.
      for (const float by : {-aside, aside}) all.Add(point + Vec3{by, by, by});
    }
  }
  return all;
}

}  // namespace game
