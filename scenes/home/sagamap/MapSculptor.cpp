#include "scenes/home/sagamap/MapSculptor.h"

#include <numbers>

#include "base/Random.h"

namespace scenes {
using base::Vec2;
using base::Vec3;

namespace {
constexpr float pi = std::numbers::pi_v<float>;
float Part(int step, int steps) { return static_cast<float>(step) / static_cast<float>(steps); }
}  // namespace

void MapSculptor::Stand(const base::Pose& place) {
  x_ = place.rotation * Vec3::Right * place.scale.x;
  y_ = place.rotation * Vec3::Up * place.scale.y;
  z_ = place.rotation * Vec3::Forward * place.scale.z;
  origin_ = place.position;
}

int MapSculptor::Fewer(int count, int least) const {
  return std::max(static_cast<int>(std::round(static_cast<float>(count) * detail_)), std::min(count, least));
}

int MapSculptor::Add(Vec3 position, Vec3 normal, float inlay) {
  const Vec3 turned = x_ * (normal.x / Dot(x_, x_)) + y_ * (normal.y / Dot(y_, y_)) + z_ * (normal.z / Dot(z_, z_));
  vertices_.push_back({.position = origin_ + x_ * position.x + y_ * position.y + z_ * position.z,
                       .normal = turned.Normalized(),
                       .uv = {inlay, static_cast<float>(paint.tint)},
                       .color = paint.color.WithAlpha(paint.gloss)});
  return static_cast<int>(vertices_.size()) - 1;
}

void MapSculptor::AddTriangle(int a, int b, int c) {
  const auto at = [&](int i) -> const engine::Mesh::Vertex& { return vertices_[static_cast<std::size_t>(i)]; };
  const Vec3 face = Cross(at(b).position - at(a).position, at(c).position - at(a).position);
  if (Dot(face, face) < 1e-12f) return;
  const bool facesOut = Dot(face, at(a).normal + at(b).normal + at(c).normal) > 0;
  if (!facesOut) std::swap(b, c);
  std::vector<int>& all = triangles_[static_cast<int>(viewer_)];
  all.insert(all.end(), {a, b, c});
}

void MapSculptor::AddGrid(int first, int columns, int rows) {
  for (int row = 0; row + 1 < rows; ++row) {
    for (int column = 0; column + 1 < columns; ++column) {
      const int a = first + row * columns + column, b = a + 1, c = a + columns, d = c + 1;
      AddTriangle(a, b, d);
      AddTriangle(a, d, c);
    }
  }
}

void MapSculptor::AddTurned(std::span<const Vec2> outline, int sides) {
  sides = Fewer(sides, 6);
  const int rows = static_cast<int>(outline.size()), first = static_cast<int>(vertices_.size());
  for (int row = 0; row < rows; ++row) {
    const auto at = [&](int i) { return outline[static_cast<std::size_t>(std::clamp(i, 0, rows - 1))]; };
    const Vec2 point = at(row), along = at(row + 1) - at(row - 1);
    Vec2 normal = {along.y, -along.x};
    if (point.x < 1e-4f) normal = {0, row == 0 ? -1.0f : 1.0f};
    for (int side = 0; side <= sides; ++side) {
      const float angle = 2 * pi * Part(side, sides), x = std::cos(angle), z = std::sin(angle);
      Add({point.x * x, point.y, point.x * z}, {normal.x * x, normal.y, normal.x * z});
    }
  }
  AddGrid(first, sides + 1, rows);
}

void MapSculptor::AddDisk(float radius, float height, int sides) {
  sides = Fewer(sides, 6);
  std::vector<Vec3> edge;
  for (int side = 0; side <= sides; ++side) {
    const float angle = 2 * pi * Part(side, sides);
    edge.push_back({radius * std::cos(angle), height, radius * std::sin(angle)});
  }
  AddField(edge, false);
}

void MapSculptor::AddPuck(float radius, float height, float bevel, int sides, int steps) {
  std::vector<Vec2> outline = {{radius, 0}};
  for (int i = 0; i <= steps; ++i) {
    const float angle = pi / 2 * Part(i, steps);
    outline.push_back({radius - bevel + bevel * std::cos(angle), height - bevel + bevel * std::sin(angle)});
  }
  outline.push_back({0, height});
  AddTurned(outline, sides);
}

void MapSculptor::AddBalls(std::span<const Ball> balls) {
  // The poles of balls point to where the sun is reflected to the camera: so few rows are enough for a round outline
  // and a highlight.
  const Vec3 shining{-0.2f, 0.79f, -0.58f};
  const Vec3 pole = Vec3{Dot(x_, shining), Dot(y_, shining), Dot(z_, shining)}.Normalized();
  const Vec3 aside = Cross(Vec3::Right, pole).Normalized(), up = Cross(pole, aside);
  for (const Ball& ball : balls) {
    const int rows = Fewer(ball.rows, 3), columns = 3 * rows, first = static_cast<int>(vertices_.size());
    std::vector<bool> isHidden;
    for (int row = 0; row <= rows; ++row) {
      for (int column = 0; column <= columns; ++column) {
        const float down = pi * Part(row, rows), round = 2 * pi * Part(column, columns);
        const Vec3 normal = pole * std::cos(down) + (aside * std::cos(round) + up * std::sin(round)) * std::sin(down);
        const Vec3 at = ball.middle + normal * ball.radius;
        isHidden.push_back(std::any_of(balls.begin(), balls.end(), [&](const Ball& other) {
          return &other != &ball && (at - other.middle).Length() < other.radius * 0.97f;
        }));
        Add(at, normal);
      }
    }
    for (int row = 0; row < rows; ++row) {
      for (int column = 0; column < columns; ++column) {
        const int a = row * (columns + 1) + column, b = a + 1, c = a + columns + 1, d = c + 1;
        const auto hidden = [&](int i) { return isHidden[static_cast<std::size_t>(i)]; };
        if (!(hidden(a) && hidden(b) && hidden(d))) AddTriangle(first + a, first + b, first + d);
        if (!(hidden(a) && hidden(c) && hidden(d))) AddTriangle(first + a, first + d, first + c);
      }
    }
  }
}

void MapSculptor::AddBox(Vec3 middle, Vec3 half, float bevel) {
  const Vec3 inner = half - Vec3{bevel, bevel, bevel};
  const Vec3 axes[] = {Vec3::Right, Vec3::Up, Vec3::Forward};
  const int first = static_cast<int>(vertices_.size());
  for (int corner = 0; corner < 8; ++corner) {  // with one vertex for each of its three faces
    const Vec3 way{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f};
    for (const Vec3 axis : axes) {
      const Vec3 normal = axis * Dot(axis, way);
      Add(middle + Vec3{way.x * inner.x, way.y * inner.y, way.z * inner.z} + normal * bevel, normal);
    }
  }
  const auto at = [first](int corner, int axis) { return first + corner * 3 + axis; };
  const auto addQuad = [this](int a, int b, int c, int d) {
    AddTriangle(a, b, c);
    AddTriangle(b, d, c);
  };
  for (int axis = 0; axis < 3; ++axis) {
    const int along = 1 << axis, next = 1 << (axis + 1) % 3, last = 1 << (axis + 2) % 3;
    for (const int side : {0, along}) {
      addQuad(at(side, axis), at(side | next, axis), at(side | last, axis), at(side | next | last, axis));
    }
    for (const int edge : {0, next, last, next | last}) {  // the four edges along this axis
      const int one = (axis + 1) % 3, other = (axis + 2) % 3;
      addQuad(at(edge, one), at(edge | along, one), at(edge, other), at(edge | along, other));
    }
  }
  for (int corner = 0; corner < 8; ++corner) AddTriangle(at(corner, 0), at(corner, 1), at(corner, 2));
}

void MapSculptor::AddStone(Vec3 middle, float radius, int seed) {
  base::Random random(seed);
  constexpr int rows = 4, columns = 6;
  std::vector<Vec3> points;
  for (int row = 0; row <= rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      const bool isPole = row == 0 || row == rows;
      if (isPole && column > 0) {
        points.push_back(points.back());
        continue;
      }
      const float down = pi * Part(row, rows), round = 2 * pi * (Part(column, columns) + Part(row % 2, 2 * columns));
      const float far = radius * random.Between(0.82f, 1.15f);
      points.push_back({std::sin(down) * std::cos(round) * far, std::cos(down) * far * 0.9f,
                        std::sin(down) * std::sin(round) * far});
    }
  }
  const auto add = [&](int a, int b, int c) {  // flat shading: each triangle has its own normal
    const auto at = [&](int i) { return points[static_cast<std::size_t>(i)]; };
    Vec3 normal = Cross(at(b) - at(a), at(c) - at(a));
    if (Dot(normal, at(a) + at(b) + at(c)) < 0) normal = -normal;
    if (normal.Length() < 1e-6f) return;
    const int first = Add(middle + at(a), normal);
    Add(middle + at(b), normal);
    Add(middle + at(c), normal);
    AddTriangle(first, first + 1, first + 2);
  };
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      const int next = (column + 1) % columns, shift = row % 2 == 0 ? 0 : 1;
      const int a = row * columns + column, b = row * columns + next, c = a + columns, d = b + columns;
      shift == 0 ? (add(a, b, c), add(b, d, c)) : (add(a, b, d), add(a, d, c));
    }
  }
}

void MapSculptor::AddArc(float inner, float outer, float bottom, float height, float from, float to, float bevel) {
  const int steps = std::max(2, static_cast<int>((to - from) / (outer < 0.5f ? 30 : 15))),
            first = static_cast<int>(vertices_.size());
  struct Corner {
    float radius, y, out, up;
  };
  std::vector<Corner> corners;
  const float top = bottom + height;
  // Rounds only the upper outer edge: the other edges are hardly visible.
  corners.push_back({outer, bottom, 1, -0.3f});
  for (int i = 0; i <= 2; ++i) {
    const float angle = pi / 2 * Part(i, 2), out = std::cos(angle), up = std::sin(angle);
    corners.push_back({outer - bevel + bevel * out, top - bevel + bevel * up, out, up});
  }
  corners.push_back({inner, top, -0.5f, 0.9f});
  corners.push_back({inner, bottom, -1, -0.5f});
  corners.push_back(corners.front());
  for (int step = 0; step <= steps; ++step) {
    const float angle = base::Mix(from, to, Part(step, steps)) * pi / 180, x = std::cos(angle), z = std::sin(angle);
    for (const Corner& corner : corners) {
      Add({corner.radius * x, corner.y, corner.radius * z}, {corner.out * x, corner.up, corner.out * z});
    }
  }
  AddGrid(first, static_cast<int>(corners.size()), steps + 1);
  for (const bool isEnd : {false, true}) {
    const float angle = (isEnd ? to : from) * pi / 180, way = isEnd ? 1.0f : -1.0f;
    const Vec3 normal{-std::sin(angle) * way, 0, std::cos(angle) * way};
    const int start = static_cast<int>(vertices_.size());
    for (const Corner& corner : corners) {
      Add({corner.radius * std::cos(angle), corner.y, corner.radius * std::sin(angle)}, normal);
    }
    for (int i = 1; i + 2 < static_cast<int>(corners.size()); ++i) AddTriangle(start, start + i, start + i + 1);
  }
}

void MapSculptor::AddSurface(std::span<const Line> lines, bool closed) {
  const int rows = static_cast<int>(lines.size()), columns = static_cast<int>(lines[0].points.size());
  const int first = static_cast<int>(vertices_.size());
  for (int row = 0; row < rows; ++row) {
    const Line& line = lines[static_cast<std::size_t>(row)];
    paint = line.paint;
    for (int column = 0; column < columns; ++column) {
      const auto at = [&](int r, int c) {
        if (closed && c < 0) c = columns - 2;
        if (closed && c >= columns) c = 1;
        return lines[static_cast<std::size_t>(std::clamp(r, 0, rows - 1))]
            .points[static_cast<std::size_t>(std::clamp(c, 0, columns - 1))];
      };
      const Vec3 along = at(row, column + 1) - at(row, column - 1), across = at(row + 1, column) - at(row - 1, column);
      const Vec3 normal = Cross(along, across);
      // A line may be a single point.
      Add(at(row, column), Dot(normal, normal) > 0 ? normal : Vec3::Up, line.isInlay ? 1 : 0);
    }
  }
  AddGrid(first, columns, rows);
}

void MapSculptor::AddField(std::span<const Vec3> edge, bool isInlay) {
  std::vector<int> left;
  for (const Vec3 at : edge.first(edge.size() - 1)) left.push_back(Add(at, Vec3::Up, isInlay ? 1 : 0));
  const auto corner = [&](std::size_t i) { return left[i % left.size()]; };
  const auto at = [&](std::size_t i) { return vertices_[static_cast<std::size_t>(corner(i))].position; };
  // Always removes the corner with the shortest cut, since long thin triangles are slow to draw.
  while (left.size() > 2) {
    std::size_t best = 0;
    float shortest = std::numeric_limits<float>::max();
    for (std::size_t i = 0; i < left.size(); ++i) {
      const Vec3 cut = at(i + 2) - at(i);
      const bool isInside = left.size() == 3 || Cross(at(i + 1) - at(i), cut).y < 0;
      if (isInside && cut.Length() < shortest) {
        shortest = cut.Length();
        best = i;
      }
    }
    AddTriangle(corner(best), corner(best + 1), corner(best + 2));
    left.erase(left.begin() + static_cast<std::ptrdiff_t>((best + 1) % left.size()));
  }
}

void MapSculptor::AddShore(const std::vector<Vec3>& coast, const std::vector<Vec3>& outward) {
  constexpr float reach = 2.6f;
  const int first = static_cast<int>(vertices_.size()), columns = static_cast<int>(coast.size());
  for (const float way : {-0.8f, 0.0f, reach}) {  // the first line is below the land
    for (std::size_t i = 0; i < coast.size(); ++i) {
      Add(coast[i] + outward[i] * way, Vec3::Up, std::min(1 - way / reach, 1.0f));
    }
  }
  AddGrid(first, columns, 3);
}

void MapSculptor::LeaveOutBacks(Viewer viewer, std::span<const Vec3> views) {
  std::vector<int>& all = triangles_[static_cast<int>(viewer)];
  std::vector<int> seen;
  for (std::size_t i = 0; i < all.size(); i += 3) {
    const auto at = [&](std::size_t corner) { return vertices_[static_cast<std::size_t>(all[i + corner])].position; };
    const Vec3 face = Cross(at(1) - at(0), at(2) - at(0));
    const bool isSeen = std::any_of(views.begin(), views.end(), [&](Vec3 to) { return Dot(face, to) > 0; });
    if (isSeen) seen.insert(seen.end(), {all[i], all[i + 1], all[i + 2]});
  }
  all = std::move(seen);
}

void MapSculptor::LeaveOutBacks() {
  // Directions to the camera from the edges of the screen, and the direction to the sun.
  constexpr Vec3 views[] = {{0.3f, 0.35f, -0.9f}, {-0.3f, 0.35f, -0.9f}, {0.3f, 0.95f, -0.25f}, {-0.3f, 0.95f, -0.25f}};
  constexpr Vec3 sun[] = {{-0.38f, 0.80f, -0.46f}};
  LeaveOutBacks(Viewer::Camera, views);
  LeaveOutBacks(Viewer::Sun, sun);
  NearFirst();
}

// Sorts the triangles from front to back, so that hidden pixels are not painted.
void MapSculptor::NearFirst() {
  constexpr Vec3 toCamera = {0, 0.75f, -0.66f};
  constexpr float layer = 0.5f;  // keeps triangles of the same object together
  std::vector<int>& all = triangles_[static_cast<int>(Viewer::Camera)];
  std::vector<std::pair<int, std::size_t>> order;  // depth and first corner of each triangle
  for (std::size_t i = 0; i < all.size(); i += 3) {
    const Vec3 at = vertices_[static_cast<std::size_t>(all[i])].position;
    order.emplace_back(static_cast<int>(std::floor(-Dot(at, toCamera) / layer)), i);
  }
  std::ranges::sort(order);
  std::vector<int> sorted;
  sorted.reserve(all.size());
  for (const auto& [depth, i] : order) sorted.insert(sorted.end(), {all[i], all[i + 1], all[i + 2]});
  all = std::move(sorted);
}

engine::Mesh& MapSculptor::Finish(const std::string& name) {
  engine::Mesh& mesh = engine::Mesh::Create(name);
  std::vector<int> places(vertices_.size(), -1);  // removes unused vertices
  for (std::vector<int>& all : triangles_) {
    if (all.empty()) continue;
    for (int& corner : all) {
      int& place = places[static_cast<std::size_t>(corner)];
      if (place < 0) {
        place = static_cast<int>(mesh.vertices.size());
        mesh.vertices.push_back(vertices_[static_cast<std::size_t>(corner)]);
      }
      corner = place;
    }
    all.shrink_to_fit();
    mesh.parts.push_back(std::move(all));
  }
  mesh.vertices.shrink_to_fit();
  mesh.Upload();
  return mesh;
}

}  // namespace scenes
