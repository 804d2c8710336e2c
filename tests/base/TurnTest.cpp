#include <gtest/gtest.h>

#include <functional>
#include <optional>
#include <string>

#include "base/Turn.h"

using namespace base;

namespace {

TEST(Turn, IgnoresAnswersToEarlierTurns) {
  std::string heard;
  const auto hear = [&heard](const std::string& word) { heard += word; };
  std::optional<Turn> turn(std::in_place);
  const std::function<void(const std::string&)> first = turn->Only(hear);
  const Turn::Moment before = turn->Now();
  first("a");
  first("b");
  EXPECT_TRUE(before);

  turn->Next();
  const std::function<void(const std::string&)> second = turn->Only(hear);
  first("late");
  EXPECT_FALSE(before);
  second("c");

  turn.reset();  // destroys the owner, too
  second("late");
  EXPECT_EQ(heard, "abc");
}

}  // namespace
