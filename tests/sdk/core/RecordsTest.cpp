#include <gtest/gtest.h>

#include "sdk/core/BitUtility.h"
#include "sdk/core/HttpProfiling.h"

using namespace sdk;

TEST(HttpProfiling, ShortTextsKeepWholeLetters) {
  static_assert(sizeof(BlittableString128) == 128);
  EXPECT_EQ(BlittableString128(std::string(200, 'a')).ToString(), std::string(128, 'a'));
  std::string accents = "a";
  for (int i = 0; i < 100; ++i) accents += "é";
  EXPECT_EQ(BlittableString128(accents).ToString(), accents.substr(0, 127));
  EXPECT_EQ(BlittableString128("a"), BlittableString128("a"));
  EXPECT_EQ(BlittableString128("").ToString(), "");
}

TEST(HttpProfiling, ListsFollowTheirValues) {
  ProfilerFrameData<int, std::string> data;
  EXPECT_TRUE(data.Add(2, "b") && data.Add(1, "a") && !data.Add(1, "c"));
  EXPECT_EQ(data.Values(), (std::vector<std::string>{"a", "b"}));
  data.Set(1, "d");
  EXPECT_TRUE(data.Remove(2) && !data.Remove(2));
  EXPECT_EQ(data.Values(), std::vector<std::string>{"d"});
}

TEST(BitUtility, ChangesItsOwnBitsOnly) {
  EXPECT_EQ(BitUtility::Pack(0xFF, 0, 4, 2), 0xCF);
  EXPECT_EQ(BitUtility::Unpack(0xCF, 4, 2), 0);
  EXPECT_EQ(BitUtility::Unpack(BitUtility::Pack(0, 5, 3, 3), 3, 3), 5);
}
