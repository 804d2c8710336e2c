// The saga map: a path of levels over islands, the player's ball on the next one, and a button to play it.
#include "scenes/map/MapScene.h"

#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Canvas.h"
#include "game/flow/SagaMapStartupEvents.h"
#include "game/flow/SceneLoader.h"
#include "game/flow/VisualTransitionController.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/meta/rewards/ChestRoadManager.h"
#include "game/meta/saga/map/LevelPlatformSelectedFeedbacks.h"
#include "game/meta/saga/map/PadLockAnimation.h"
#include "game/meta/saga/map/SagaMapCameraController.h"
#include "game/meta/saga/map/SagaMapLevelObjectChestAnimation.h"
#include "game/meta/saga/map/SagaMapLevelObjectDumb.h"
#include "game/meta/saga/map/SagaMapPlayerAvatar.h"
#include "game/meta/saga/map/SagaMapTaps.h"
#include "game/meta/saga/map/SagaMapTouchManager.h"
#include "game/meta/saga/map/SagaMapView.h"
#include "scenes/kit/Kit.h"
#include "scenes/map/MapBall.h"
#include "scenes/map/MapButtons.h"
#include "scenes/map/MapCamera.h"
#include "scenes/map/MapPath.h"
#include "scenes/map/MapPieces.h"
#include "scenes/map/MapSigns.h"

namespace scenes {
using namespace game;

namespace {
constexpr int levelCount = 10;  // the path winds alike after so many

// ---- the levels ----

// Puts the levels where the path has them, the player's own first, before the map numbers them.
class LevelPlaces : public Component {
 public:
  Ref<SagaMapView> view;

 private:
  void OnStart() override {
    const int first = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0);
    const float side = first % 2 == 0 ? 1 : -1;  // the map mirrors them for odd levels
    for (int i = 0; i < levelCount; ++i) {
      Vec3 place = PathAt(static_cast<float>(first + i));
      place.x *= side;
      view->allLevelObject[static_cast<std::size_t>(i)]->Place().SetLocalPosition(place);
    }
    // A little further on: the map comes to the player's level, and shows those below it on the way.
    Transform& camera = view->cameraController->Place();
    camera.SetPosition(PathAt(static_cast<float>(first) + 2.5f) + Vec3{0, camera.Position().y, 0});
  }
};

SagaMapLevelObjectDumb& AddExtraLevel(Rect& signs, GameObject& platform, bool isBoss) {
  AddExtraLevelSign(signs, platform, isBoss);
  return platform.Add<SagaMapLevelObjectDumb>();
}

void AddLevelChest(GameObject& place, SagaMapLevelObject& level) {
  const ChestPieces pieces = AddChest(place);
  SagaMapLevelObjectChestAnimation& chest = level.Object().Add<SagaMapLevelObjectChestAnimation>();
  chest.chestPlatform = place;
  chest._animator = pieces.lid;
  chest._skinChestVisuals = {pieces.ball};
  chest._coinChestClosed = pieces.closedCoins;
  chest._coinChestOpened = pieces.openedCoins;
  level._sagaMapLevelObjectChest = chest;
}

SagaMapLevelObject& AddLevel(GameObject& map, Rect& signs) {
  GameObject& object = map.AddChild("Level");
  const LevelPieces pieces = AddLevelPieces(object);
  SagaMapLevelObject& level = object.Add<SagaMapLevelObject>();
  const LevelSign sign = AddLevelSign(signs, object, pieces);
  level.levelNumberText = sign.number;
  level._topChanger = sign.top;
  level.padLock = pieces.padlock;
  PadLockAnimation& opening = object.Add<PadLockAnimation>();
  opening._oldObject = pieces.padlock;
  opening._animationObject = pieces.openingPadlock->Object();
  opening._animator = pieces.openingPadlock;
  level._padLockAnimation = opening;
  LevelPlatformSelectedFeedbacks& chosen = object.Add<LevelPlatformSelectedFeedbacks>();
  chosen.levelSelectFX = pieces.chosen;
  level.levelPlatformSelectedFeedbacks = chosen;

  AddExtraLevel(signs, *pieces.bonus, false);
  AddExtraLevel(signs, *pieces.boss, true);
  level.bonusLevelPlatform = pieces.bonus;
  level.bossLevelPlatform = pieces.boss;
  AddLevelChest(*pieces.chest, level);
  level.visualParent = pieces.sights;
  level.autoVisualItem = true;
  level.raceStartLineVisual = pieces.raceStart;
  level.raceFinishLineVisual = pieces.raceFinish;
  return level;
}

Routine BuildMap(Scene& scene) {
  GameObject& manager = scene.AddObject("Scene loader");
  SceneLoader& flow = manager.Add<SceneLoader>();
  manager.Add<VisualTransitionController>();
  SagaMapStartupEventsRunner& greetings = manager.Add<SagaMapStartupEventsRunner>();
  greetings.events = {manager.Add<ShowSurveyPopupSagaMapStartupEvent>(),
                      manager.Add<ShowSeasonalWordHuntSagaMapStartupEvent>()};

  GameObject& home = scene.AddObject("Map");
  flow.sagaMapParent = home;
  home.Add<SagaMapTouchManager>();
  home.Add<SagaMapTaps>();
  home.Add<ChestRoadManager>();
  SagaMapCameraController& camera = AddMapCamera(home);
  Material& water = AddMapSurroundings(home);
  co_await Breathe();

  LevelPlaces& places = home.Add<LevelPlaces>();
  SagaMapView& view = home.Add<SagaMapView>();
  places.view = view;
  flow.sagaMapView = view;
  camera.sagaMapView = view;
  view.cameraController = camera;
  view.waterMat = water;
  view.zLevelObjectSpacing = levelSpacing;
  view.autoSelectBonusLevelOnUnlock = false;  // PLAY offers it
  view.sagaMapPlayerAvatar = AddMapBall(home);

  Canvas& signs = home.AddChild("Signs").Add<Canvas>();
  for (int i = 0; i < levelCount; ++i) {
    view.allLevelObject.push_back(AddLevel(home, signs.Area()));
    co_await Breathe();
  }
  AddChosenLevelSign(signs.Area(), *view.sagaMapPlayerAvatar);
  AddMapButtons(home, view, flow);
}
}  // namespace

void AddMapScene(Scenes& list) { list.Add("SagaMap", BuildMap); }

}  // namespace scenes
