// The colours of the levels. A ring and its deadly parts must differ in brightness by a factor of 4 at least, so that
// everybody can tell them apart. Rings also stand out from the column, the lower sky and its clouds, also in fever. The
// ball stands out from the column, also for players who do not see all colours. `./test scenes/run` checks all this,
// and names the levels that fail.
#include "scenes/run/Colours.h"

#include <algorithm>
#include <array>

#include "base/Text.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/levels/ColorTheme.h"
#include "game/run/tower/colorSchemen.h"

namespace scenes {
using namespace game;

namespace {
// In the first land, the ball keeps the colour that it has in the shop and on the map, so that new players know it
// again. Every five levels form a land with its own column and dangers. From its first to its last level, morning
// becomes evening.
constexpr std::size_t levelsInLand = 5;
struct Sky {
  const char *top, *bottom;
};
struct Look {
  const char *ring, *ball;
};
struct Land {
  const char* name;
  Sky morning, evening;
  const char *danger, *band, *trunk, *shade;
  std::array<Look, levelsInLand> looks;
};
constexpr Land lands[] = {
    {"Lagoon",
     {"4A6BFF", "BFF1FF"},
     {"7A62FF", "FFDCEB"},
     "A80F48",
     "FFF3D6",
     "FFF6E6",
     "7466D6",
     {{{"2FD6C3", "FFB21E"}, {"C7B2FF", "FF9A1E"}, {"A9E85C", "FF861E"}, {"FFB5D2", "FF8A1E"}, {"84D2FF", "FF7A1E"}}}},
    {"Sherbet",
     {"FF6FA5", "FFE6BF"},
     {"F2638C", "FFF3D2"},
     "7A1480",
     "F2FBFF",
     "FFF7EE",
     "B65A9C",
     {{{"FFD25A", "18B4F0"}, {"C9F08A", "FF3F8E"}, {"8EC8FF", "FF8A1E"}, {"8FE8DC", "FF4F6E"}, {"DDB8FF", "2F6BF0"}}}},
    {"Meadow",
     {"16A59B", "E9F9BE"},
     {"2E8FD0", "FFF2B0"},
     "7A1F5C",
     "FFF0F2",
     "FFFBEA",
     "4E8FA0",
     {{{"9BE052", "FF5D7E"}, {"FFE169", "7A4FF0"}, {"FFB8C8", "12A08C"}, {"9FE3FF", "FF6A1E"}, {"D9B8FF", "1F9BE0"}}}},
    {"Dusk",
     {"3F1F96", "FF9F8C"},
     {"24247E", "F27AA8"},
     "5E0F58",
     "F0FFFC",
     "B79AE8",
     "8A4FB8",
     {{{"FFCB5C", "2FE0CF"}, {"8FC8FF", "FFE14A"}, {"A8F0C0", "FFD23A"}, {"FFE08A", "FF4FA0"}, {"8FE3E0", "FF8A3D"}}}},
    {"Frost",
     {"2C72E6", "6FB6F2"},
     {"3A55C8", "94AEF0"},
     "A80F44",
     "FFF3DE",
     "7FA8F0",
     "6A8CE0",
     {{{"F4FAFF", "FF8A1E"}, {"7FF0EE", "FF4F8E"}, {"DDB8FF", "FF6A2E"}, {"B4F5E2", "7A4FF0"}, {"FFBEDF", "FFA21E"}}}},
    {"Candy",
     {"8257FF", "FFCDEB"},
     {"FF6FC0", "E8DCFF"},
     "4B1599",
     "FFFFFF",
     "FFFFFF",
     "9A5FD0",
     {{{"FFA3D0", "FFDF3F"}, {"8FE8F0", "FF4FA8"}, {"FFE37A", "B04FF0"}, {"B8F09A", "FF4F8E"}, {"D9B8FF", "FF9A1E"}}}},
    {"Ember",
     {"E2503C", "FF9A52"},
     {"B8324E", "F58A62"},
     "7A1030",
     "EFFFFF",
     "D98A5E",
     "C0607A",
     {{{"F0F4FF", "14A9C4"}, {"FFD05A", "C42FA0"}, {"9FEBD8", "1F8FD8"}, {"F6E08A", "0F7A8C"}, {"FFC8F0", "6A4FF0"}}}},
    {"Midnight",
     {"10164E", "5C7BFF"},
     {"22104E", "A45CFF"},
     "A80F44",
     "FFFFFF",
     "8E96F0",
     "4A4FC0",
     {{{"79E2FF", "FFD23A"}, {"F6F7FF", "FF9A2E"}, {"8FF0C8", "FF5FA0"}, {"FFC2EA", "FFE14A"}, {"FFE27A", "FF5A3E"}}}},
    {"Jungle",
     {"0B7A62", "E4F59A"},
     {"0F5E86", "FFE48A"},
     "5E1440",
     "FFF6E0",
     "C08F5E",
     "5A7F6A",
     {{{"FFD24F", "2F6BF0"}, {"B6EC6A", "7A3FE0"}, {"8FE8C0", "FFD23A"}, {"D2B4FF", "128FA8"}, {"A8E0FF", "E83F8E"}}}},
    {"Desert",
     {"F08A3A", "FFF0C2"},
     {"D8506A", "FFDCA0"},
     "7A1238",
     "FFFBF0",
     "D99A6A",
     "B0705A",
     {{{"8FE6DA", "5A3FE8"}, {"DDB8FF", "1F93D8"}, {"FFCB4F", "8A3FD8"}, {"FFB4D6", "128F9C"}, {"CDE88A", "E83F7E"}}}},
    {"Aurora",
     {"0B2A5E", "3FDDB4"},
     {"2A1A6E", "6FD6FF"},
     "8C0F50",
     "F4FFFF",
     "5F86D0",
     "4A6AC0",
     {{{"D6FF7A", "FFB21E"}, {"8FC0FF", "F0287A"}, {"D8C4FF", "FFD23A"}, {"F2FFF0", "FF6A8E"}, {"FFE48F", "8A3FD8"}}}},
    {"Blossom",
     {"7FA6FF", "FFE1EE"},
     {"B48AF8", "FFD6C8"},
     "8C1456",
     "FFFFFF",
     "FFF6F0",
     "9A7AC0",
     {{{"FFBEDA", "2F9BF0"}, {"D8B4FF", "F04F8E"}, {"B8F0C4", "FF5F9E"}, {"FFE08C", "7A5FF0"}, {"BDE4FF", "FF6F8E"}}}}};

// Orders of the lands, chosen by the tuning. The fifth is the default. In the last order, neighbouring skies are
// similar and suit the ball.
constexpr int orders[][std::size(lands)] = {
    {0, 2, 4, 1, 3, 5, 6, 7, 8, 9, 10, 11}, {5, 1, 0, 6, 2, 3, 4, 7, 11, 8, 10, 9},
    {2, 0, 3, 1, 7, 5, 4, 6, 9, 11, 8, 10}, {3, 7, 0, 5, 6, 1, 4, 2, 10, 9, 11, 8},
    {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}, {6, 0, 4, 5, 3, 2, 9, 1, 7, 8, 11, 10},
    {11, 2, 0, 5, 8, 1, 4, 3, 10, 6, 9, 7}, {4, 10, 0, 7, 11, 2, 3, 5, 1, 8, 6, 9},
    {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11},
};

constexpr bool HaveEachLandOnce() {
  for (const auto& order : orders) {
    for (int land = 0; land < std::ssize(lands); ++land) {
      if (std::ranges::count(order, land) != 1) return false;
    }
  }
  return true;
}
static_assert(HaveEachLandOnce(), "a new land belongs into each of the orders");

// The first level of a land has the land's name, the next ones are "Lagoon 2" and so on.
ColorSchemeAsset Make(const Land& land, std::size_t level) {
  const Look& look = land.looks[level];
  const float hour = static_cast<float>(level) / (levelsInLand - 1);
  const Color top = Mix(Color::Hex(land.morning.top), Color::Hex(land.evening.top), hour);
  const Color bottom = Mix(Color::Hex(land.morning.bottom), Color::Hex(land.evening.bottom), hour);
  const auto surface = [&](const char* color, const char* highlight = nullptr) -> ColorSchemeAsset::ColorPreset {
    const ColorSet colors = SurfaceColours(color, highlight, land.shade);
    return {.Main = colors.main, .Mid = colors.mid, .Specular = colors.spec};
  };
  return {.name = level == 0 ? land.name : Format("{} {}", land.name, level + 1),
          .mc = surface(look.ball, land.band),
          .platform = surface(look.ring),
          .tower = surface(land.trunk),
          .badass = surface(land.danger),
          .background = {bottom, top, top}};
}

// Never destroyed.
const ColorSchemePool& MakePool() {
  const std::vector<const ColorSchemeAsset*>& schemes = Themes();
  ColorSchemePool& pool = *new ColorSchemePool;
  for (const auto& order : orders) {
    auto* const collection = new ColorSchemeCollectionAsset;
    for (const int land : order) {
      const auto first = schemes.begin() + land * static_cast<std::ptrdiff_t>(levelsInLand);
      collection->schemes.insert(collection->schemes.end(), first, first + levelsInLand);
    }
    pool.schemes.push_back(collection);
  }
  return pool;
}
const ColorSchemePool& Pool() {
  static const ColorSchemePool& pool = MakePool();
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

ColorSet SurfaceColours(const char* color, const char* highlight, const char* shade) {
  const Color lit = Color::Hex(color);
  return {InShade(lit, Color::Hex(shade)), lit, highlight ? Color::Hex(highlight) : Mix(lit, Color::White, 0.2f)};
}

const std::vector<const ColorSchemeAsset*>& Themes() {
  static const auto& all = []() -> const std::vector<const ColorSchemeAsset*>& {
    auto& schemes = *new std::vector<const ColorSchemeAsset*>;
    for (const Land& land : lands) {
      for (std::size_t level = 0; level < levelsInLand; ++level) {
        schemes.push_back(new ColorSchemeAsset(Make(land, level)));
      }
    }
    return schemes;
  }();
  return all;
}

Material& FeverColours() {
  static Material& fever = MakeFeverColours("ball in fever", "F23924", "FF8724", "FFCF51");
  return fever;
}

void ColourSky(int level) {
  const ColorSchemeAsset::ColorPreset& colours = colorSchemen::ChosenOf(Pool())[level]->background;
  Material::Named("sky").SetColor("_TopColor", colours.Mid);
  Material::Named("sky").SetColor("_BottomColor", colours.Main);
}

colorSchemen& AddColours(Scene& scene) {
  static Material& gold = MakeFeverColours("ball in gold", "D98A00", "FFC22E", "FFF3B0");
  static Material& sky = Material::Named("sky").Copy("any sky");
  colorSchemen& colours = scene.AddObject("Colours").Add<colorSchemen>();
  colours.colorSchemePool = &Pool();
  colours.mcRef = colours.mcRefColored = Material::Named("ball");
  colours.mcRefSuper = FeverColours();
  colours.mcRefGold = gold;
  colours.platformRef = Material::Named("ring");
  colours.badassRef = Material::Named("danger");
  colours.backgroundRef = Material::Named("sky");
  colours.legacyBackgroundTemplate = colours.currentBackgroundTemplate = sky;
  colours.startSeconds = 0;  // no fade: there are no earlier colours to see
  colours.baseCylinderRefs = {Material::Named("trunk"), Material::Named("trunk fading")};
  colours.splashMat = Material::Named("splat");
  return colours;
}

}  // namespace scenes
