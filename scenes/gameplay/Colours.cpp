// The colours of the levels. A ring and what kills on it must differ in brightness by a factor of 4 at least, so that
// everybody can tell them apart.
#include "scenes/gameplay/Colours.h"

#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/tower/colorSchemen.h"

namespace scenes {
using namespace game;

namespace {
struct Theme {
  const char* name;
  const char *skyTop, *skyBottom, *ring, *danger, *ball, *band, *trunk, *shade;
};
constexpr Theme themes[] = {
    {"Lagoon", "4A6BFF", "BFF1FF", "2FD6C3", "A80F48", "FFB21E", "FFF3D6", "FFF6E6", "7466D6"},
    {"Sherbet", "FF6FA5", "FFE6BF", "FFD25A", "8A1C8C", "18B4F0", "F2FBFF", "FFF7EE", "B65A9C"},
    {"Meadow", "16A59B", "E9F9BE", "9BE052", "7A1F5C", "FF5D7E", "FFF0F2", "FFFBEA", "4E8FA0"},
    {"Dusk", "3F1F96", "FF9F8C", "FFB870", "5E0F58", "2FE0CF", "F0FFFC", "B79AE8", "8A4FB8"},
    {"Frost", "2C72E6", "A6DBFB", "F4FAFF", "C21450", "FF8A1E", "FFF3DE", "C4DBFF", "6A8CE0"},
    {"Candy", "8257FF", "FFCDEB", "FFA3D0", "4B1599", "FFDF3F", "FFFFFF", "FFFFFF", "9A5FD0"},
    {"Ember", "E2503C", "FFC07A", "FFF3DA", "8C1238", "14A9C4", "EFFFFF", "FFC98F", "C0607A"},
    {"Midnight", "10164E", "5C7BFF", "79E2FF", "C4124F", "FFD23A", "FFFFFF", "8E96F0", "4A4FC0"},
};

// The orders in which levels can go through them, chosen remotely. The last one is the usual one.
constexpr int orders[][std::size(themes)] = {
    {0, 2, 4, 1, 3, 5, 6, 7}, {5, 1, 0, 6, 2, 3, 4, 7}, {2, 0, 3, 1, 7, 5, 4, 6},
    {3, 7, 0, 5, 6, 1, 4, 2}, {0, 1, 2, 3, 4, 5, 6, 7},
};

ColorSchemeAsset::ColorPreset Solid(const char* color, const char* highlight, const char* shade) {
  const Color lit = Color::Hex(color);
  return {InShade(lit, Color::Hex(shade)), lit, highlight ? Color::Hex(highlight) : Mix(lit, Color::White, 0.2f)};
}

ColorSchemeAsset Make(const Theme& theme) {
  const Color top = Color::Hex(theme.skyTop), bottom = Color::Hex(theme.skyBottom);
  return {.name = theme.name,
          .mc = Solid(theme.ball, theme.band, theme.shade),
          .platform = Solid(theme.ring, nullptr, theme.shade),
          .tower = Solid(theme.trunk, nullptr, theme.shade),
          .badass = Solid(theme.danger, nullptr, theme.shade),
          .background = {bottom, top, top}};
}

// All of it lasts as long as the game.
ColorSchemePool& MakePool() {
  const std::vector<const ColorSchemeAsset*>& schemes = Themes();
  ColorSchemePool& pool = *new ColorSchemePool;
  for (const auto& order : orders) {
    auto* const collection = new ColorSchemeCollectionAsset;
    for (const int theme : order) collection->schemes.push_back(schemes[static_cast<std::size_t>(theme)]);
    pool.schemes.push_back(collection);
  }
  return pool;
}

Material& MakeFeverColours(const char* name, const char* rim, const char* middle, const char* core) {
  Material& material = Material::Named("ball").Copy(name);
  material.SetColor("_ColorMain", Color::Hex(rim));
  material.SetColor("_MidColor", Color::Hex(middle));
  material.SetColor("_SpecColor", Color::Hex(core));
  return material;
}
}  // namespace

const std::vector<const ColorSchemeAsset*>& Themes() {
  static const auto& all = []() -> const std::vector<const ColorSchemeAsset*>& {
    auto& schemes = *new std::vector<const ColorSchemeAsset*>;
    for (const Theme& theme : themes) schemes.push_back(new ColorSchemeAsset(Make(theme)));
    return schemes;
  }();
  return all;
}

Material& FeverColours() {
  static Material& fever = MakeFeverColours("ball in fever", "F23924", "FF8724", "FFCF51");
  return fever;
}

colorSchemen& AddColours(Scene& scene) {
  static ColorSchemePool& pool = MakePool();
  static Material& gold = MakeFeverColours("ball in gold", "D98A00", "FFC22E", "FFF3B0");
  colorSchemen& colours = scene.AddObject("Colours").Add<colorSchemen>();
  colours.colorSchemePool = &pool;
  colours.mcRef = colours.mcRefColored = Material::Named("ball");
  colours.mcRefSuper = FeverColours();
  colours.mcRefGold = gold;
  colours.platformRef = Material::Named("ring");
  colours.badassRef = Material::Named("danger");
  colours.backgroundRef = Material::Named("sky");
  colours.baseCylinderRefs = {Material::Named("trunk"), Material::Named("trunk fading")};
  colours.splashMat = Material::Named("splat");
  return colours;
}

}  // namespace scenes
