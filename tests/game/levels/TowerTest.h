#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/config/Config.h"
#include "game/config/LevelConfigs.h"
#include "game/config/RunConfigs.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelDataAsset.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelGenerator.h"
#include "game/levels/LevelGeneratorSettings.h"
#include "game/levels/LevelGroupScriptableObject.h"
#include "game/levels/LevelManager.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/tower/Base.h"
#include "game/tower/GamePlatformView.h"
#include "game/tower/PlatformGap.h"
#include "game/tower/PlatformMesh.h"

namespace game {

// An empty tower with those who fill it. No frame runs by itself, so that only what a test calls is built.
class TowerTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    static const bool once = [] {
      Templates list;
      for (const char* ring : {"Ring A", "Ring B", "Finish", "Plain ring"}) {
        list.Add(ring, [](GameObject& object) { object.Add<GamePlatformView>(); });
      }
      for (const char* piece : {"Safe piece", "Red piece"}) {
        list.Add(piece, [](GameObject& object) { object.Add<PlatformMesh>(); });
      }
      list.Add("Gap marker", [](GameObject& object) { object.Add<PlatformGap>().Object().AddChild("Coin place"); });
      for (const char* thing : {"Coin", "Boost"}) list.Add(thing, [](GameObject&) {});
      return true;
    }();
    (void)once;
  }

  TowerTest() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "levels");
    Preferences::DeleteAll();
    PlayerPrefsKeys::InvalidatePlayerValues();

    data.ringTemplate = Template::Named("Plain ring");
    data.gapMarker = Template::Named("Gap marker");
    data.segmentPrefabs = {{SegmentType::Safe, "", Template::Named("Safe piece")},
                           {SegmentType::Fail, "", Template::Named("Red piece")}};
    pool.platforms = {Template::Named("Ring A"), Template::Named("Ring B")};
    settings._pools = {&pool};
    settings.finish = Template::Named("Finish");
    settings.coinPrefab = Template::Named("Coin");
    settings.levelData = &data;

    tower = Scenes::Active().AddObject("Tower").Add<Base>();
    GameObject& managers = Scenes::Active().AddObject("Levels");
    managers.SetActive(false);
    generator = managers.Add<LevelGenerator>();
    generator->levelGeneratorSettings = &settings;
    generator->_boosters = {Template::Named("Boost")};
    levels = managers.Add<LevelManager>();
    managers.SetActive(true);
  }
  ~TowerTest() override { Loop::Quit(); }

  // The names of the templates of all rings.
  std::vector<std::string> Built() const {
    std::vector<std::string> names;
    for (const Ref<GameObject>& ring : tower->platforms) names.push_back(ring->MadeFrom().Name());
    return names;
  }
  std::vector<float> Heights() const {
    std::vector<float> heights;
    for (const Ref<GameObject>& ring : tower->platforms) heights.push_back(ring->Place().Position().y);
    return heights;
  }

  LevelDataSettings data;
  PlatformsPoolScriptableObject pool;
  LevelGeneratorSettings settings;
  Ref<Base> tower;
  Ref<LevelGenerator> generator;
  Ref<LevelManager> levels;
};

}  // namespace game
