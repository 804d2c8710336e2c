#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "base/Log.h"
#include "base/Random.h"
#include "game/common/Game.h"
#include "game/common/helpers/Collections.h"

namespace game {
using Numbers = std::vector<int>;

TEST(Collections, GetRandomPicksEachItemEquallyOften) {
  std::map<int, int> picks;
  for (int i = 0; i < 3000; ++i) ++picks[GetRandom(Numbers{1, 2, 3})];
  for (const int number : {1, 2, 3}) EXPECT_NEAR(picks[number], 1000, 150);
  EXPECT_THROW(GetRandom(Numbers()), std::out_of_range);
  EXPECT_EQ(GetRandomValue(Numbers()), 0);
}

TEST(Collections, BiasedRandomListItemPicksByWeight) {
  const auto share = [](const std::vector<float>& weights, std::optional<float> total) {
    int second = 0;
    for (int i = 0; i < 2000; ++i) second += BiasedRandomListItem(Numbers{0, 1}, weights, total);
    return second / 2000.0;
  };
  EXPECT_NEAR(share({1, 3}, std::nullopt), 0.75, 0.05);
  EXPECT_NEAR(share({1, 1}, 4), 0.75, 0.05);
  EXPECT_EQ(share({1, 0}, std::nullopt), 0);
  EXPECT_THROW(BiasedRandomListItem(Numbers{1}, {}), std::out_of_range);
}

TEST(Collections, ShuffleKeepsAllItems) {
  const Numbers numbers{1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
  const Numbers shuffled = GetRandoms(numbers);
  EXPECT_THAT(shuffled, testing::UnorderedElementsAreArray(numbers));
  EXPECT_NE(GetRandoms(numbers), GetRandoms(numbers));
  Random one(7), same(7);
  std::map<int, int> drawn;
  for (const int number : numbers) drawn[same.Next()] = number;
  Numbers sorted;
  for (const auto& [draw, number] : drawn) sorted.push_back(number);
  EXPECT_EQ(GetRandoms(numbers, one), sorted) << "a seed must give the same order in each release";
  EXPECT_EQ(GetRandom(numbers, 7), GetRandom(numbers, 7));
}

TEST(Collections, DrawWithoutReplacement) {
  EXPECT_FALSE(GetDistinctRandomValues(Numbers{1, 2}, 3));
  EXPECT_THAT(GetDistinctRandomValues(Numbers{1, 2}, 2), testing::Optional(testing::UnorderedElementsAre(1, 2)));
  EXPECT_THAT(GetDistinctRandomValues(Numbers{1, 2}, -1), testing::Optional(testing::IsEmpty()));
}

TEST(Collections, ShiftMovesItemsRoundTheEnd) {
  const struct {
    int offset;
    Numbers shifted;
  } cases[] = {{1, {4, 1, 2, 3}}, {-1, {2, 3, 4, 1}}, {3, {2, 3, 4, 1}}, {0, {1, 2, 3, 4}}};
  for (const auto& test : cases) {
    Numbers numbers{1, 2, 3, 4};
    Shift(numbers, test.offset);
    EXPECT_EQ(numbers, test.shifted) << test.offset;
  }
}

TEST(Collections, IndexesOutOfRangeChangeNothing) {
  Numbers numbers{1, 2, 3};
  const LogCapture log;
  for (const int offset : {3, -3}) Shift(numbers, offset);
  Swap(numbers, 1, 5);
  EXPECT_EQ(log.text,
            "Error: Can't shift, the list does not have enough elements\n"
            "Error: Can't shift, the list does not have enough elements\n"
            "Error: Can't swap indexes, the list is out of range : 5 > 3\n");
  EXPECT_THROW(Swap(numbers, -1, 0), std::out_of_range);
  EXPECT_EQ(numbers, (Numbers{1, 2, 3}));
}

TEST(Collections, SwapBlocks) {
  Numbers numbers{0, 1, 2, 3, 4, 5};
  SwapRange(numbers, 4, 5, 0, 0);
  EXPECT_EQ(numbers, (Numbers{4, 5, 1, 2, 3, 0}));
  const LogCapture log;
  SwapRange(numbers, 0, 1, 7, 2);
  SwapRange(numbers, 0, 2, 2, 3);
  EXPECT_EQ(log.text,
            "Error: Can't swap index range, the list is out of range : 7 > 6\nError: Can't swap index range, the "
            "ranges overlap or are reversed\n");
  EXPECT_THROW(SwapRange(numbers, -1, 0, 2, 3), std::out_of_range);
  EXPECT_EQ(numbers, (Numbers{4, 5, 1, 2, 3, 0}));
}

TEST(Collections, RandomPicksWorkOnAnySequence) {
  const std::set<int> squares{4, 9};
  EXPECT_TRUE(squares.contains(GetRandom(squares)));
  EXPECT_THAT(GetRandoms(squares), testing::UnorderedElementsAre(4, 9));
  EXPECT_EQ(IndexOf(squares, [](int number) { return number == 9; }), 1);
}

TEST(Collections, IndexOfAndContainsAllFindItems) {
  EXPECT_EQ(IndexOf(Numbers{4, 6, 7, 9}, [](int number) { return number % 2 == 1; }), 2);
  EXPECT_EQ(IndexOf(Numbers{4, 6}, [](int number) { return number % 2 == 1; }), -1);
  EXPECT_TRUE(ContainsAll(Numbers{1, 2}, {2, 2}));
  EXPECT_FALSE(ContainsAll(Numbers{1, 2}, {2, 3}));
}

TEST(Collections, IndexesOutOfRangeAreClampedOrLooped) {
  const Numbers numbers{0, 1, 2};
  const struct {
    int index, clamped, looped;
  } cases[] = {{-7, 0, 2}, {-1, 0, 2}, {1, 1, 1}, {3, 2, 0}, {7, 2, 1}};
  for (const auto& test : cases) {
    EXPECT_EQ(GetClamped(numbers, test.index), test.clamped) << test.index;
    EXPECT_EQ(GetLooped(numbers, test.index), test.looped) << test.index;
  }
  EXPECT_THROW(GetClamped(Numbers(), 0), std::out_of_range);
  EXPECT_THROW(GetLooped(Numbers(), 0), std::out_of_range);
}

}  // namespace game
