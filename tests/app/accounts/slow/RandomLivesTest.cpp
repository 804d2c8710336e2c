// Random lives of two people with three phones, see Life.h: each person keeps the own progress. `tools/lives` plays
// other lives than these, with LIFE and EVENINGS in the environment.
#include <gtest/gtest.h>

#include <cstdlib>

#include "tests/app/accounts/slow/Life.h"
#include "tests/engine/OwnProcess.h"

namespace {

int Number(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

class RandomLife : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Seed, RandomLife, testing::Range(Number("LIFE", 1), Number("LIFE", 12) + 1));

TEST_P(RandomLife, NoProgressIsLostDoubledOrMixedUp) {
  const std::string folder = OwnProcess::NewFolder("life" + std::to_string(GetParam()));
  const std::string fault = Life(GetParam(), Number("EVENINGS", 13), folder).Live();
  EXPECT_TRUE(fault.empty()) << fault << "\nThe story: " << folder << "/story.txt";
}

}  // namespace
