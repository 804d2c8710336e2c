// The saga map: a path of levels over islands, the player's ball on the next level, and a button to play that level.
#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Canvas.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/greetings/AppRater.h"
#include "game/home/greetings/SagaMapStartupEvents.h"
#include "game/home/mapchests/SagaMapChestTween.h"
#include "game/home/mapchests/SagaMapLevelObjectChestAnimation.h"
#include "game/home/sagamap/LevelPlatformSelectedFeedbacks.h"
#include "game/home/sagamap/PadLockAnimation.h"
#include "game/home/sagamap/SagaMapCameraController.h"
#include "game/home/sagamap/SagaMapCloudsController.h"
#include "game/home/sagamap/SagaMapLevelObjectDumb.h"
#include "game/home/sagamap/SagaMapPlayerAvatar.h"
#include "game/home/sagamap/SagaMapTaps.h"
#include "game/home/sagamap/SagaMapTouchManager.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/home/settings/AutoQualitySettingsManager.h"
#include "game/run/controls/RepeatedTaps.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/flow/VisualTransitionController.h"
#include "scenes/home/sagamap/MapBall.h"
#include "scenes/home/sagamap/MapButtons.h"
#include "scenes/home/sagamap/MapPath.h"
#include "scenes/home/sagamap/MapPieces.h"
#include "scenes/home/sagamap/MapScenery.h"
#include "scenes/home/sagamap/MapSigns.h"
#include "scenes/home/sagamap/SagaMapTemplates.h"
#include "scenes/island/MasterOnMap.h"
#include "scenes/kit/Kit.h"
#include "scenes/run/Colours.h"
#include "scenes/world/WorldTemplates.h"

namespace scenes {
using namespace game;

namespace {
constexpr int levelCount = 10;  // the path repeats after this number of levels

// ---- the levels ----

// Runs before the map numbers the levels. Places the levels along the path, starting with the player's, and moves
// camera and clouds to this level.
class LevelPlaces : public Component {
 public:
  Ref<SagaMapView> view;
  Ref<SagaMapCloudsController> clouds;

 private:
  void OnStart() override {
    const int first = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0);
    const float side = first % 2 == 0 ? 1 : -1;  // the map mirrors the levels if the first number is odd
    for (int i = 0; i < levelCount; ++i) {
      Vec3 place = PathAt(static_cast<float>(first + i));
      place.x *= side;
      view->allLevelObject[static_cast<std::size_t>(i)]->Place().SetLocalPosition(place);
    }
    // The camera starts a little farther on. So the map moves to the player's level, and shows the levels below it on
    // the way.
    Move(view->cameraController->Object(), PathAt(static_cast<float>(first) + 2.5f).z);
    for (const Ref<GameObject>& cloud : clouds->clouds) Move(*cloud, PathAt(static_cast<float>(first)).z);
  }
  static void Move(GameObject& object, float z) {
    object.Place().SetPosition(object.Place().Position() + Vec3{0, 0, z});
  }
};

void AddLevelChest(GameObject& place, Rect& signs, SagaMapLevelObject& level) {
  const ChestPieces pieces = AddChest(place);
  SagaMapLevelObjectChestAnimation& chest = level.Object().Add<SagaMapLevelObjectChestAnimation>();
  chest.chestPlatform = place;
  chest.animator = pieces.lid;
  chest.skinChestVisuals = {pieces.ball};
  chest.coinChestClosed = pieces.closedCoins;
  chest.coinChestOpened = pieces.openedCoins;
  chest.videoSign = AddVideoSign(signs, place.Place());
  pieces.closedCoins->Add<SagaMapChestTween>().moveValue = 0.2f;
  level.sagaMapLevelObjectChest = chest;
}

SagaMapLevelObject& AddLevel(GameObject& map, Rect& signs, SagaMapPlayerAvatar& ball) {
  GameObject& object = map.AddChild("Level");
  const LevelPieces pieces = AddLevelPieces(object);
  SagaMapLevelObject& level = object.Add<SagaMapLevelObject>();
  const LevelSign sign = AddLevelSign(signs, object, pieces, ball);
  level.levelNumberText = sign.number;
  level.topChanger = sign.top;
  level.padLock = pieces.padlock;
  PadLockAnimation& opening = object.Add<PadLockAnimation>();
  opening.oldObject = pieces.padlock;
  opening.animationObject = pieces.openingPadlock->Object();
  opening.animator = pieces.openingPadlock;
  opening.delay = 0;  // the level is open before the ball lands on it
  level.padLockAnimation = opening;
  LevelPlatformSelectedFeedbacks& chosen = object.Add<LevelPlatformSelectedFeedbacks>();
  chosen.levelSelectFX = pieces.chosen;
  level.levelPlatformSelectedFeedbacks = chosen;

  AddExtraLevelSign(signs, pieces.bonus->Add<SagaMapLevelObjectDumb>(), false, ball);
  AddExtraLevelSign(signs, pieces.boss->Add<SagaMapLevelObjectDumb>(), true, ball);
  level.bonusLevelPlatform = pieces.bonus;
  level.bossLevelPlatform = pieces.boss;
  AddLevelChest(*pieces.chest, signs, level);
  level.visualParent = pieces.sights;
  level.autoVisualItem = true;
  level.hasOnePlaceBeside = true;
  level.raceStartLineVisual = pieces.raceStart;
  level.raceFinishLineVisual = pieces.raceFinish;
  return level;
}

// Clouds at the sides, where they hide no level.
SagaMapCloudsController& AddClouds(GameObject& map) {
  constexpr int count = 5;
  SagaMapCloudsController& column = map.Add<SagaMapCloudsController>();
  column.spacing = levelCount * levelSpacing / count;
  for (int i = 0; i < count; ++i) {
    const float side = i % 2 == 0 ? -1 : 1, z = column.spacing * static_cast<float>(i);
    GameObject& cloud = AddMapCloud(map, 0.5f + 0.12f * static_cast<float>(i % 3));
    cloud.Place().SetLocalPosition({side * (5.9f + 0.3f * static_cast<float>(i % 3)), 2.5f, z});
    column.clouds.push_back(cloud);
  }
  return column;
}

// Waits for the configuration, which may wait for the player's answer about privacy. Colours, purses and the second
// mode depend on it.
Routine WaitForTuning() {
  while (RemoteConfigsLoader::Instance() && !RemoteConfigsLoader::IsInitialized()) co_await NextFrame();
}

Routine BuildMap(Scene& scene) {
  co_await WaitForTuning();
  GameObject& manager = scene.AddObject("Scene loader");
  SceneLoader& flow = manager.Add<SceneLoader>();
  flow.barComesWithMap = true;
  manager.Add<RepeatedTaps>();
  manager.Add<VisualTransitionController>();
  manager.Add<AutoQualitySettingsManager>();
  manager.Add<AppRater>();
  manager.Add<AppRatingManager>();
  SagaMapStartupEventsRunner& greetings = manager.Add<SagaMapStartupEventsRunner>();
  greetings.events = {manager.Add<ShowSurveyPopupSagaMapStartupEvent>(),
                      manager.Add<ShowSeasonalWordHuntSagaMapStartupEvent>(),
                      manager.Add<ShowArcadeCrossPromoSagaMapStartupEvent>()};

  AddWorldMap(scene, flow);
  AddMasterOnMap(scene);

  GameObject& home = scene.AddObject("Map");
  flow.sagaMapParent = home;
  ColourSky(Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0));
  home.Add<SagaMapTouchManager>();
  home.Add<SagaMapTaps>();
  SagaMapCameraController& camera = AddMapCamera(home);
  Material& water = AddMapSurroundings(home);
  co_await Breathe();

  LevelPlaces& places = home.Add<LevelPlaces>();
  SagaMapView& view = home.Add<SagaMapView>();
  places.view = view;
  places.clouds = AddClouds(home);
  view.ConnectTo(flow);
  camera.sagaMapView = view;
  view.cameraController = camera;
  view.waterMat = water;
  view.zLevelObjectSpacing = levelSpacing;
  view.autoSelectBonusLevelOnUnlock = false;  // PLAY offers the bonus level
  view.walksFromLevelToLevel = true;
  SagaMapPlayerAvatar& ball = AddMapBall(home);
  view.sagaMapPlayerAvatar = ball;

  Canvas& signs = home.AddChild("Signs").Add<Canvas>();
  home.Get<MapScenery>()->signs = signs.Area();
  for (int i = 0; i < levelCount; ++i) {
    view.allLevelObject.push_back(AddLevel(home, signs.Area(), ball));
    co_await Breathe();
  }
  AddChosenLevelSign(signs.Area(), ball);
  AddMapButtons(home, view, flow);
}
}  // namespace

void AddMapScene(Scenes& list) { list.Add("SagaMap", BuildMap); }

}  // namespace scenes
