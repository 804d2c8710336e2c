// The second mode, played with random actions.
#include <gtest/gtest.h>

#include <fstream>

#include "app/Driver.h"
#include "app/Program.h"

namespace {

TEST(TheSecondMode, PaysWhatItShowsDespiteRestartsAndKills) {
  const std::string path = testing::TempDir() + "rounds.play";
  for (int seed = 1; seed <= 3; ++seed) {
    std::ofstream script(path);
    script << "seed " << seed << "\nset pref currentMaxLevel int 20\nset pref currentLevel int 20\n";
    for (int part = 0; part < 6; ++part) script << "rounds 7\n" << (part % 3 == 2 ? "restart\n" : "kill\n");
    script << "rounds 1\n";
    script.close();
    testing::internal::CaptureStderr();
    const int result = app::Drive(path, app::StartGame);
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(result, 0) << "seed " << seed << "\n" << log;
  }
}

}  // namespace
