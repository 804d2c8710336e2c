// The parts of levels, and the groups in which levels are played.
#include "scenes/levels/Levels.h"

#include <algorithm>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "game/levels/ASMRPlatform.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelGeneratorSettings.h"
#include "game/levels/LevelLibrary.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/PlatformGap.h"
#include "game/levels/rings/TowerConfig.h"
#include "game/run/tower/LevelGenerator.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/ThemeManager.h"
#include "scenes/run/Rings.h"
#include "scenes/run/Segments.h"

namespace scenes {
using namespace game;

namespace {
constexpr float ballPath = 8.6f;  // distance from the tower's axis
constexpr float coinHeight = 3.2f;

// The groups of levels, by their numbers in the tuning. Other numbers below 27 mean the older levels of "classic". In
// groups 1 and 2, each attempt has new random rings (ClassicPoolsRuntimeLevelRandomizer). "towers" follows on
// "journey". New groups for some of the players get numbers from 27 on.
struct NumberedGroup {
  std::size_t number;
  const char* name;
};
constexpr NumberedGroup numberedGroups[] = {
    {0, "journey"}, {1, "LevelGroup_ClassicPools"}, {2, "LevelGroup_ClassicPoolsWalls"}, {3, "towers"}};
constexpr std::size_t largestNumber = std::ranges::max(numberedGroups, {}, &NumberedGroup::number).number;
constexpr std::size_t groupCount = std::max<std::size_t>(27, largestNumber + 1);
constexpr const char* otherGroups[] = {"bosses", "bonuses", "missions"};

void BuildGapMarker(GameObject& marker) {
  marker.Add<PlatformGap>();
  marker.AddChild("Coin place", {.position = {0, coinHeight, -ballPath}});  // at 90 degrees of the ring
}

LevelGeneratorSettings MakeGeneratorSettings() {
  LevelGeneratorSettings settings;
  settings.finish = settings.finishReward = RingBands().finishPrefab;
  settings.bossPrize = Template::Named("Boss crown");
  settings.bossTrunk = Template::Named("Boss thorns");
  settings.bonusPrize = Template::Named("Bonus coins");
  settings.coinPrefab = Template::Named("Coin");
  settings.boost = Template::Named("Boost arrow");
  settings.pools = RingPools();
  settings.levelData = &LevelSettings();
  return settings;
}

LevelDataSettings MakeLevelSettings() {
  static const DifficultyEstimatorSettings judging;
  LevelDataSettings settings;
  settings.ringTemplate = Template::Named("Ring");
  settings.gapMarker = Template::Named("Gap marker");
  AddSegmentsTo(settings);
  settings.generator = &RingMaking();
  settings.estimator = &judging;
  settings.keepsLastDanger = settings.opensNoDanger = true;
  LevelThemes();  // levels refer to them by name
  for (const NumberedGroup& group : numberedGroups) LevelLibrary::Group(group.name);
  for (const char* group : otherGroups) LevelLibrary::Group(group);
  settings.levels = LevelLibrary::Data();
  return settings;
}

FeatureVariant Known(const char* ring) { return {.prefab = Template::Named(ring), .enabled = false, .label = ring}; }
}  // namespace

void AddLevelTemplates(Templates& list) {
  list.Add("Ring", [](GameObject& ring) {
    ring.Add<GamePlatformView>();
    ring.Add<ASMRPlatform>();
  });
  list.Add("Gap marker", BuildGapMarker);
}

const LevelDataGeneratorSettings& RingMaking() {
  static const LevelDataGeneratorSettings settings = [] {
    LevelDataGeneratorSettings making;
    making.startGapAngle = 210;                     // below the gap of the start platform
    making.feverTurn = Curve::Linear(0, 0, 1, 10);  // 1 degree at feverDifficulty, which Aligned still accepts
    // Players with difficulties get plain rings instead of moving ones. Moving rings are never added to a level.
    making.features = {{.kind = FeatureKind::Moving, .variants = {Known("Ring swinging"), Known("Ring sinking")}},
                       {.kind = FeatureKind::AutoFlip, .variants = {Known("Ring paddle")}}};
    return making;
  }();
  return settings;
}

const LevelDataSettings& LevelSettings() {
  static const LevelDataSettings settings = MakeLevelSettings();
  return settings;
}

Routine ReadLevels() {
  LevelThemes();
  for (const NumberedGroup& group : numberedGroups) {
    LevelLibrary::Group(group.name);
    co_await Breathe();
  }
  for (const char* group : otherGroups) {
    LevelLibrary::Group(group);
    co_await Breathe();
  }
}

ThemeManager& AddLevelManagers(Scene& scene) {
  static const LevelGeneratorSettings settings = MakeGeneratorSettings();
  LevelGenerator& generator = scene.AddObject("Level generator").Add<LevelGenerator>();
  generator.levelGeneratorSettings = &settings;
  generator.boosters = {settings.boost};

  GameObject& managers = scene.AddObject("Levels");
  LevelManager& levels = managers.Add<LevelManager>();
  levels.levelGroupScriptableObjects.assign(groupCount, &LevelLibrary::Group("classic"));
  for (const NumberedGroup& group : numberedGroups) {
    levels.levelGroupScriptableObjects[group.number] = &LevelLibrary::Group(group.name);
  }
  levels.bossGroupScriptableObjects = {&LevelLibrary::Group("bosses")};
  levels.asmrGroupScriptableObjects = {&LevelLibrary::Group("bonuses")};

  ThemeManager& themes = managers.Add<ThemeManager>();
  themes.colorThemeConfig = &LevelThemes();
  themes.bgPlaneMat = Material::Named("sky");
  themes.mcMat = Material::Named("ball");
  themes.platformMat = themes.sharedPlatformMaterial = Material::Named("ring");
  themes.dangerMat = Material::Named("danger");
  themes.green = Color::Hex("7BE56A");
  return themes;
}

}  // namespace scenes
