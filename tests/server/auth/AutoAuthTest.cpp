#include <gtest/gtest.h>

#include <chrono>
#include <future>
#include <stdexcept>
#include <thread>

#include "base/Log.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "tests/base/support/FakeTime.h"

using namespace server;

namespace {

TEST(AutoAuth, TheSuppressionFollowsTheStoredValue) {
  const auto refuse = [](bool) { throw std::runtime_error("full"); };
  const auto unreadable = []() -> bool { throw std::runtime_error("gone"); };
  EXPECT_TRUE(NakamaAutoAuthSuppress::TrySetSuppressed(false, [](bool) {}, unreadable));
  EXPECT_FALSE(NakamaAutoAuthSuppress::TrySetSuppressed(true, refuse, unreadable));
  EXPECT_EQ(NakamaAutoAuthSuppress::TryPeekSuppressed(), false);
  EXPECT_FALSE(NakamaAutoAuthSuppress::TrySetSuppressed(false, refuse, [] { return true; }));
  EXPECT_EQ(NakamaAutoAuthSuppress::TryPeekSuppressed(), true);
  NakamaAutoAuthSuppress::Forget();
}

TEST(AutoAuth, TheStoreCallbackMayReadTheFormerValue) {
  const FakeTime time;
  NakamaAutoAuthSuppress::Forget();
  bool before = true;
  const auto compare = [&](bool) { before = NakamaAutoAuthSuppress::IsSuppressed(); };
  EXPECT_TRUE(NakamaAutoAuthSuppress::TrySetSuppressed(true, compare, [] { return true; }));
  EXPECT_FALSE(before);
  EXPECT_TRUE(NakamaAutoAuthSuppress::IsSuppressed());
  NakamaAutoAuthSuppress::Forget();
}

TEST(AutoAuth, IsReadAndStoredOnTheMainThreadOnly) {
  FakeTime time;
  const base::LogCapture log;
  std::thread([] { NakamaAutoAuthSuppress::SetSuppressed(true); }).join();
  EXPECT_TRUE(NakamaAutoAuthSuppress::IsSuppressed());
  time.Pass(0);
  NakamaAutoAuthSuppress::Forget();
  std::thread([] {
    NakamaAutoAuthSuppress::Prime();
    EXPECT_FALSE(NakamaAutoAuthSuppress::IsSuppressed());
  }).join();
  EXPECT_TRUE(log.Has("Could not load the auto-auth suppress flag (the preferences can be used on the main thread"));
  EXPECT_TRUE(NakamaAutoAuthSuppress::IsSuppressed());

  std::thread([] { NakamaAutoAuthSuppress::SetSuppressed(true); }).join();
  NakamaAutoAuthSuppress::SetSuppressed(false);  // the latest value wins
  time.Pass(0);
  NakamaAutoAuthSuppress::Forget();
  EXPECT_FALSE(NakamaAutoAuthSuppress::IsSuppressed());
}

TEST(AutoAuth, AChangeByAnotherThreadDuringAWriteWins) {
  FakeTime time;
  std::future<void> signingOut;
  const auto storeSlowly = [&](bool) {
    signingOut = std::async(std::launch::async, [] { NakamaAutoAuthSuppress::SetSuppressed(true); });
    signingOut.wait_for(std::chrono::milliseconds(50));
  };
  EXPECT_TRUE(NakamaAutoAuthSuppress::TrySetSuppressed(false, storeSlowly, [] { return false; }));
  signingOut.get();
  time.Pass(0);
  EXPECT_TRUE(NakamaAutoAuthSuppress::IsSuppressed());
  NakamaAutoAuthSuppress::SetSuppressed(false);
  NakamaAutoAuthSuppress::Forget();
}

}  // namespace
