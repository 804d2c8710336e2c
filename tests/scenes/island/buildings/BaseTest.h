#pragma once
#include <cstdlib>

#include "base/Text.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "game/island/buildings/VortelBase.h"
#include "game/island/rounds/GameCamera.h"
#include "tests/scenes/island/Rounds.h"

namespace game {

// Starts in front of the player's island. To save pictures, name a folder, and 1 or 2 for other screen shapes:
// PICTURES=/tmp SHAPE=1 build/dev/tests/test_scenes_master_base
class BaseTest : public RoundTest {
 protected:
  BaseTest() {
    if (folder) {
      const char* const shape = std::getenv("SHAPE");
      const int number = shape ? std::atoi(shape) : 0;
      Window::Open("Island", number == 2 ? 768 : 540, number == 0 ? 960 : number == 1 ? 1200 : 1024, true);
      Graphics::Open();
      Graphics::SetDrawing(false);
    }
    base = First<VortelBase>();
    First<GameCamera>()->SetPositionX(GameCamera::BaseX, 0.3f);
    base->SetCameraTarget();
    Run(0.5);
  }
  ~BaseTest() override {
    if (!folder) return;
    Loop::Quit();
    Graphics::Close();
    Window::Close();
  }
  static void Look(const std::string& name) {
    if (!folder) return;
    Graphics::SetDrawing(true);
    Graphics::SavePicture(Format("{}/{}.png", folder, name));
    Graphics::SetDrawing(false);
  }

  PlayerInfo& player = PlayerInfo::Instance();
  Ref<VortelBase> base;

 private:
  inline static const char* const folder = std::getenv("PICTURES");
};

}  // namespace game
