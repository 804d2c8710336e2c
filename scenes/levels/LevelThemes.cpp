// The colours of boss, bonus and mission levels. As in every theme, the brightness of rings and deadly pieces differs
// by a factor of at least 4.
#include "engine/render/Material.h"
#include "game/levels/ColorTheme.h"
#include "scenes/levels/Levels.h"
#include "scenes/run/Colours.h"

namespace scenes {
using namespace game;

namespace {
struct Row {
  const char* name;
  const char *skyTop, *skyBottom, *ring, *danger, *ball, *band, *trunk, *shade;
  // For bonus levels, from top to bottom. Neighbouring colours skip the red between pink and orange, which looks brown
  // in the shade.
  std::array<const char*, 6> rings = {};
};
constexpr Row bossThemes[] = {
    {"Boss thunder", "1B1038", "8E1B57", "F4D0FF", "86103F", "FFD23A", "FFFFFF", "A88BD6", "6A4FB0"},
    {"Boss lava", "3A0A1E", "FF7A3D", "FFF0A0", "861428", "2FE0CF", "F0FFFC", "D68A7A", "9A4A6A"},
    {"Boss frost", "0C1C4A", "4FA8E8", "E4F6FF", "3A1A7A", "FF8A1E", "FFF3DE", "9AB8F0", "4F6AC0"},
};
constexpr Row bonusThemes[] = {
    {"Bonus rainbow",
     "8257FF",
     "FFCDEB",
     "FFA3D0",
     "4B1599",
     "FFDF3F",
     "FFFFFF",
     "FFFFFF",
     "9A5FD0",
     {"FFA3D0", "D3A6FF", "94BCFF", "62DDE0", "9BE67A", "FFE169"}},
    {"Bonus sunrise",
     "FF6FA5",
     "FFE6BF",
     "FFE07A",
     "8A1C8C",
     "18B4F0",
     "F2FBFF",
     "FFF7EE",
     "B65A9C",
     {"FFE07A", "FFD27A", "FFC08C", "FFA9B8", "FFA0DC", "D9A8FF"}},
    {"Bonus meadow",
     "16A59B",
     "E9F9BE",
     "D6F26A",
     "7A1F5C",
     "FF5D7E",
     "FFF0F2",
     "FFFBEA",
     "4E8FA0",
     {"E6F57A", "BFEA66", "8FE070", "5FD890", "4ACFC0", "5CC4EC"}},
};
constexpr Row missionThemes[] = {
    {"Mission gold", "0789BC", "DDF8E4", "FFD25A", "6E1240", "FF5D7E", "FFF0F2", "FFF9EC", "9A7A5A"},
};

// Rings with a gradient are drawn brighter than its colours. This corrects a colour for that.
Color ForGradient(const char* color) {
  const Color ring = Color::Hex(color);
  return {ring.r / 1.5f, ring.g / 1.5f, ring.b / 1.5f};
}

Gradient RingGradient(const Row& row) {
  std::vector<Gradient::ColorKey> keys;
  for (const char* ring : row.rings) keys.push_back({static_cast<float>(keys.size()) / 5, ForGradient(ring)});
  return Gradient(std::move(keys));
}

const ColorTheme* Make(const Row& row) {
  ColorTheme& theme = *new ColorTheme;  // never destroyed
  const Color top = Color::Hex(row.skyTop), bottom = Color::Hex(row.skyBottom);
  theme.name = row.name;
  theme.bgColor = {bottom, top, top};
  theme.baseColor = SurfaceColours(row.trunk, nullptr, row.shade);
  theme.mcColor = SurfaceColours(row.ball, row.band, row.shade);
  theme.platformColor = SurfaceColours(row.ring, nullptr, row.shade);
  theme.dangerColor = SurfaceColours(row.danger, nullptr, row.shade);
  if (row.rings[0]) {
    theme.useGradient = true;
    theme.gradient = RingGradient(row);
  }
  ColorTheme::Add(theme);
  return &theme;
}

template <std::size_t count>
std::vector<const ColorTheme*> MakeAll(const Row (&rows)[count]) {
  std::vector<const ColorTheme*> all;
  for (const Row& row : rows) all.push_back(Make(row));
  return all;
}
}  // namespace

const ColorThemeConfig& LevelThemes() {
  static const ColorThemeConfig themes{
      .AsmrThemes = MakeAll(bonusThemes), .BossThemes = MakeAll(bossThemes), .MissionThemes = MakeAll(missionThemes)};
  return themes;
}

}  // namespace scenes
