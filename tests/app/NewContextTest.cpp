// Android may delete all data on the graphics card while the game is in the background. The game must draw it again:
// the world, pictures rendered into textures, and the blurred background of a popup.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "app/Driver.h"
#include "app/Program.h"
#include "engine/platform/Files.h"
#include "engine/render/Gl.h"

using namespace engine;

namespace {
constexpr const char* script = R"(
size 270 480
set pref raceNextTimeToAsk int 999
set pref currentMaxLevel int 12
set pref currentLevel int 12
until ui "Play" 20
wait 1
look home
tap "Profile"
wait 0.5
look popup
tap "Close"
wait 0.5
tap "SKINS"
wait 1
look skins
tap "Back"
wait 0.5
tap "Play"
until state phase MAIN_MENU 20
press 0.5 0.5
release
wait 0.5
look level

restart
data island
set pref currentMaxLevel int 20
set pref currentLevel int 20
until ui "YOUR OWN ISLAND!" 20
tap "Go"
until ui "Welcome to your island! Drop the ball." 5
wait 1
look island

restart
data world
set pref currentMaxLevel int 299
set pref currentLevel int 299
set pref MasterPopupShowed int 1
set pref MissionOnboarded int 1
set pref currentMaxOpennedChest int 999
until ui "World" 20
wait 1
tap "World"
wait 3
look world
)";

// The mean difference of all colours, as a share of the brightest.
double Difference(const std::string& one, const std::string& other) {
  Files::SetAssetFolder("");
  const gl::Pixels a = gl::ReadPicture(one), b = gl::ReadPicture(other);
  Files::SetAssetFolder("assets");
  if (a.bytes.size() != b.bytes.size()) return 1;
  double sum = 0;
  for (std::size_t i = 0; i < a.bytes.size(); ++i) {
    sum += std::abs(static_cast<unsigned char>(a.bytes[i]) - static_cast<unsigned char>(b.bytes[i]));
  }
  return sum / 255 / static_cast<double>(a.bytes.size());
}

TEST(NewContextTest, AllScreensLookTheSameInANewGraphicsContext) {
  const std::string folder = testing::TempDir() + "newcontext/";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  std::istringstream lines(script);
  std::vector<std::string> screens;
  {
    std::ofstream play(folder + "script.play");
    for (std::string line; std::getline(lines, line);) {
      if (!line.starts_with("look ")) {
        play << line << "\n";
        continue;
      }
      screens.push_back(folder + line.substr(5));
      play << "shot " << screens.back() << "-before.png\nnewcontext\nshot " << screens.back() << "-after.png\n";
    }
  }
  ASSERT_EQ(app::Drive(folder + "script.play", app::StartGame), 0);
  constexpr double swaying = 0.004;  // movement behind a popup changes its blurred background
  for (const std::string& screen : screens) {
    EXPECT_LT(Difference(screen + "-before.png", screen + "-after.png"), swaying) << screen;
  }
}
}  // namespace
