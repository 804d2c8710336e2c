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
#include "engine/scene/Transform.h"
#include "game/common/Game.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace game {

// Starts with an empty world and without preferences.
class KitTest : public testing::Test {
 protected:
  KitTest() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "kits");
    Preferences::DeleteAll();
    PlayerPrefsKeys::InvalidatePlayerValues();
  }
  ~KitTest() override { Loop::Quit(); }

  static GameObject& AddObject(const std::string& name) { return Scenes::Active().AddObject(name); }
  static void Run(double seconds) {
    for (int frames = static_cast<int>(seconds * 100 + 0.5); frames > 0; --frames) Loop::RunFrame(0.01);
  }
};

}  // namespace game
