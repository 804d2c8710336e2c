#include "game/parts/meshes/PlatformMeshGenerator.h"

#include <array>
#include <numbers>

#include "base/Errors.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/render/Mesh.h"
#include "game/parts/meshes/MathExtensions.h"

namespace game {
namespace {
constexpr float pi = std::numbers::pi_v<float>;
constexpr float toRadians = pi / 180;

using Generator = PlatformMeshGenerator;

Vec3 OnCircle(float radius, float y, float radians) {
  return {radius * std::cos(radians), y, -radius * std::sin(radians)};
}
const PlatformMeshData& WithShape(const PlatformMeshData& data) {
  base::Given(data.shape, "shape");
  return data;
}
Vec3 Unit(Vec3 vector) { return vector.Length() > 1e-5f ? vector.Normalized() : Vec3(); }

// ---- the straight body ----

// One of the eight corners of a box. Each coordinate is -1 or 1: the side of the middle on which the corner is.
struct Corner {
  int x, y, z;
  std::size_t Index() const { return static_cast<std::size_t>((x + 1) * 2 + (y + 1) + (z + 1) / 2); }
  int Side(Axis axis) const { return axis == Axis::X ? x : axis == Axis::Y ? y : z; }
  Corner Across(Axis axis) const {
    return {axis == Axis::X ? -x : x, axis == Axis::Y ? -y : y, axis == Axis::Z ? -z : z};
  }
};

// The order in which the corners are added to the mesh.
constexpr Corner corners[] = {{-1, 1, 1},  {1, 1, 1},  {-1, 1, -1},  {1, 1, -1},
                              {-1, -1, 1}, {1, -1, 1}, {-1, -1, -1}, {1, -1, -1}};

// The strips that connect a corner with the next corner along an axis. The order of the outline decides on which side a
// strip is visible.
struct Strip {
  Corner from;
  Axis along;
  SimpleMesh::Comparison order;
};
constexpr Strip strips[] = {
    {{-1, 1, 1}, Axis::X, Generator::AngleCompareUp},       {{-1, 1, -1}, Axis::X, Generator::AngleCompareDown},
    {{-1, 1, 1}, Axis::Z, Generator::AngleCompareDown},     {{1, 1, 1}, Axis::Z, Generator::AngleCompareUp},
    {{1, -1, 1}, Axis::X, Generator::AngleCompareDown},     {{1, -1, -1}, Axis::X, Generator::AngleCompareUp},
    {{-1, -1, -1}, Axis::Z, Generator::AngleCompareUp},     {{1, -1, -1}, Axis::Z, Generator::AngleCompareDown},
    {{-1, 1, 1}, Axis::Y, Generator::AngleCompareForward},  {{1, 1, 1}, Axis::Y, Generator::AngleCompareBack},
    {{-1, 1, -1}, Axis::Y, Generator::AngleCompareForward}, {{1, 1, -1}, Axis::Y, Generator::AngleCompareBack},
};

// A source mesh that is cut at its middle planes and stretched to the size of the segment.
class Body {
 public:
  explicit Body(const PlatformMeshData& wanted) : data_(wanted), source_(*wanted.shape->baseMeshv2) {
    const float scale = data_.BaseMeshScale();
    source_.ScaleVertices(scale, scale, scale);
    const Vec3 half = source_.CalculateBounds().Size() * 0.5f;
    const Vec3 squeeze = {Fit(data_.Width(), half.x, stretch_.x), Fit(data_.Height(), half.y, stretch_.y),
                          Fit(data_.Depth(), half.z, stretch_.z)};
    source_.ScaleVertices(squeeze.x, squeeze.y, squeeze.z);
    const Bounds box = source_.CalculateBounds();
    const Vec3 center = box.Center();
    // The origin of the source may be anywhere, for example at its bottom.
    source_.OffsetVertices(-center.x, -center.y, -center.z);
    edge_ = box.Size() * 0.5f;
    parts_ = {Parts(stretch_.x / data_.DivideWidth()), Parts(stretch_.y / data_.DivideHeight()),
              Parts(stretch_.z / data_.DivideDepth())};
  }

  Vec3 CornerSize() const { return edge_; }

  SimpleMesh Make() {
    std::array<SimpleMesh, 8> pieces;
    for (const Corner& corner : corners) {
      pieces[corner.Index()] = Cut(corner);
      if (pieces[corner.Index()].triangles.empty()) return {};
    }
    SimpleMesh whole;
    for (const Corner& corner : corners) whole.Append(pieces[corner.Index()]);
    for (const Strip& strip : strips) whole.Append(Join(strip, pieces));
    if (hasHoles_) LogError("The ring shape {} has holes: the corners of its source mesh differ.", data_.shape->name);
    return whole.Append(Panels());
  }

 private:
  // Calculates how far the source must be stretched along an axis. Returns the factor by which a source that is too
  // large must be scaled down.
  static float Fit(float size, float half, float& stretched) {
    stretched = size - 2 * half;
    if (stretched >= 0) return 1;
    const float factor = 1 + stretched / (2 * half);
    stretched = 0;
    return factor;
  }
  static int Parts(float quotient) {
    const float rounded = std::nearbyint(quotient);
    return std::isfinite(rounded) && rounded >= 2 ? static_cast<int>(rounded) : 1;
  }

  SimpleMesh Cut(const Corner& corner) const {
    const auto moved = [&](Vec3 by) {
      return Vec3{by.x * static_cast<float>(corner.x), by.y * static_cast<float>(corner.y),
                  by.z * static_cast<float>(corner.z)};
    };
    const float margin = data_.shape->quadrantBoundsExpandMargin * 0.5f;
    const Vec3 middle = moved(edge_ * 0.5f);
    const Bounds box = Bounds{middle - edge_ * 0.5f, middle + edge_ * 0.5f}.Grown(margin);
    return source_.GetSubMeshFromBounds(box).NewWithVertexOffset(moved(stretch_ * 0.5f));
  }

  SimpleMesh Join(const Strip& strip, const std::array<SimpleMesh, 8>& pieces) {
    const bool fromLow = strip.from.Side(strip.along) < 0;
    const SimpleMesh::Selector low = SimpleMesh::minSelector, high = SimpleMesh::maxSelector;
    const Vec3 mask = {strip.along == Axis::X ? 0.0f : 1.0f, strip.along == Axis::Y ? 0.0f : 1.0f,
                       strip.along == Axis::Z ? 0.0f : 1.0f};
    const SimpleMesh& left = pieces[strip.from.Index()];
    const SimpleMesh& right = pieces[strip.from.Across(strip.along).Index()];
    const std::vector<Vec3> outline = left.GetVerticesAlongAxis(strip.along, fromLow ? high : low, strip.order);
    const int parts = parts_[static_cast<std::size_t>(strip.along)];
    const SimpleMesh joint =
        SimpleMesh::Bridge(outline, right.GetVerticesAlongAxis(strip.along, fromLow ? low : high), mask, parts, 1);
    const std::size_t cornersOfPart = 2 * 3;
    hasHoles_ |= joint.triangles.size() < (outline.size() - 1) * static_cast<std::size_t>(parts) * cornersOfPart;
    return joint;
  }

  // The flat surfaces between the corners on the six sides.
  SimpleMesh Panels() const {
    const float x = stretch_.x * 0.5f, y = stretch_.y * 0.5f, z = stretch_.z * 0.5f;
    const float right = x + edge_.x, top = y + edge_.y, back = z + edge_.z;
    const auto [alongX, alongY, alongZ] = parts_;
    SimpleMesh panels;
    panels.AddPlane({-x, top, z}, {x, top, z}, {x, top, -z}, {-x, top, -z}, alongX, alongZ);
    panels.AddPlane({-x, -top, -z}, {x, -top, -z}, {x, -top, z}, {-x, -top, z}, alongX, alongZ);
    panels.AddPlane({-right, y, z}, {-right, y, -z}, {-right, -y, -z}, {-right, -y, z}, alongZ, alongY);
    panels.AddPlane({right, y, -z}, {right, y, z}, {right, -y, z}, {right, -y, -z}, alongZ, alongY);
    panels.AddPlane({x, y, back}, {-x, y, back}, {-x, -y, back}, {x, -y, back}, alongX, alongY);
    panels.AddPlane({-x, y, -back}, {x, y, -back}, {x, -y, -back}, {-x, -y, -back}, alongX, alongY);
    return panels;
  }

  const PlatformMeshData& data_;
  SimpleMesh source_;
  Vec3 stretch_;  // distance that is added along each axis
  Vec3 edge_;     // distance from the middle of the source to its sides
  std::array<int, 3> parts_;
  bool hasHoles_ = false;
};

// ---- gaps and flat surfaces ----

// Shortens both ends of the segment, so that the gap to the next segment has the same width everywhere, and so do the
// bevels. Without this, the bend would make both narrower toward the axis. The middle of the segment does not move.
void LeaveGap(SimpleMesh& body, const PlatformMeshData& data, float bevel) {
  const float half = data.Width() * 0.5f, gap = data.shape->gap;
  if (gap <= 0 || half <= 0) return;
  for (Vec3& vertex : body.vertices) {
    if (vertex.x == 0) continue;
    const float fromAxis = std::max(data.CircleRadius() - vertex.z, 0.001f);  // the tip of a whole slice is on the axis
    const float widening = data.CircleRadius() / fromAxis;
    const float end = (gap * 0.5f + bevel) * widening;
    const float squeeze = std::min(1.0f, half / end);  // a very short segment consists only of its two bevels
    const float way = half - std::abs(vertex.x);
    const float moved = way <= bevel ? (gap * 0.5f + way) * widening * squeeze
                                     : Mix(end * squeeze, half, (way - bevel) / (half - bevel));
    vertex.x = std::copysign(half - moved, vertex.x);
  }
}

SimpleMesh GenerateDetail(const PlatformMeshData& data, const PlatformShapeDetailInfo& detail) {
  if (detail.side != MeshDetailSide::Top && detail.side != MeshDetailSide::Front) {
    LogError("The ring shape {} has a detail on the unsupported side {}.", data.shape->name,
             static_cast<int>(detail.side));
    return {};
  }
  const float depth = data.Depth() - 2 * detail.depthPadding;
  if (depth < 0 || !detail.baseMesh) return {};
  const auto count = [](float quotient) {
    return std::isfinite(quotient) && quotient >= 2 ? static_cast<int>(quotient) : 1;
  };
  const int rows = count(depth / detail.depthSpacing);
  const float arc = std::max(data.angle - 2 * detail.anglePadding, 1.0f);
  const int columns = count(arc / detail.angleSpacing);
  const float step = arc / static_cast<float>(columns);
  const float first = data.angle * 0.5f - step * static_cast<float>(columns - 1) * 0.5f;

  SimpleMesh all;
  const SimpleMesh one =
      SimpleMesh(*detail.baseMesh).ScaleVertices(detail.baseScale.x, detail.baseScale.y, detail.baseScale.z);
  for (int row = 0; row <= rows; ++row) {
    const float outward = static_cast<float>(row) / static_cast<float>(rows);
    const float scale = detail.scaleOverDepth.At(outward);
    const SimpleMesh grown = one.NewWithScaledVertices(scale, scale, scale).OffsetVertices(0, data.Height() / 2, 0);
    const float radius = data.CircleRadius() - data.Depth() / 2 + detail.depthPadding + depth * outward;
    for (int column = 0; column < columns; ++column) {
      const float angle = first + step * static_cast<float>(column);
      all.Append(grown.NewWithVertexOffset(OnCircle(radius, 0, angle * toRadians)));
    }
  }
  return all;
}

// Makes the normals of the large surfaces flat up to their edges.
void Flatten(SimpleMesh& body, float top) {
  for (std::size_t i = 0; i < body.vertices.size(); ++i) {
    const Vec3 at = body.vertices[i], outward = Unit({at.x, 0, at.z});
    Vec3& normal = body.normals[i];
    if (MathExtensions::Approx(at.y, top)) normal = Vec3::Up;
    if (Dot(outward, normal) > 0.95f) normal = outward;
    if (Dot(-outward, normal) > 0.95f) normal = -outward;
  }
}

// ---- collision meshes ----

struct CollisionBody {
  explicit CollisionBody(const PlatformMeshData& wanted)
      : data(WithShape(wanted)),
        y(std::max(wanted.Height() / 2, 0.001f)),
        z(std::max(wanted.Depth() / 2, 0.001f)),
        x(std::max(wanted.Width() / 2, 0.001f)),
        inner(std::max(wanted.CircleRadius() - z, 0.001f)),
        outer(std::max(inner + 0.001f, wanted.CircleRadius() + z)) {
    const float quotient = std::ceil(data.angle / std::max(data.shape->collisionMaxSegmentAngle, 1.0f));
    if (std::isfinite(quotient) && quotient >= 2) pieces = static_cast<int>(quotient);
  }

  void AddFlat() { Generator::AddQuad(vertices, triangles, {-x, y, -z}, {-x, y, z}, {x, y, z}, {x, y, -z}); }

  void AddClosedBox() {
    AddFlat();
    Generator::AddQuad(vertices, triangles, {-x, -y, -z}, {x, -y, -z}, {x, -y, z}, {-x, -y, z});
    Generator::AddQuad(vertices, triangles, {-x, -y, z}, {x, -y, z}, {x, y, z}, {-x, y, z});
    Generator::AddQuad(vertices, triangles, {x, -y, -z}, {-x, -y, -z}, {-x, y, -z}, {x, y, -z});
    Generator::AddQuad(vertices, triangles, {x, -y, z}, {x, -y, -z}, {x, y, -z}, {x, y, z});
    Generator::AddQuad(vertices, triangles, {-x, -y, -z}, {-x, -y, z}, {-x, y, z}, {-x, y, -z});
  }

  void AddCurved() {
    for (int i = 0; i <= pieces; ++i) {
      vertices.push_back(OnCircle(inner, y, AngleAt(i)));
      vertices.push_back(OnCircle(outer, y, AngleAt(i)));
      if (i == pieces) break;
      Generator::AddTriangle(triangles, 2 * i, 2 * i + 1, 2 * i + 3);
      Generator::AddTriangle(triangles, 2 * i, 2 * i + 3, 2 * i + 2);
    }
  }

  void AddClosedCurved() {
    static constexpr int piece[][3] = {{0, 1, 5}, {0, 5, 4}, {2, 7, 3}, {2, 6, 7},
                                       {1, 3, 7}, {1, 7, 5}, {0, 4, 6}, {0, 6, 2}};
    for (int i = 0; i <= pieces; ++i) {
      for (const float height : {y, -y}) {
        vertices.push_back(OnCircle(inner, height, AngleAt(i)));
        vertices.push_back(OnCircle(outer, height, AngleAt(i)));
      }
      if (i == pieces) break;
      for (const auto& [a, b, c] : piece) Generator::AddTriangle(triangles, 4 * i + a, 4 * i + b, 4 * i + c);
    }
    if (data.angle >= 359.99f) return;
    const int last = 4 * pieces;
    Generator::AddTriangle(triangles, 0, 2, 3);
    Generator::AddTriangle(triangles, 0, 3, 1);
    Generator::AddTriangle(triangles, last, last + 1, last + 3);
    Generator::AddTriangle(triangles, last, last + 3, last + 2);
  }

  float AngleAt(int piece) const {
    return static_cast<float>(piece) * data.angle * toRadians / static_cast<float>(pieces);
  }

  const PlatformMeshData& data;
  float y, z, x, inner, outer;
  int pieces = 1;
  std::vector<Vec3> vertices;
  std::vector<int> triangles;
};

// Returns the position on the circle, from 0 to 1.
float PartOfCircle(Vec3 at) {
  const float part = std::atan2(-at.z, at.x) / (2 * pi);
  return part < 0 ? part + 1 : part;
}

Vec2 GetUv(Vec3 at, Vec3 middle, const PlatformMeshData& data, bool isTop, bool isRadial) {
  // Keeps the corners of a triangle together where the circle closes. Otherwise the triangle would show the whole
  // texture.
  const float part = PartOfCircle(at), round = part + std::nearbyint(PartOfCircle(middle) - part);
  const float inner = data.CircleRadius() - data.Depth() / 2;
  const float outward = (std::hypot(at.x, at.z) - inner) / std::max(data.Depth(), 0.001f);
  const float up = (at.y + data.Height() / 2) / std::max(data.Height(), 0.001f);
  if (isTop) return {round, outward};
  return {isRadial ? round : outward, up};
}

}  // namespace

float PlatformMeshData::Width() const { return CircleRadius() * 2 * pi * angle / 360; }

// Marks a plain piece as bendable: this lets the renderer also draw shorter pieces with the same mesh.
static void LetBend(Mesh& mesh, const PlatformMeshData& data, float bevel) {
  const PlatformShape& shape = *data.shape;
  const bool isPlain = data == PlatformMeshData{.shape = &shape, .angle = data.angle} && shape.details.empty() &&
                       !shape.generateSurfaceUvSubmeshes;
  if (!isPlain || !shape.bend || data.angle >= 180 || shape.gap <= 0) return;
  mesh.arc.ends = shape.gap * 0.5f + bevel;
  mesh.arc.family = &shape;
  for (Mesh::Vertex& vertex : mesh.vertices) vertex.uv.x = std::atan2(-vertex.position.z, vertex.position.x);
}

// Removes triangles without an area. Bridges contain some if two of their points are equal.
static void DropClosedTriangles(SimpleMesh& mesh) {
  std::vector<int>& all = mesh.triangles;
  std::size_t kept = 0;
  for (std::size_t i = 0; i + 2 < all.size(); i += 3) {
    const int a = all[i], b = all[i + 1], c = all[i + 2];
    if (a == b || b == c || c == a) continue;
    for (const int vertex : {a, b, c}) all[kept++] = vertex;
  }
  all.resize(kept);
}

Mesh& PlatformMeshGenerator::Generate(const PlatformMeshData& data) {
  WithShape(data);
  Mesh& mesh = Mesh::Create(Format("GeneratedMesh_{}_{}", data.shape->name, data.angle));
  SimpleMesh segment;
  float bevel = 0;
  if (data.shape->baseMeshv2) {
    Body body(data);
    bevel = body.CornerSize().x;
    segment = body.Make();
    if (data.Bend()) LeaveGap(segment, data, bevel);
  }
  if (segment.triangles.empty()) {
    LogError("The source mesh of the ring shape {} does not have eight corners.", data.shape->name);
    return mesh;
  }
  if (data.Bend()) {
    ProjectOnCircle(segment, data.Width(), data.angle, data.CircleRadius());
    const float inner = data.CircleRadius() - data.Depth() / 2;
    mesh.arc = {data.angle, inner, inner + data.Depth(), data.Height() / 2};
  }
  for (const PlatformShapeDetailInfo& detail : data.shape->details) segment.Append(GenerateDetail(data, detail));
  segment.Optimize();
  DropClosedTriangles(segment);
  segment.RecalculateNormals();
  if (data.FlattenNormals()) Flatten(segment, data.Height() / 2);
  segment.ApplyToMesh(mesh);
  if (data.shape->generateSurfaceUvSubmeshes) ApplySurfaceUvsAndSubmeshes(mesh, data);
  LetBend(mesh, data, bevel);
  mesh.Upload();
  return mesh;
}

void PlatformMeshGenerator::ProjectOnCircle(SimpleMesh& subMesh, float length, float angle, float circleRadius) {
  for (Vec3& vertex : subMesh.vertices) {
    const float part = length != 0 ? std::clamp((vertex.x + length / 2) / length, 0.0f, 1.0f) : 0;
    const float turned = (1 - part) * angle;
    const Vec3 middle = OnCircle(circleRadius, 0, turned * toRadians);
    const Vec3 forward = Unit(OnCircle(circleRadius, 0, (turned + 0.1f) * toRadians) - middle);
    const Vec3 toAxis = {forward.z, 0, -forward.x};
    vertex = middle + Vec3{0, vertex.y, 0} + toAxis * vertex.z;
  }
}

// ---- collision meshes ----

Mesh& PlatformMeshGenerator::GenerateCollision(const PlatformMeshData& data) {
  if (WithShape(data).shape->closedCollision)
    return data.Bend() ? GenerateClosedCurvedCollision(data) : GenerateClosedBoxCollision(data);
  return data.Bend() ? GenerateCurvedCollision(data) : GenerateFlatCollision(data);
}

static Mesh& Finish(CollisionBody& body) {
  return PlatformMeshGenerator::CreateCollisionMesh(body.data, body.vertices, std::move(body.triangles));
}

Mesh& PlatformMeshGenerator::GenerateFlatCollision(const PlatformMeshData& data) {
  CollisionBody body(data);
  body.AddFlat();
  return Finish(body);
}
Mesh& PlatformMeshGenerator::GenerateClosedBoxCollision(const PlatformMeshData& data) {
  CollisionBody body(data);
  body.AddClosedBox();
  return Finish(body);
}
Mesh& PlatformMeshGenerator::GenerateCurvedCollision(const PlatformMeshData& data) {
  CollisionBody body(data);
  body.AddCurved();
  return Finish(body);
}
Mesh& PlatformMeshGenerator::GenerateClosedCurvedCollision(const PlatformMeshData& data) {
  CollisionBody body(data);
  body.AddClosedCurved();
  return Finish(body);
}

Mesh& PlatformMeshGenerator::CreateCollisionMesh(const PlatformMeshData& data, const std::vector<Vec3>& vertices,
                                                 std::vector<int> triangles) {
  Mesh& mesh = Mesh::Create(Format("GeneratedCollisionMesh_{}_{}", WithShape(data).shape->name, data.angle));
  for (const Vec3 vertex : vertices) mesh.vertices.push_back({vertex, {}, {}, {}});
  mesh.parts = {std::move(triangles)};
  mesh.Upload();
  return mesh;
}

void PlatformMeshGenerator::AddTriangle(std::vector<int>& triangles, int a, int b, int c) {
  triangles.insert(triangles.end(), {a, b, c});
}
void PlatformMeshGenerator::AddQuad(std::vector<Vec3>& vertices, std::vector<int>& triangles, Vec3 a, Vec3 b, Vec3 c,
                                    Vec3 d) {
  const int first = static_cast<int>(vertices.size());
  vertices.insert(vertices.end(), {a, b, c, d});
  AddTriangle(triangles, first, first + 1, first + 2);
  AddTriangle(triangles, first, first + 2, first + 3);
}

int PlatformMeshGenerator::AngleCompare(Vec3 a, Vec3 b, Vec3 axis) {
  const auto angle = [axis](Vec3 v) {
    const double lengths = std::sqrt(static_cast<double>(Dot(v, v)) * Dot(axis, axis));
    return lengths < 1e-15 ? 0 : std::acos(std::clamp(Dot(v, axis) / lengths, -1.0, 1.0));
  };
  const double first = angle(a), second = angle(b);
  return first < second ? -1 : first > second ? 1 : 0;
}
int PlatformMeshGenerator::AngleCompareUp(Vec3 a, Vec3 b) { return AngleCompare(a, b, {0, 1, 0}); }
int PlatformMeshGenerator::AngleCompareDown(Vec3 a, Vec3 b) { return AngleCompare(a, b, {0, -1, 0}); }
int PlatformMeshGenerator::AngleCompareForward(Vec3 a, Vec3 b) { return AngleCompare(a, b, {0, 0, 1}); }
int PlatformMeshGenerator::AngleCompareBack(Vec3 a, Vec3 b) { return AngleCompare(a, b, {0, 0, -1}); }

// ---- texture coordinates ----

void PlatformMeshGenerator::ApplySurfaceUvsAndSubmeshes(Mesh& mesh, const PlatformMeshData& data) {
  WithShape(data);
  const SimpleMesh source(mesh);
  mesh.vertices.clear();
  mesh.parts.assign(2, {});
  mesh.arc.ends = 0;  // the new texture coordinates cannot be used to draw shorter pieces
  for (std::size_t i = 0; i + 2 < source.triangles.size(); i += 3) {
    const auto corner = [&](std::size_t index) { return static_cast<std::size_t>(source.triangles[i + index]); };
    const Vec3 a = source.vertices[corner(0)], b = source.vertices[corner(1)], c = source.vertices[corner(2)];
    const Vec3 normal = Unit(Cross(b - a, c - a));
    const Vec3 middle = (a + b + c) * (1.0f / 3);
    const bool isTop = normal.y > 0.5f;
    const bool isRadial = std::abs(Dot(normal, Unit({middle.x, 0, middle.z}))) > 0.5f;
    for (const std::size_t vertex : {corner(0), corner(1), corner(2)}) {
      const Vec3 at = source.vertices[vertex];
      mesh.parts[isTop ? 0 : 1].push_back(static_cast<int>(mesh.vertices.size()));
      mesh.vertices.push_back({at, source.normals[vertex], GetUv(at, middle, data, isTop, isRadial), {}});
    }
  }
  mesh.Upload();
}

}  // namespace game
