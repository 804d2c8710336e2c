#pragma once
#include "engine/input/Input.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/sagamap/PadLockAnimation.h"
#include "game/home/sagamap/SagaMapCameraController.h"
#include "game/home/sagamap/SagaMapLevelObjectDumb.h"
#include "game/home/sagamap/SagaMapPlayerAvatar.h"
#include "game/home/sagamap/SagaMapTouchManager.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/flow/SceneLoader.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {

// A map without graphics: ten level objects, 1.5 apart.
class SmallMap : public KitTest {
 protected:
  static constexpr float spacing = 1.5f;

  static void SetUpTestSuite() {
    Scenes list;
    list.Add("SagaMap", [](Scene& scene) -> Routine {
      Build(scene.AddObject("Scene loader").Add<SceneLoader>(), scene.AddObject("Map"));
      co_return;
    });
    list.Add("NavBar", [](Scene&) -> Routine { co_return; });
  }

  void Open(int highestLevel) {
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, highestLevel);
    Scenes::Load("SagaMap");
    Run(3);
    view = Flow().sagaMapView;
    camera = view->cameraController;
    ball = view->sagaMapPlayerAvatar;
  }
  // Returns from a won level.
  void Return(int highestLevel) {
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, highestLevel);
    view->UpdateCurrentMax(false);
    Flow().sagaMapShowed.Raise();
  }

  static SceneLoader& Flow() { return *SceneLoader::Instance(); }
  SagaMapLevelObject& Level(int number) const {
    for (const Ref<SagaMapLevelObject>& object : view->allLevelObject) {
      if (object->levelObjectNumber == number) return *object;
    }
    throw std::runtime_error("no object for level " + std::to_string(number));
  }
  std::pair<int, int> Shown() const {
    return {view->allLevelObject.front()->levelObjectNumber, view->allLevelObject.back()->levelObjectNumber};
  }

  static void Press() { Touch(Input::Touch::Press, 0); }
  static void Drag(float pixels) {  // in 0.1 s
    for (int i = 1; i <= 10; ++i) Touch(Input::Touch::Move, pixels * static_cast<float>(i) / 10);
  }
  static void Touch(Input::Touch touch, float y) {
    Input::Report(touch, {200, 400 + y});
    Run(0.01);
  }
  static void Swipe(float pixels) {
    Press();
    Drag(pixels);
    Touch(Input::Touch::Release, pixels);
    Run(1.5);
  }

  Ref<SagaMapView> view;
  Ref<SagaMapCameraController> camera;
  Ref<SagaMapPlayerAvatar> ball;
  inline static bool countsDown = false;  // set before Open

 private:
  static GameObject& AddHidden(GameObject& parent, const char* name) {
    GameObject& object = parent.AddChild(name);
    object.SetActive(false);
    return object;
  }
  static void Build(SceneLoader& flow, GameObject& map) {
    flow.sagaMapParent = map;
    map.Add<SagaMapSoundManager>();
    map.Add<SagaMapTouchManager>();
    map.AddChild("Camera", {.position = {0, 1.25f, 0}}).Add<SagaMapCameraController>();
    SagaMapView& view = map.Add<SagaMapView>();
    view.ConnectTo(flow);
    view.zLevelObjectSpacing = spacing;
    view.reverseLevelCount = countsDown;
    view.playButton = AddHidden(map, "Play");
    view.goToMaxLevelButtonDown = AddHidden(map, "Down");
    view.goToMaxLevelButtonUp = AddHidden(map, "Up");
    GameObject& ball = map.AddChild("Ball");
    view.sagaMapPlayerAvatar = ball.Add<SagaMapPlayerAvatar>();
    view.sagaMapPlayerAvatar->ballVisual = ball.AddChild("Visual").Place();
    for (int i = 0; i < 10; ++i) {
      GameObject& level =
          map.AddChild("Level", {.position = {i % 2 == 0 ? 0.5f : -0.5f, 0, spacing * static_cast<float>(i)}});
      SagaMapLevelObject& object = level.Add<SagaMapLevelObject>();
      object.bonusLevelPlatform = level.AddChild("Bonus");
      object.bossLevelPlatform = level.AddChild("Boss");
      object.bonusLevelPlatform->Add<SagaMapLevelObjectDumb>();
      object.bossLevelPlatform->Add<SagaMapLevelObjectDumb>();
      object.raceStartLineVisual = level.AddChild("Start");
      object.raceFinishLineVisual = level.AddChild("Finish");
      view.allLevelObject.push_back(object);
    }
  }
};

}  // namespace game
