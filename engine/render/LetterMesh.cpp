#include "engine/render/LetterMesh.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <map>
#include <set>

#include "base/Letters.h"
#include "base/Log.h"
#include "engine/platform/Files.h"

namespace engine {
using base::Vec2;
using base::Vec3;

namespace {
constexpr float thickness = 0.06f;
constexpr float rowHeight = 1 / 192.0f;  // letters are cut into rows; their corners lie on the rows' borders
constexpr int curveSteps = 4;

using Outline = std::vector<std::vector<Vec2>>;  // closed lines

struct Face {
  std::string file = Files::ReadAsset("fonts/Fredoka_700Bold.ttf");
  FT_Library library = nullptr;
  FT_Face face = nullptr;
  Face() {
    FT_Init_FreeType(&library);
    const auto* bytes = reinterpret_cast<const FT_Byte*>(file.data());
    if (FT_New_Memory_Face(library, bytes, static_cast<FT_Long>(file.size()), 0, &face) != 0) {
      base::LogError("the font for 3D letters cannot be read");
    }
  }
};

// Collects the corners along a letter's outline.
struct Pen {
  Outline lines;
  float unit = 1;
  float x = 0;

  Vec2 At(const FT_Vector* point) const {
    const float height = static_cast<float>(point->y) * unit;
    return {x + static_cast<float>(point->x) * unit, std::round(height / rowHeight) * rowHeight};
  }
  void Add(Vec2 point) {
    if (lines.back().empty() || !(lines.back().back() == point)) lines.back().push_back(point);
  }
  static int Begin(const FT_Vector* to, void* self) {
    Pen& pen = *static_cast<Pen*>(self);
    pen.lines.emplace_back();
    pen.Add(pen.At(to));
    return 0;
  }
  static int Line(const FT_Vector* to, void* self) {
    Pen& pen = *static_cast<Pen*>(self);
    pen.Add(pen.At(to));
    return 0;
  }
  static int Conic(const FT_Vector* control, const FT_Vector* to, void* self) {
    return Cubic(control, control, to, self);
  }
  static int Cubic(const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* self) {
    Pen& pen = *static_cast<Pen*>(self);
    const Vec2 from = pen.lines.back().back();
    for (int i = 1; i <= curveSteps; ++i) {
      const float t = static_cast<float>(i) / curveSteps, rest = 1 - t;
      Vec2 point = from * (rest * rest * rest) + pen.At(first) * (3 * rest * rest * t) +
                   pen.At(second) * (3 * rest * t * t) + pen.At(to) * (t * t * t);
      point.y = std::round(point.y / rowHeight) * rowHeight;
      pen.Add(point);
    }
    return 0;
  }
};

Outline Draw(std::string_view text) {
  static const Face font;
  Pen pen;
  if (!font.face) return {};
  pen.unit = 1 / static_cast<float>(font.face->units_per_EM);
  const FT_Outline_Funcs walk = {Pen::Begin, Pen::Line, Pen::Conic, Pen::Cubic, 0, 0};
  while (!text.empty()) {
    const FT_UInt letter = FT_Get_Char_Index(font.face, base::TakeCharacter(text));  // 0 if the font lacks the letter
    if (letter == 0 || FT_Load_Glyph(font.face, letter, FT_LOAD_NO_SCALE) != 0) continue;
    FT_Outline_Decompose(&font.face->glyph->outline, &walk, &pen);
    pen.x += static_cast<float>(font.face->glyph->advance.x) * pen.unit;
  }
  Vec2 low = {1e9f, 1e9f}, high = {-1e9f, -1e9f};
  for (const auto& line : pen.lines) {
    for (const Vec2 point : line) {
      low = {std::min(low.x, point.x), std::min(low.y, point.y)};
      high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
  }
  for (auto& line : pen.lines) {
    for (Vec2& point : line) point = point - (low + high) * 0.5f;
  }
  return pen.lines;
}

void AddFace(Mesh& mesh, std::initializer_list<Vec3> corners, Vec3 normal) {
  const int first = static_cast<int>(mesh.vertices.size());
  for (const Vec3 corner : corners) mesh.vertices.push_back({corner, normal, {}, {}});
  mesh.parts[0].insert(mesh.parts[0].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

// An edge that crosses a row: its places at the lower and upper border, and whether it goes up or down.
struct Crossing {
  float below, above;
  int way;
  bool operator<(const Crossing& other) const { return below + above < other.below + other.above; }
};

void AddRow(Mesh& mesh, const Outline& lines, float low, float high) {
  std::vector<Crossing> crossings;
  for (const auto& line : lines) {
    for (std::size_t i = 0; i < line.size(); ++i) {
      const Vec2 a = line[i], b = line[(i + 1) % line.size()], bottom = a.y < b.y ? a : b, top = a.y < b.y ? b : a;
      const float middle = (low + high) / 2;
      if (bottom.y >= middle || top.y <= middle) continue;
      const auto at = [&](float y) { return bottom.x + (top.x - bottom.x) * (y - bottom.y) / (top.y - bottom.y); };
      crossings.push_back({at(low), at(high), a.y < b.y ? 1 : -1});
    }
  }
  std::sort(crossings.begin(), crossings.end());
  int inside = 0;
  const Crossing* left = nullptr;
  for (const Crossing& crossing : crossings) {
    if (inside == 0) left = &crossing;
    inside += crossing.way;
    if (inside != 0) continue;
    AddFace(mesh,
            {{left->below, thickness, low},
             {left->above, thickness, high},
             {crossing.above, thickness, high},
             {crossing.below, thickness, low}},
            Vec3::Up);
  }
}

Mesh& Build(const std::string& text) {
  Mesh& mesh = Mesh::Create("letters " + text);
  mesh.parts.resize(1);
  const Outline lines = Draw(text);
  std::set<float> rows;
  for (const auto& line : lines) {
    for (std::size_t i = 0; i < line.size(); ++i) {
      const Vec2 a = line[i], b = line[(i + 1) % line.size()];
      rows.insert(a.y);
      const Vec3 way = Vec3{b.x - a.x, 0, b.y - a.y}.Normalized();
      AddFace(mesh, {{a.x, 0, a.y}, {b.x, 0, b.y}, {b.x, thickness, b.y}, {a.x, thickness, a.y}}, {-way.z, 0, way.x});
    }
  }
  for (auto row = rows.begin(); row != rows.end() && std::next(row) != rows.end(); ++row) {
    AddRow(mesh, lines, *row, *std::next(row));
  }
  mesh.Upload();
  return mesh;
}
}  // namespace

Mesh& LetterMesh(const std::string& text) {
  static auto& made = *new std::map<std::string, base::Ref<Mesh>>;  // never destroyed, like its meshes
  base::Ref<Mesh>& known = made[text];
  if (!known) known = Build(text);
  return *known;
}

}  // namespace engine
