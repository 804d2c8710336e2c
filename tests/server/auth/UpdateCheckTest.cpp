// Whether the server still supports this version of the game, and how the start reacts.
#include <gtest/gtest.h>

#include "engine/platform/Preferences.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/updates/GrpcUpdateCheckClient.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
constexpr auto check = "nakama.api.UpdateCheck/UpdateCheck";

struct Wall : IUpdateCheckResolver {
  base::SharedTask<UpdateCheckResolution> Resolve(UpdateCheckResponse response, base::CancellationToken) override {
    seen.push_back(response);
    if (whenSeen) whenSeen();
    if (isBroken) throw std::runtime_error("no screen");  // throws at the call, not in a task
    if (isClosed) throw base::Cancelled();
    if (isSilent) return {};
    const base::SharedCompletion<UpdateCheckResolution> answered;
    answered.TrySucceed(answer);
    return answered.Task();
  }
  std::vector<UpdateCheckResponse> seen;
  UpdateCheckResolution answer = UpdateCheckResolution::Proceed;
  bool isBroken = false, isClosed = false, isSilent = false;
  std::function<void()> whenSeen;
};

struct UpdateCheckTest : testing::Test, TestDevice {
  UpdateCheckTest() { UpdateCheckResolverRegistry::Register(wall); }
  ~UpdateCheckTest() override { UpdateCheckResolverRegistry::Clear(); }
  NakamaInitResult Start() {
    Launch();
    return Initialize().Result;
  }
  const std::shared_ptr<Wall> wall = std::make_shared<Wall>();
};

TEST_F(UpdateCheckTest, AForcedUpdateEndsTheStartEvenFromTheCacheAndOffline) {
  accounts.update = UpdateCheckAction::Force;
  const NakamaInitEventArgs result = Initialize();
  EXPECT_EQ(result.Result, NakamaInitResult::UpdateRequired);
  EXPECT_EQ(result.UpdateUrl, "https://update.example");
  EXPECT_FALSE(handler->IsAuthenticated());
  Initialize();
  EXPECT_EQ(wall->seen.size(), 1u);  // the player still sees the resolver's screen
  EXPECT_EQ(Asked(check), 1u);       // the answer from an hour ago is still valid

  time.Pass(2 * 3600);
  standIn->Next(check, Fault::Cut());
  EXPECT_EQ(Start(), NakamaInitResult::UpdateRequired);
  EXPECT_EQ(Asked(check), 2u);
  accounts.update = UpdateCheckAction::None;
  EXPECT_EQ(Start(), NakamaInitResult::Success);
  EXPECT_EQ(UpdateCheckCache::TryRead("1.0.0"), std::nullopt);
}

TEST_F(UpdateCheckTest, AnOldAnswerIsUsedIfTheClientCannotConnect) {
  accounts.update = UpdateCheckAction::Recommend;
  Initialize();
  time.Pass(2 * 3600);
  keychain->givesUpWaiting = true;
  EXPECT_EQ(Start(), NakamaInitResult::ConnectionFailed);
  EXPECT_TRUE(log.Has("falling back to cached update check (age 120.0 min, action=Recommend)."));
  wall->answer = UpdateCheckResolution::Block;
  EXPECT_EQ(Start(), NakamaInitResult::UpdateRequired);
  EXPECT_EQ(wall->seen.size(), 3u);
  EXPECT_EQ(Asked(check), 1u);
}

TEST_F(UpdateCheckTest, AForcedUpdateIsShownAgainAfterASignOutInTheResolver) {
  accounts.update = UpdateCheckAction::Force;
  wall->whenSeen = [this] { handler->Logout(); };
  EXPECT_EQ(Initialize().UpdateUrl, "https://update.example");
  EXPECT_EQ(Initialize().UpdateUrl, "https://update.example");
  EXPECT_EQ(wall->seen.size(), 2u);
}

TEST_F(UpdateCheckTest, TheGameDecidesAboutARecommendedUpdate) {
  accounts.update = UpdateCheckAction::Recommend;
  EXPECT_EQ(Start(), NakamaInitResult::Success);
  wall->answer = UpdateCheckResolution::Block;
  EXPECT_EQ(Start(), NakamaInitResult::UpdateRequired);
  EXPECT_EQ(wall->seen.size(), 2u);
}

TEST_F(UpdateCheckTest, AFailingResolverDoesNotBlockARecommendedUpdate) {
  accounts.update = UpdateCheckAction::Recommend;
  wall->isBroken = true;
  EXPECT_EQ(Start(), NakamaInitResult::Success);
  EXPECT_TRUE(log.Has("Update check resolver threw; proceeding to auth."));
  EXPECT_EQ(Start(), NakamaInitResult::Success);
  EXPECT_TRUE(log.Has("Update check resolver threw on cached response; treating as Proceed."));
  wall->isBroken = false;
  wall->isSilent = true;
  EXPECT_EQ(Start(), NakamaInitResult::Success);
  EXPECT_EQ(Asked(check), 1u);
}

TEST_F(UpdateCheckTest, WithoutAResolverOnlyAForcedUpdateBlocks) {
  Initialize();
  const auto runner = std::make_shared<NakamaUpdateCheckRunner>(server, settings);
  accounts.update = UpdateCheckAction::Recommend;
  EXPECT_FALSE(time.Finish(runner->RunLiveCheckAsync(nullptr, {})));
  accounts.update = UpdateCheckAction::Force;
  const auto blocked = time.Finish(runner->RunLiveCheckAsync(nullptr, {}));
  ASSERT_TRUE(blocked);
  EXPECT_EQ(blocked->UserId, handler->UserId());
}

TEST_F(UpdateCheckTest, ACancelledResolverCancelsTheStart) {
  accounts.update = UpdateCheckAction::Recommend;
  wall->isClosed = true;
  EXPECT_EQ(Start(), NakamaInitResult::Cancelled);
  EXPECT_EQ(Start(), NakamaInitResult::Cancelled);  // from the cache
  EXPECT_EQ(Asked(check), 1u);
}

TEST_F(UpdateCheckTest, TheCachedAnswerIsUsedIfTheServerCancelsTheCall) {
  accounts.update = UpdateCheckAction::Force;
  EXPECT_EQ(Start(), NakamaInitResult::UpdateRequired);
  time.Pass(2 * 3600);
  standIn->Next(check, Fault::Refuse(StatusCode::Cancelled));
  EXPECT_EQ(Start(), NakamaInitResult::UpdateRequired);
}

TEST_F(UpdateCheckTest, TheCachedAnswerIsUsedIfTheClientThrows) {
  struct Broken : GrpcUpdateCheckClient {
    base::FreeTask<UpdateCheckResponse> UpdateCheck(MobilePlatform, std::string, base::CancellationToken) override {
      throw std::runtime_error("no way");
    }
  };
  accounts.update = UpdateCheckAction::Force;
  EXPECT_EQ(Start(), NakamaInitResult::UpdateRequired);
  time.Pass(2 * 3600);
  Launch();
  server->RegisterClient<IUpdateCheckClient>(std::make_shared<Broken>(), true);
  EXPECT_EQ(Initialize().Result, NakamaInitResult::UpdateRequired);
  EXPECT_TRUE(log.Has("Update check call failed; falling back to cache if available."));
}

TEST_F(UpdateCheckTest, ASignOutInTheResolverKeepsThePlayerSignedOut) {
  accounts.update = UpdateCheckAction::Recommend;
  wall->whenSeen = [this] {
    handler->Logout();
    NakamaAutoAuthSuppress::SetSuppressed(true);
  };
  EXPECT_EQ(Start(), NakamaInitResult::Cancelled);
  EXPECT_TRUE(NakamaAutoAuthSuppress::IsSuppressed());
}

TEST_F(UpdateCheckTest, AStartCancelledByASignOutDoesNotCallTheResolver) {
  accounts.update = UpdateCheckAction::Force;
  Initialize();
  time.Pass(2 * 3600);
  network->Set(sdk::NetworkState::Disconnected);
  Launch();
  const auto starting = handler->InitializeAsync();
  time.Pass(0.1);
  handler->Logout();
  time.WaitFor(starting);
  EXPECT_EQ(wall->seen.size(), 1u);
}

TEST_F(UpdateCheckTest, InvalidTimesAreReadAsVeryOldAnswers) {
  const base::Date soon = base::Date::UtcNow().AddSeconds(300);
  const std::pair<std::string, base::Date> cases[] = {
      {"", {}}, {"12 o'clock", {}}, {"-1", {}}, {"9223372036854775807", {}}, {std::to_string(soon.Ticks()), soon}};
  UpdateCheckCache::Persist("1.0.0", {"", UpdateCheckAction::Force}, 60);
  for (const auto& [text, expected] : cases) {
    engine::Preferences::Set("nakama.update_check.cached_at", text);
    const auto entry = UpdateCheckCache::TryRead("1.0.0");
    ASSERT_TRUE(entry);
    EXPECT_EQ(entry->CachedAtUtc.Ticks(), expected.Ticks()) << text;
    EXPECT_FALSE(entry->IsFresh(60)) << text;
  }
}

TEST(UpdateCheckCacheTest, AnAnswerIsFreshForTheShorterOfTwoTimes) {
  FakeTime time;
  const auto isFresh = [](std::optional<int> written, int allowed, double ageMinutes) {
    const auto then = base::Date::UtcNow().AddSeconds(-60 * ageMinutes);
    return UpdateCheckCacheEntry{.CachedAtUtc = then, .TtlMinutesAtWrite = written}.IsFresh(allowed);
  };
  EXPECT_TRUE(isFresh(30, 60, 29));
  EXPECT_FALSE(isFresh(30, 60, 31));
  EXPECT_FALSE(isFresh(60, 0, 1));
  EXPECT_TRUE(isFresh(0, 0, 1e6));
  EXPECT_TRUE(isFresh(0, 60, 59));
  EXPECT_FALSE(isFresh({}, 60, 0));
  EXPECT_FALSE(isFresh(60, 60, -5));  // the device's clock was ahead
}
}  // namespace
