#include "game/run/finish/BreakChunkCache.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <optional>
#include <tuple>
#include <utility>

#include "base/Random.h"
#include "engine/render/Mesh.h"
#include "game/levels/LevelData.h"

namespace game {
using Entry = BreakChunkCache::Entry;
using CutVertex = Mesh::Vertex;
using Polygon = std::vector<CutVertex>;

namespace {
constexpr float radiansPerDegree = std::numbers::pi_v<float> / 180;

// The axis of the tower. Angles around it are in degrees, from `first` toward `second`.
struct Axis {
  Vec3 point, direction, first, second;

  Axis(Vec3 through, Vec3 along) : point(through), direction(along.Length() > 0 ? along.Normalized() : Vec3::Up) {
    const Vec3 aside = std::abs(direction.x) < 0.9f ? Vec3::Right : Vec3::Forward;
    first = Cross(direction, aside).Normalized();
    second = Cross(direction, first);
  }
  Vec3 Outward(float angle) const {
    return first * std::cos(angle * radiansPerDegree) + second * std::sin(angle * radiansPerDegree);
  }
  Vec3 Tangent(float angle) const { return Outward(angle + 90); }
};

// A vertex in cylinder coordinates around the axis.
struct Place {
  float radius = 0, height = 0, angle = 0;
  bool isOuter = false;  // far enough from the axis to have a useful angle
};

// One corner of the ring's cross-section.
struct Corner {
  Vec2 at;  // radius and height
  const CutVertex* like = nullptr;
};

float Turn(Vec2 origin, Vec2 a, Vec2 b) {
  return (a.x - origin.x) * (b.y - origin.y) - (a.y - origin.y) * (b.x - origin.x);
}

// Returns the hull counter-clockwise.
std::vector<Vec2> ConvexHull(std::vector<Vec2> points) {
  std::ranges::sort(points, [](Vec2 a, Vec2 b) { return std::tie(a.x, a.y) < std::tie(b.x, b.y); });
  std::vector<Vec2> hull;
  for (int pass = 0; pass < 2; ++pass) {
    const std::size_t start = hull.size();
    for (const Vec2 point : points) {
      while (hull.size() >= start + 2 && Turn(hull[hull.size() - 2], hull.back(), point) <= 1e-6f) hull.pop_back();
      hull.push_back(point);
    }
    if (!hull.empty()) hull.pop_back();
    std::ranges::reverse(points);
  }
  return hull;
}

CutVertex Between(const CutVertex& a, const CutVertex& b, float part) {
  const auto mix = [part](Vec2 from, Vec2 to) { return from + (to - from) * part; };
  return {Mix(a.position, b.position, part), Mix(a.normal, b.normal, part).Normalized(), mix(a.uv, b.uv),
          Mix(a.color, b.color, part)};
}

// Keeps the part of the polygon on the side of the plane to which the normal points.
void ClipPolygon(const Polygon& polygon, Polygon& kept, Vec3 point, Vec3 normal) {
  kept.clear();
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const CutVertex &current = polygon[i], &previous = polygon[(i + polygon.size() - 1) % polygon.size()];
    const float now = Dot(current.position - point, normal), before = Dot(previous.position - point, normal);
    if ((now >= 0) != (before >= 0)) kept.push_back(Between(previous, current, before / (before - now)));
    if (now >= 0) kept.push_back(current);
  }
}

void AddFan(Polygon& triangles, const Polygon& polygon, bool flipped) {
  for (std::size_t i = 1; i + 1 < polygon.size(); ++i) {
    triangles.push_back(polygon[0]);
    triangles.push_back(polygon[flipped ? i + 1 : i]);
    triangles.push_back(polygon[flipped ? i : i + 1]);
  }
}

class Cutter {
 public:
  Cutter(Ref<Mesh> mesh, Vec3 axisPoint, Vec3 axisDirection, int slices)
      : source_(mesh), axis_(axisPoint, axisDirection), wantedSlices_(std::max(slices, 1)) {}

  // Returns the number of wedges; 0 if the mesh cannot be cut.
  int Analyse(Entry& entry) {
    if (source_) {
      vertices_ = source_->vertices;
      for (const std::vector<int>& part : source_->parts) indices_.insert(indices_.end(), part.begin(), part.end());
    }
    if (indices_.size() < 3 || !FindPlaces()) return 0;
    std::vector<Vec2> profile;
    for (const Place& place : places_) profile.push_back({place.radius, place.height});
    for (const Vec2 corner : ConvexHull(profile)) outline_.push_back({corner, &VertexNear(corner)});
    SampleSurface(entry);
    constexpr float widestSlice = 170, margin = 0.001f;
    isClosed_ = GoesAllRound();
    if (isClosed_) {
      first_ = -180;
      last_ = 180;
    }
    count_ = std::max(wantedSlices_, static_cast<int>(std::ceil((last_ - first_) / widestSlice)));
    if (!isClosed_) {  // without a margin, rounding errors would cut off the end faces of the piece
      first_ -= margin;
      last_ += margin;
    }
    return count_;
  }

  void Cut(Entry& entry, int slice) {
    if (!source_) return;  // the mesh was destroyed since the last step
    const auto edge = [&](int index) {
      return first_ + (last_ - first_) * static_cast<float>(index) / static_cast<float>(count_);
    };
    const float from = edge(slice), to = edge(slice + 1);
    triangles_.clear();
    for (std::size_t i = 0; i + 2 < indices_.size(); i += 3) {
      if (!Reaches(i, from, to)) continue;
      polygon_.clear();
      for (std::size_t corner = i; corner < i + 3; ++corner) polygon_.push_back(VertexAt(corner));
      ClipPolygon(polygon_, clipped_, axis_.point, axis_.Tangent(middle_ + from));
      ClipPolygon(clipped_, polygon_, axis_.point, -axis_.Tangent(middle_ + to));
      AddFan(triangles_, polygon_, false);
    }
    if (triangles_.empty()) return;
    if (slice > 0 || isClosed_) AddCap(middle_ + from, -1);
    if (slice < count_ - 1 || isClosed_) AddCap(middle_ + to, 1);
    entry.chunks.push_back(BuildChunk());
  }

 private:
  const CutVertex& VertexAt(std::size_t index) const { return vertices_[static_cast<std::size_t>(indices_[index])]; }

  // Returns the vertex that is nearest to this corner of the cross-section; the first one if there are several.
  const CutVertex& VertexNear(Vec2 corner) const {
    const auto distance = [corner](const Place& place) { return (Vec2{place.radius, place.height} - corner).Length(); };
    const auto nearest = std::ranges::min_element(places_, {}, distance);
    return vertices_[static_cast<std::size_t>(nearest - places_.begin())];
  }

  bool FindPlaces() {
    constexpr float axisRadiusFraction = 0.1f;  // as a share of the largest radius
    float largest = 0;
    for (const CutVertex& vertex : vertices_) {
      const Vec3 way = vertex.position - axis_.point;
      const float height = Dot(way, axis_.direction);
      const Vec3 out = way - axis_.direction * height;
      const float angle = std::atan2(Dot(out, axis_.second), Dot(out, axis_.first)) / radiansPerDegree;
      places_.push_back({out.Length(), height, angle, false});
      largest = std::max(largest, out.Length());
    }
    if (largest <= 0) return false;
    // Rounds the coordinates. Without this, rounding errors would make upright walls oblique, and the outline would
    // lose some of its corners.
    const float grain = largest * 1e-5f;
    Vec2 sum;
    for (Place& place : places_) {
      place.radius = std::round(place.radius / grain) * grain;
      place.height = std::round(place.height / grain) * grain;
      place.isOuter = place.radius >= largest * axisRadiusFraction;
      if (!place.isOuter) continue;
      sum = sum + Vec2{std::cos(place.angle * radiansPerDegree), std::sin(place.angle * radiansPerDegree)};
    }
    middle_ = sum.Length() > 0.01f ? std::atan2(sum.y, sum.x) / radiansPerDegree : 0;
    for (Place& place : places_) {
      place.angle = AngleBetween(place.angle - middle_);
      if (!place.isOuter) continue;
      first_ = std::min(first_, place.angle);
      last_ = std::max(last_, place.angle);
    }
    return first_ <= last_;
  }

  // Returns the lowest and the highest angle of a triangle; empty if the triangle is close to the axis.
  std::optional<std::pair<float, float>> Span(std::size_t triangle) const {
    float low = 360, high = -360;
    for (std::size_t corner = triangle; corner < triangle + 3; ++corner) {
      const Place& place = places_[static_cast<std::size_t>(indices_[corner])];
      if (!place.isOuter) return {};
      low = std::min(low, place.angle);
      high = std::max(high, place.angle);
    }
    return std::pair(low, high);
  }

  // True for a whole ring: some of its triangles cross the line where the angles jump from 180 to -180.
  bool GoesAllRound() const {
    for (std::size_t i = 0; i + 2 < indices_.size(); i += 3) {
      const auto span = Span(i);
      if (span && span->second - span->first > 180) return true;
    }
    return false;
  }

  bool Reaches(std::size_t triangle, float from, float to) const {
    constexpr float tolerance = 0.01f;
    const auto span = Span(triangle);
    // Keeps triangles that surround the axis, or that cross the line where the angles jump from 180 to -180.
    if (!span || span->second - span->first > 180) return true;
    return span->second >= from - tolerance && span->first <= to + tolerance;
  }

  // Adds the face that closes the cut at this angle.
  void AddCap(float angle, float side) {
    if (outline_.size() < 3) return;
    const Vec3 normal = axis_.Tangent(angle) * side, out = axis_.Outward(angle);
    polygon_.clear();
    for (const Corner& corner : outline_) {
      const Vec3 position = axis_.point + out * corner.at.x + axis_.direction * corner.at.y;
      polygon_.push_back({position, normal, corner.like->uv, corner.like->color});
    }
    const Vec3 a = polygon_[0].position, b = polygon_[1].position, c = polygon_[2].position;
    AddFan(triangles_, polygon_, Dot(normal, Cross(b - a, c - a)) < 0);
  }

  BreakChunkCache::Chunk BuildChunk() const {
    Vec3 sum;
    for (const CutVertex& vertex : triangles_) sum += vertex.position;
    const Vec3 centroid = sum * (1 / static_cast<float>(triangles_.size()));
    Mesh& mesh = Mesh::Create(source_->LogName() + " (Chunk)");
    mesh.parts.resize(1);
    for (const CutVertex& vertex : triangles_) {
      mesh.parts[0].push_back(static_cast<int>(mesh.vertices.size()));
      mesh.vertices.push_back(vertex);
      mesh.vertices.back().position = vertex.position - centroid;
    }
    mesh.arc = source_->arc;
    mesh.arc.ends = 0;
    mesh.arc.position += centroid;
    mesh.Upload();
    return {mesh, centroid};
  }

  void SampleSurface(Entry& entry) const {
    constexpr int surfacePointCount = 24;
    Random& random = Random::OfDecoration();
    for (int i = 0; i < surfacePointCount; ++i) {
      const auto triangle = static_cast<std::size_t>(random.Below(static_cast<int>(indices_.size() / 3))) * 3;
      float u = random.Between(0.0f, 1.0f), v = random.Between(0.0f, 1.0f);
      if (u + v > 1) {
        u = 1 - u;
        v = 1 - v;
      }
      const Vec3 a = VertexAt(triangle).position;
      const Vec3 b = VertexAt(triangle + 1).position, c = VertexAt(triangle + 2).position;
      entry.surfacePoints.push_back(a + (b - a) * u + (c - a) * v);
    }
  }

  Ref<Mesh> source_;
  Axis axis_;
  int wantedSlices_, count_ = 0;
  bool isClosed_ = false;
  std::vector<CutVertex> vertices_;  // copied when the cut begins
  std::vector<int> indices_;
  std::vector<Place> places_;
  std::vector<Corner> outline_;
  float middle_ = 0;                 // angle of the middle of the piece
  float first_ = 360, last_ = -360;  // angles of its two ends, relative to the middle
  Polygon polygon_, clipped_, triangles_;
};

Routine Build(Entry* entry, Cutter cutter) {
  const int slices = cutter.Analyse(*entry);
  for (int slice = 0; slice < slices; ++slice) {
    co_await NextFrame();
    cutter.Cut(*entry, slice);
  }
}

// Rounds an axis to hundredths, so that rounding errors do not lead to another entry.
using Rounded = std::tuple<int, int, int>;
Rounded Round(Vec3 value, float steps) {
  return {RoundToInt(value.x * steps), RoundToInt(value.y * steps), RoundToInt(value.z * steps)};
}

struct Job {
  Entry entry;
  Ref<Mesh> mesh;  // to check that the address still belongs to the same mesh

  bool Step() {
    if (entry.builder && !entry.builder->Step()) entry.builder.reset();
    return !entry.Ready();
  }
};
using Key = std::tuple<const Mesh*, Rounded, Rounded, int>;

std::map<Key, std::shared_ptr<Job>>& Entries() {
  static auto& entries = *new std::map<Key, std::shared_ptr<Job>>;
  return entries;
}

std::shared_ptr<Job> GetOrCreate(Ref<Mesh> mesh, Vec3 axisPoint, Vec3 axisDirection, int slices) {
  const Vec3 direction = axisDirection.Length() > 0 ? axisDirection.Normalized() : Vec3::Up;
  slices = std::max(slices, 1);
  std::shared_ptr<Job>& job = Entries()[{mesh.Get(), Round(axisPoint, 100), Round(direction, 1000), slices}];
  if (!job) job = std::make_shared<Job>();
  if (mesh && job->mesh != mesh) {
    job->entry = {};
    job->mesh = mesh;
    job->entry.builder = Build(&job->entry, Cutter(mesh, axisPoint, direction, slices));
  }
  return job;
}
}  // namespace

const Entry& BreakChunkCache::Get(Ref<Mesh> mesh, Vec3 axisPoint, Vec3 axisDirection, int slices) {
  const std::shared_ptr<Job> job = GetOrCreate(mesh, axisPoint, axisDirection, slices);
  while (job->Step()) {
  }
  return job->entry;
}

Routine BreakChunkCache::Precut(Ref<Mesh> mesh, Vec3 axisPoint, Vec3 axisDirection, int slices) {
  const std::shared_ptr<Job> job = GetOrCreate(mesh, axisPoint, axisDirection, slices);
  while (job->Step()) co_await NextFrame();
}

void BreakChunkCache::ResetStatics() {
  for (const auto& [key, job] : Entries()) {
    for (const Chunk& chunk : job->entry.chunks) {
      if (chunk.mesh) chunk.mesh->Destroy();
    }
  }
  Entries().clear();
}

}  // namespace game
