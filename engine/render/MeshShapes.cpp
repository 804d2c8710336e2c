#include "engine/render/MeshShapes.h"

#include <array>
#include <numbers>
#include <span>

namespace engine::shapes {
using base::Vec3;

namespace {
constexpr float pi = std::numbers::pi_v<float>;

// Adds triangles between rows of vertices. `start` is the first vertex.
void AddGrid(Mesh& mesh, int start, int columns, int rows, bool turned) {
  std::vector<int>& triangles = mesh.parts[0];
  for (int row = 0; row + 1 < rows; ++row) {
    for (int column = 0; column + 1 < columns; ++column) {
      const int a = start + row * columns + column, b = a + 1, c = a + columns, d = c + 1;
      if (turned) {
        triangles.insert(triangles.end(), {a, b, c, b, d, c});
      } else {
        triangles.insert(triangles.end(), {a, c, b, b, c, d});
      }
    }
  }
}

float Part(const Vec3& v, int axis) { return axis == 0 ? v.x : axis == 1 ? v.y : v.z; }
Vec3 FromParts(int axis, float along, float next, float last) {
  return axis == 0 ? Vec3{along, next, last} : axis == 1 ? Vec3{last, along, next} : Vec3{next, last, along};
}
}  // namespace

void FillCube(Mesh& mesh, float bevel, int steps) {
  struct Line {    // across a face
    float corner;  // which side of the inner box it belongs to
    float slope;   // how far the normal leans outward
  };
  std::vector<Line> lines;
  for (int i = steps; i >= 0; --i)
    lines.push_back({-1, -std::tan(pi / 4 * static_cast<float>(i) / static_cast<float>(steps))});
  for (int i = 0; i <= steps; ++i)
    lines.push_back({1, std::tan(pi / 4 * static_cast<float>(i) / static_cast<float>(steps))});

  mesh.parts.assign(1, {});
  const float inner = 0.5f - bevel;
  const int count = static_cast<int>(lines.size());
  for (int axis = 0; axis < 3; ++axis) {
    for (const float side : {-1.0f, 1.0f}) {
      const int start = static_cast<int>(mesh.vertices.size());
      for (const Line& row : lines) {
        for (const Line& column : lines) {
          const Vec3 normal = FromParts(axis, side, column.slope, row.slope).Normalized();
          const Vec3 position = FromParts(axis, side, column.corner, row.corner) * inner + normal * bevel;
          mesh.vertices.push_back(
              {position, normal, {Part(position, (axis + 1) % 3) + 0.5f, Part(position, (axis + 2) % 3) + 0.5f}, {}});
        }
      }
      AddGrid(mesh, start, count, count, side > 0);
    }
  }
}

void FillSphere(Mesh& mesh) {
  constexpr int rows = 24, columns = 40;
  mesh.parts.assign(1, {});
  for (int row = 0; row <= rows; ++row) {
    const float down = static_cast<float>(row) / rows;
    for (int column = 0; column <= columns; ++column) {
      const float round = static_cast<float>(column) / columns;
      const Vec3 normal{std::sin(pi * down) * std::cos(2 * pi * round), -std::cos(pi * down),
                        std::sin(pi * down) * std::sin(2 * pi * round)};
      mesh.vertices.push_back({normal, normal, {round, down}, {}});
    }
  }
  AddGrid(mesh, 0, columns + 1, rows + 1, false);
}

namespace {
// Creates a side with edges at these angles, and two ends. The last edge is connected to the first.
void FillTube(Mesh& mesh, std::span<const float> angles) {
  const int columns = static_cast<int>(angles.size());
  mesh.parts.assign(1, {});
  for (const float y : {-0.5f, 0.5f}) {
    for (const float angle : angles) {
      const Vec3 normal{std::cos(angle), 0, std::sin(angle)};
      mesh.vertices.push_back({normal + Vec3{0, y, 0}, normal, {angle / (2 * pi), y + 0.5f}, {}});
    }
  }
  AddGrid(mesh, 0, columns, 2, false);
  for (const float y : {-0.5f, 0.5f}) {  // the ends
    const int start = static_cast<int>(mesh.vertices.size());
    for (int column = 0; column + 1 < columns; ++column) {
      const Vec3 edge = mesh.vertices[static_cast<std::size_t>(column)].normal;
      mesh.vertices.push_back({{edge.x, y, edge.z}, {0, y * 2, 0}, {edge.x / 2 + 0.5f, edge.z / 2 + 0.5f}, {}});
      if (column < 2) continue;
      const int last = start + column;
      const int first = y > 0 ? last : last - 1, second = y > 0 ? last - 1 : last;
      mesh.parts[0].insert(mesh.parts[0].end(), {start, first, second});
    }
  }
}
}  // namespace

void FillCylinder(Mesh& mesh) {
  std::array<float, 49> angles{};
  for (std::size_t i = 0; i < angles.size(); ++i) angles[i] = 2 * pi * static_cast<float>(i) / (angles.size() - 1);
  FillTube(mesh, angles);
}

void FillColumn(Mesh& mesh) {
  // Faces of about equal width on the screen: each edge costs time, because graphics cards draw in blocks of pixels.
  constexpr float front[] = {0, 30, 52, 71, 90, 109, 128, 150, 180};
  std::vector<float> angles;
  for (const float angle : front) angles.push_back(angle / 180 * pi);
  for (const float angle : {210.0f, 270.0f, 330.0f, 360.0f}) angles.push_back(angle / 180 * pi);
  FillTube(mesh, angles);
  mesh.facesCamera = true;
}

void FillQuad(Mesh& mesh) {
  for (const float z : {-0.5f, 0.5f}) {
    for (const float x : {-0.5f, 0.5f}) {
      mesh.vertices.push_back({{x, 0, z}, Vec3::Up, {x + 0.5f, z + 0.5f}, {}});
    }
  }
  mesh.parts = {{0, 2, 1, 1, 2, 3}};
}

}  // namespace engine::shapes
