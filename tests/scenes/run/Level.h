#pragma once
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Random.h"
#include "engine/Loop.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/tower/AutoPlayer.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/MainCamera.h"
#include "scenes/Authored.h"
#include "sdk/ads/MorvikAds.h"

namespace game {
inline constexpr double frame = 1.0 / 60;

// Loads the gameplay scene without stored progress, and waits for its ball. The rings are shuffled. For the levels that
// players know, set KWZRemoteConfig{.SagaMapLevelGroupIndex = 0} and VTL_DataDrivenLevelsConfig{.isEnabled = true}.
class LevelTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    static const bool once = (scenes::AddAll(), true);
    EXPECT_TRUE(once);
    Loop::Quit();  // removes all popups, so that every level of these tests starts without them
  }

  LevelTest() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "level");
    Preferences::DeleteAll();
    PlayerPrefsKeys::InvalidatePlayerValues();
    Random::Shared() = Random::OfDecoration() = Random(1);
    Input::Report(Input::Touch::Cancel, {});  // releases a finger of the previous test, which would start the level
    Scenes::Load("MainScene");
    while (!mc::Instance()) Loop::RunFrame(frame);
  }
  ~LevelTest() override {
    Loop::Quit();
    sdk::MorvikAds::Close();
  }

  static void Run(double seconds) {
    for (double time = 0; time < seconds; time += frame) Loop::RunFrame(frame);
  }
  template <class Condition>
  static void RunUntil(double atMost, Condition condition) {
    for (double time = 0; time < atMost && !condition(); time += frame) Loop::RunFrame(frame);
    EXPECT_TRUE(condition());
  }

  static void Touch(Input::Touch touch, float x) { Input::Report(touch, {x * Device::ScreenSize().x, 500}); }
  static GamePhase Phase() { return FSMManager::Instance()->CurrentPhase; }
  static mc& Ball() { return *mc::Instance(); }
  static float Height() { return Ball().Place().Position().y; }
  static float Yaw() { return MainCamera::Instance()->Place().Rotation().ToEuler().y; }
  static void PutBallAt(Vec3 place) {
    Ball().Place().SetPosition(place);
    Ball().m_rigidbody().SetVelocity({});
  }
};

}  // namespace game
