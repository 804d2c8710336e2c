#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/physics/Body.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/common/config/Config.h"
#include "game/run/ball/mc.h"

namespace game {

// An empty world in which a test can place a ball.
class BallTest : public testing::Test {
 protected:
  BallTest() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "presentation");
    Preferences::DeleteAll();
  }
  ~BallTest() override { Loop::Quit(); }

  static GameObject& AddObject(const std::string& name, const Pose& pose = {}) {
    return Scenes::Active().AddObject(name, pose);
  }
  static void Run(double seconds) {
    for (int frames = static_cast<int>(seconds * 100 + 0.5); frames > 0; --frames) Loop::RunFrame(0.01);
  }

  // Adds a ball. `build` adds its parts before the object becomes active.
  static mc& AddBall(const std::function<void(mc& ball)>& build = [](mc&) {}) {
    GameObject& object = AddObject("Ball");
    object.SetActive(false);
    object.Add<Body>().SetUsesGravity(false);
    mc& ball = object.Add<mc>();
    build(ball);
    object.SetActive(true);
    return ball;
  }
};

}  // namespace game
