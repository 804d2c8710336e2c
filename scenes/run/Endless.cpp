// The endless tower: the levels that it consists of, and its trunk.
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/levels/LevelLibrary.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/EndlessModeObjects.h"
#include "game/run/tower/EndlessModeSettings.h"
#include "game/run/tower/EndlessTubesFollow.h"
#include "scenes/run/RunTemplates.h"
#include "scenes/run/Trunk.h"

namespace scenes {
using namespace game;

namespace {
using Difficulty = ListOfLevels::LevelDifficulty;

// Classic levels are sorted from easy to hard.
EndlessModeSettings MakeSettings() {
  const auto& levels = LevelLibrary::Group("classic").levels;
  EndlessModeSettings settings;
  settings.LevelBatchesOrder = {Difficulty::Begin, Difficulty::Easy, Difficulty::Medium, Difficulty::Hard};
  const std::size_t batches = settings.LevelBatchesOrder.size();
  for (std::size_t i = 0; i < batches; ++i) {
    const auto from = static_cast<std::ptrdiff_t>(levels.size() * i / batches),
               to = static_cast<std::ptrdiff_t>(levels.size() * (i + 1) / batches);
    settings.LevelScriptableObjectsList.push_back(
        {.levelDifficulty = settings.LevelBatchesOrder[i], .levels = {levels.begin() + from, levels.begin() + to}});
  }
  settings.CameraInitialAngle = {33, 0, 0};
  settings.CameraInitialPositon = {0, 39, -50};
  return settings;
}

GameObject& AddTrunk(GameObject& tower) {
  constexpr float top = 90;
  GameObject& trunk = tower.AddChild("Endless trunk");
  EndlessTubesFollow& follow = trunk.Add<EndlessTubesFollow>();
  const float length = -follow.yDistanceBetweenTubes;
  for (int i = 0; i < 3; ++i) {
    const float middle = top - length * (static_cast<float>(i) + 0.5f);
    follow.tubes.push_back(AddTrunkPiece(trunk, "Tube", middle, length).Place());
  }
  trunk.SetActive(false);
  return trunk;
}

EndlessModeObjectHandler& ShowDuring(bool endless, GameObject& manager, Ref<GameObject> object) {
  EndlessModeObjectHandler& handler = manager.Add<EndlessModeObjectHandler>();
  handler.FollowState = endless;
  handler.gameObject = object;
  return handler;
}

// The mode's own sky, shown if the configuration gives the mode a world of its own.
void AddWorld(Scene& scene) {
  static Material& look = Material::Named("sky").Copy("endless sky");
  look.SetColor("_TopColor", Color::Hex("0B2A5E"));
  look.SetColor("_BottomColor", Color::Hex("3FDDB4"));
  GameObject& sky = scene.AddObject("Endless sky");
  sky.Add<Renderer>().SetMaterial(look);
  sky.SetActive(false);

  GameObject& world = scene.AddObject("Endless world");
  EndlessModeCosmeticWorld& change = world.Add<EndlessModeCosmeticWorld>();
  change.onWorldChangeNotActive.Add(&change, [&world] { world.SetActive(false); });
  ShowDuring(true, world, sky).followSensitivity = 0;
}
}  // namespace

void AddEndlessMode(Scene& scene, Base& tower) {
  static const EndlessModeSettings settings = MakeSettings();
  GameObject& manager = scene.AddObject("Endless mode");
  manager.Add<EndlessGenerator>().settings = &settings;
  ShowDuring(false, manager, tower.mainBranch);
  ShowDuring(true, manager, AddTrunk(tower.Object()));
  AddWorld(scene);
}

}  // namespace scenes
