#include <gtest/gtest.h>

#include <stdexcept>

#include "server/auth/NakamaAutoAuthSuppress.h"

using namespace server;

namespace {

TEST(AutoAuth, FollowsWhatTheStoreHolds) {
  const auto refuse = [](bool) { throw std::runtime_error("full"); };
  const auto unreadable = []() -> bool { throw std::runtime_error("gone"); };
  EXPECT_TRUE(NakamaAutoAuthSuppress::TrySetSuppressed(false, [](bool) {}, unreadable));
  EXPECT_FALSE(NakamaAutoAuthSuppress::TrySetSuppressed(true, refuse, unreadable));
  EXPECT_EQ(NakamaAutoAuthSuppress::TryPeekSuppressed(), false);
  EXPECT_FALSE(NakamaAutoAuthSuppress::TrySetSuppressed(false, refuse, [] { return true; }));
  EXPECT_EQ(NakamaAutoAuthSuppress::TryPeekSuppressed(), true);
  NakamaAutoAuthSuppress::Forget();
}

}  // namespace
