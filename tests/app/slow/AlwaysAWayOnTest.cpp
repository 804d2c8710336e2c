// The whole game, played by random taps on phones that lose their connection.
#include <gtest/gtest.h>

#include <fstream>

#include "app/Driver.h"
#include "app/Program.h"

namespace {

TEST(TheWholeGame, CanBeContinuedAfterAnyRandomTaps) {
  const std::string path = testing::TempDir() + "trouble.play";
  for (int seed = 1; seed <= 20; ++seed) {
    std::ofstream(path) << "seed " << seed << "\nset pref currentMaxLevel int " << seed * 7 % 100
                        << "\ntrouble 60\nwin 180\nuntil state timescale 1 5\n";
    testing::internal::CaptureStderr();
    const int result = app::Drive(path, app::StartGame);
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(result, 0) << "seed " << seed << "\n" << log;
  }
}

}  // namespace
