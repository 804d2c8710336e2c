// Takes pictures off screen and checks the files.
#include <gtest/gtest.h>

#include <filesystem>

#include "base/Log.h"
#include "debugger/ScreenShotMaker.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/GamePause.h"

using namespace engine;
using debugger::ScreenShotMaker;

namespace {
class Pictures : public testing::Test {
 protected:
  Pictures() {
    Files::SetPlayerFolder(testing::TempDir() + "pictures");
    Preferences::DeleteAll();
    Window::Open("Pictures", 90, 160, true);
    Graphics::Open();
    maker.targets = {{"iPadPro", {30, 40}}, {"iPhoneX", {20, 50}}};
  }
  ~Pictures() override {
    maker.Object().Destroy();
    Loop::Quit();
    Graphics::Close();
    Window::Close();
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) Loop::RunFrame(1.0 / 60);
  }
  // Width, height, bits per colour and colour type from a PNG's header.
  static std::string Header(const std::string& name) {
    const std::string bytes = Files::Read(Files::PlayerFolder() + "/" + name).substr(16, 10);
    return base::Format("{} x {}, {} {}", int{bytes[3]}, int{bytes[7]}, int{bytes[8]}, int{bytes[9]});
  }

  ScreenShotMaker& maker = Scenes::Active().AddObject("Maker").Add<ScreenShotMaker>();
};

TEST_F(Pictures, AreNumberedCorrectlyWhenTwoCallsOverlap) {
  const base::LogCapture log;
  maker.StartRoutine(maker.MakeScreenShots());
  maker.StartRoutine(maker.MakeScreenShots());
  Frames(20);
  for (const char* number : {"1", "2"}) {
    EXPECT_EQ(Header(base::Format("iPadPro_{}.png", number)), "30 x 40, 8 2")
        << "pictures for the stores must have no alpha channel";
    EXPECT_EQ(Header(base::Format("iPhoneX_{}.png", number)), "20 x 50, 8 2");
  }
  EXPECT_TRUE(log.Has("Screenshots saved to: " + Files::PlayerFolder() + "/iPhoneX_2.png"));
  EXPECT_EQ(Preferences::GetInt("ScreenShotNumber", 0), 2);
  EXPECT_EQ(Window::Size().x, 90);
  EXPECT_FALSE(game::GamePause::IsHeld());
}

TEST_F(Pictures, ShowNothingOfADissolvingScreen) {
  maker.targets = {{"iPhoneX", {90, 160}}};
  Rect& sheet = Scenes::Active().AddObject("Screen").Add<Canvas>().Area().AddPanel("Sheet", Layout::Fill());
  sheet.Object().Add<Picture>();
  for (const bool fades : {false, true}) {
    if (fades) Graphics::Dissolve(0.2f);
    maker.StartRoutine(maker.MakeScreenShots());
    Frames(30);
  }
  const auto bytes = [](const char* name) { return Files::Read(Files::PlayerFolder() + name); };
  EXPECT_TRUE(bytes("/iPhoneX_1.png") == bytes("/iPhoneX_2.png"));
}

TEST_F(Pictures, ThePauseEndsWhenTheObjectThatTakesThemIsDestroyed) {
  ScreenShotMaker& host = Scenes::Active().AddObject("Host").Add<ScreenShotMaker>();
  host.StartRoutine(maker.MakeScreenShots());
  EXPECT_TRUE(game::GamePause::IsHeld());
  host.Object().Destroy();
  Frames(1);
  EXPECT_FALSE(game::GamePause::IsHeld());
  EXPECT_EQ(Window::Size().x, 90);
}

TEST_F(Pictures, AreNotReportedAsSavedOnAFullDisk) {
  const std::string path = Files::PlayerFolder() + "/iPhoneX_1.png";
  std::filesystem::remove(path);
  std::filesystem::create_symlink("/dev/full", path + ".tmp");
  const base::LogCapture log;
  maker.StartRoutine(maker.MakeScreenShots());
  Frames(10);
  EXPECT_TRUE(log.Has("cannot write"));
  EXPECT_FALSE(log.Has("Screenshots saved to"));
  EXPECT_FALSE(std::filesystem::exists(path));
}

TEST_F(Pictures, LeaveAPauseOfOtherCodeAlone) {
  game::GamePause::Hold(game::GamePause::Reason::Tester);
  maker.StartRoutine(maker.MakeScreenShots());
  Frames(10);
  EXPECT_EQ(Header("iPhoneX_1.png"), "20 x 50, 8 2");
  EXPECT_TRUE(game::GamePause::IsHeld()) << "the game stays paused while the debug screen is open";
  maker.SetEnabled(false);
  EXPECT_TRUE(game::GamePause::IsHeld());
  game::GamePause::Release(game::GamePause::Reason::Tester);
}
}  // namespace
