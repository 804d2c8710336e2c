/*
 * Turns a mesh into one flat list of triangles that can be cut, stretched, joined and written
 * back. Positions, normals and triangle indices are three parallel stores: a normal belongs to the
 * position with the same index, so code that adds or removes one must do the same to the other.
 * Adding, appending and cutting give every triangle corner its own vertex, and Optimize later
 * joins the corners whose positions are exactly equal. RecalculateNormals shades smoothly across
 * shared vertices only, so whether it runs before or after Optimize decides the look.
 */
#include "game/parts/meshes/SimpleMesh.h"

#include <cstring>
#include <unordered_map>

#include "engine/render/Mesh.h"
#include "game/parts/meshes/MathExtensions.h"

namespace game {
namespace {

// Returns a point between the two points. Exchanging the points gives exactly the same result.
Vec3 Between(Vec3 from, Vec3 to, int part, int parts) {
  // The ends are returned unchanged because multiplying by `parts` and then by its rounded
  // reciprocal could move them slightly. Optimize would then no longer merge them with the corners
  // of a neighbouring plane.
  if (part == 0) return from;
  if (part == parts) return to;
  return (from * static_cast<float>(parts - part) + to * static_cast<float>(part)) * (1 / static_cast<float>(parts));
}

// Not normalized, so that larger triangles have more weight.
Vec3 CalculateTriangleNormal(Vec3 p1, Vec3 p2, Vec3 p3) { return Cross(p2 - p1, p3 - p1); }

struct HashOfPlace {
  std::size_t operator()(Vec3 place) const {
    std::size_t hash = 0;
    for (const float part : {place.x, place.y, place.z}) {
      hash = hash * 1000003 + std::hash<float>()(part);  // 0 and -0 have the same hash
    }
    return hash;
  }
};

}  // namespace

float Along(Vec3 point, Axis axis) { return axis == Axis::X ? point.x : axis == Axis::Y ? point.y : point.z; }

// All parts of the source go into one triangle list, so the division into parts is lost. Only
// positions and normals are taken over.
SimpleMesh::SimpleMesh(const Mesh& source) {
  for (const Mesh::Vertex& vertex : source.vertices) {
    vertices.push_back(vertex.position);
    normals.push_back(vertex.normal);
  }
  for (const std::vector<int>& part : source.parts) triangles.insert(triangles.end(), part.begin(), part.end());
}

SimpleMesh& SimpleMesh::ScaleVertices(float x, float y, float z) {
  for (Vec3& vertex : vertices) vertex = {vertex.x * x, vertex.y * y, vertex.z * z};
  return *this;
}
SimpleMesh& SimpleMesh::OffsetVertices(float x, float y, float z) {
  for (Vec3& vertex : vertices) vertex += {x, y, z};
  return *this;
}

// The three normals are the plain cross product, whose length is twice the area of the triangle.
// They have length 1 only after RecalculateNormals.
SimpleMesh& SimpleMesh::AddTriangle(Vec3 p1, Vec3 p2, Vec3 p3) {
  const int first = static_cast<int>(vertices.size());
  triangles.insert(triangles.end(), {first, first + 1, first + 2});
  vertices.insert(vertices.end(), {p1, p2, p3});
  normals.insert(normals.end(), 3, CalculateTriangleNormal(p1, p2, p3));
  return *this;
}

// Each cell becomes two triangles that share the diagonal from `first` to `opposite`. With divX =
// 2 and divY = 3 this adds 6 cells, so 12 triangles and 36 vertices. If either number is below 1,
// nothing is added.
SimpleMesh& SimpleMesh::AddPlane(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4, int divX, int divY) {
  for (int i = 0; i < divX && divY >= 1; ++i) {
    const Vec3 a = Between(p1, p2, i, divX), b = Between(p1, p2, i + 1, divX);
    const Vec3 d = Between(p4, p3, i, divX), c = Between(p4, p3, i + 1, divX);
    for (int j = 0; j < divY; ++j) {
      const Vec3 first = Between(a, d, j, divY), opposite = Between(b, c, j + 1, divY);
      AddTriangle(first, Between(b, c, j, divY), opposite);
      AddTriangle(first, opposite, Between(a, d, j + 1, divY));
    }
  }
  return *this;
}

// Copies corner by corner through the indices, so shared vertices of `other` are split again and
// vertices that no triangle uses are left out.
SimpleMesh& SimpleMesh::Append(const SimpleMesh& other) {
  const std::size_t count = other.triangles.size();  // `other` may be this object, which grows in the loop
  for (std::size_t i = 0; i < count; ++i) {
    const auto vertex = static_cast<std::size_t>(other.triangles[i]);
    triangles.push_back(static_cast<int>(vertices.size()));
    vertices.push_back(other.vertices[vertex]);
    normals.push_back(other.normals[vertex]);
  }
  return *this;
}
SimpleMesh& SimpleMesh::Append(std::span<const SimpleMesh> others) {
  for (const SimpleMesh& other : others) Append(other);
  return *this;
}

Bounds SimpleMesh::CalculateBounds() const {
  if (vertices.empty()) return {{}, {}};
  Bounds bounds;
  for (const Vec3 vertex : vertices) bounds.Add(vertex);
  return bounds;
}

// A triangle that crosses the border of the box is dropped, not cut. The kept ones retain their
// corner order and their old normals.
SimpleMesh SimpleMesh::GetSubMeshFromBounds(const Bounds& box) const {
  const auto isInside = [&](int vertex) {
    const Vec3 at = vertices[static_cast<std::size_t>(vertex)];
    return box.Overlaps({at, at});
  };
  SimpleMesh inside;
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    if (!isInside(triangles[i]) || !isInside(triangles[i + 1]) || !isInside(triangles[i + 2])) continue;
    for (std::size_t corner = i; corner < i + 3; ++corner) {
      inside.triangles.push_back(static_cast<int>(inside.vertices.size()));
      inside.vertices.push_back(vertices[static_cast<std::size_t>(triangles[corner])]);
      inside.normals.push_back(normals[static_cast<std::size_t>(triangles[corner])]);
    }
  }
  return inside;
}

float SimpleMesh::minSelector(const std::vector<Vec3>& points, Axis axis) {
  float least = Bounds::Far;
  for (const Vec3 point : points) least = std::min(least, Along(point, axis));
  return least;
}
float SimpleMesh::maxSelector(const std::vector<Vec3>& points, Axis axis) {
  float most = -Bounds::Far;
  for (const Vec3 point : points) most = std::max(most, Along(point, axis));
  return most;
}

// The side is the smallest or largest coordinate that `selector` finds, with a fixed tolerance of
// 0.01. If the largest x is 1.5, a vertex at 1.495 is included and one at 1.48 is not.
std::vector<Vec3> SimpleMesh::GetVerticesAlongAxis(Axis axis, Selector selector, Comparison comparison) const {
  const float side = selector(vertices, axis);
  const auto isBefore = [comparison](Vec3 a, Vec3 b) { return comparison(a, b) < 0; };
  std::vector<Vec3> found;
  for (const Vec3 vertex : vertices) {
    const bool isOnSide = std::abs(Along(vertex, axis) - side) < 0.01f;
    if (!isOnSide) continue;
    // Not std::sort, whose behaviour is undefined if the comparison never calls two points equal.
    const auto place = comparison ? std::upper_bound(found.begin(), found.end(), vertex, isBefore) : found.end();
    // Inserting behind all equal vertices keeps `found` sorted for the next search and preserves
    // the order of equal ones.
    found.insert(place, vertex);
  }
  return found;
}

SimpleMesh SimpleMesh::Plane(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4, int divX, int divY) {
  return SimpleMesh().AddPlane(p1, p2, p3, p4, divX, divY);
}

// The planes follow the order of `left`, so reversing that outline turns the strip to face the
// other way. `divX` divides the way from left to right, `divY` each step along the outline.
// Repeated left points only give planes without area.
SimpleMesh SimpleMesh::Bridge(const std::vector<Vec3>& left, const std::vector<Vec3>& right, Vec3 mask, int divX,
                              int divY) {
  const auto findPartner = [&](Vec3 point) {
    const auto matches = [&](Vec3 other) {
      return MathExtensions::Approx(MathExtensions::Mask(other, mask), MathExtensions::Mask(point, mask));
    };
    return std::find_if(right.begin(), right.end(), matches);
  };
  SimpleMesh strip;
  for (std::size_t i = 0; i + 1 < left.size(); ++i) {
    const auto partner = findPartner(left[i]), next = findPartner(left[i + 1]);
    // A step with no partner at one of its ends is skipped, which leaves a gap in the strip.
    if (partner == right.end() || next == right.end()) continue;
    strip.AddPlane(left[i + 1], *next, *partner, left[i], divX, divY);
  }
  return strip;
}

// The first vertex at a position survives together with its normal; the normals of later ones are
// discarded, not averaged. For positions A, B, A, C, `moved` becomes 0, 1, 0, 2 and three vertices
// remain.
SimpleMesh& SimpleMesh::Optimize() {
  std::unordered_map<Vec3, int, HashOfPlace> known;
  known.reserve(vertices.size());
  std::vector<int> moved(vertices.size());
  std::size_t count = 0;
  for (std::size_t i = 0; i < vertices.size(); ++i) {
    const auto [place, isNew] = known.try_emplace(vertices[i], static_cast<int>(count));
    moved[i] = place->second;
    if (!isNew) continue;
    // Compacting in place works because `count` is never greater than `i`, so no unread vertex is
    // overwritten.
    vertices[count] = vertices[i];
    normals[count++] = normals[i];
  }
  vertices.resize(count);
  normals.resize(count);
  for (int& vertex : triangles) vertex = moved[static_cast<std::size_t>(vertex)];
  return *this;
}

// Sums the normals of all triangles at a vertex, weighted by area: a right triangle with legs of 2
// counts 4, one with legs of 1 counts 1.
SimpleMesh& SimpleMesh::RecalculateNormals() {
  normals.assign(vertices.size(), Vec3());
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const auto a = static_cast<std::size_t>(triangles[i]), b = static_cast<std::size_t>(triangles[i + 1]),
               c = static_cast<std::size_t>(triangles[i + 2]);
    const Vec3 normal = CalculateTriangleNormal(vertices[a], vertices[b], vertices[c]);
    for (const std::size_t corner : {a, b, c}) normals[corner] += normal;
  }
  // Sums that are almost zero, as from triangles without area, become a zero normal, since
  // dividing by their length would give useless values.
  for (Vec3& normal : normals) normal = normal.Length() > 1e-5f ? normal.Normalized() : Vec3();
  return *this;
}

// Everything in a vertex except position and normal is reset, and one part remains. Steps that add
// texture coordinates or split the mesh into parts must therefore run afterwards.
void SimpleMesh::ApplyToMesh(Mesh& mesh) const {
  mesh.vertices.clear();
  for (std::size_t i = 0; i < vertices.size(); ++i) mesh.vertices.push_back({vertices[i], normals[i], {}, {}});
  mesh.parts = {triangles};
  mesh.arc.ends = 0;  // the renderer must no longer use the mesh for shorter ring pieces
}

}  // namespace game
