#include <gtest/gtest.h>

#include "engine/platform/Preferences.h"
#include "game/accounts/NakamaInitializer.h"
#include "game/accounts/cloudsave/FreshInstallSessionReset.h"
#include "game/accounts/cloudsave/NakamaGate.h"
#include "game/common/config/Config.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/ServiceConfigs.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/facade/StartState.h"
#include "server/core/NakamaInitEventArgs.h"
#include "server/core/settings/NakamaSettings.h"
#include "tests/base/support/FakeTime.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/support/TestClient.h"

namespace game {
namespace {
using engine::Preferences;
using Services = sdk::MorvikTevlaServices;

TEST(NakamaGate, RunsOnlyForALinkedAccountBeforeTheSettingsAreLoaded) {
  Preferences::DeleteAll();
  const ConfigOverride<VTL_CloudSaveConfig> enabled{{.enabled = true}};
  EXPECT_FALSE(NakamaGate::ShouldRun()) << "the settings are not loaded yet";
  NakamaGate::SetLinked(true);
  EXPECT_TRUE(NakamaGate::ShouldRun());
  NakamaGate::SetLinked(false);
  EXPECT_FALSE(NakamaGate::HasLinkedAccount());
}

TEST(NakamaGate, ALinkedAccountCountsAsLinkedWhileTheServerClientDoesNotRun) {
  Preferences::DeleteAll();
  Services::Clear();
  EXPECT_TRUE(NakamaGate::IsSurelyUnlinkedAsync().Result());
  NakamaGate::SetLinked(true);
  EXPECT_FALSE(NakamaGate::IsSurelyUnlinkedAsync().Result());
}

struct CountingPlayer : TestPlayer {
  using TestPlayer::TestPlayer;
  base::SharedTask<server::NakamaInitEventArgs> InitializeAsync(base::CancellationToken) override {
    using enum server::NakamaInitResult;
    ++starts;
    co_return server::NakamaInitEventArgs(starts < 12    ? ConnectionFailed
                                          : starts == 12 ? AuthenticationFailed
                                                         : Success);
  }
  int starts = 0;
};

TEST(NakamaInitializer, StartsTheClientOnlyWhenNeededAndRetriesUntilItRuns) {
  FakeTime time;
  Preferences::DeleteAll();
  Preferences::Set("currentMaxLevel", 5);
  const TestClient client;
  const auto player = std::make_shared<CountingPlayer>(client.standIn);
  Services::Clear();
  server::NakamaSettings::Pretend("memory");
  NakamaInitializer::RegisterPackage({});
  NakamaInitializer::AutoStart();
  NakamaGate::SetLinked(true);
  Services::Add<server::INakamaApiService>(player);
  RemoteConfigsLoader::OnInitialized.Raise();
  EXPECT_EQ(player->starts, 0) << "the SDK has not started yet";

  sdk::StartState::Get().GoOnUnanswered({});
  RemoteConfigsLoader::OnInitialized.Raise();
  EXPECT_EQ(player->starts, 0) << "the player has not answered the question for consent yet";

  NakamaGate::SetLinked(false);
  sdk::StartState::Get().Finish({});
  RemoteConfigsLoader::OnInitialized.Raise();
  EXPECT_EQ(player->starts, 0) << "the player has no linked account, and the cloud save is off";
  NakamaGate::SetLinked(true);
  for (int i = 0; i < 2; ++i) RemoteConfigsLoader::OnInitialized.Raise();
  time.Pass(1);
  EXPECT_EQ(player->starts, 1);

  while (player->starts < 12) time.Pass(10);
  time.Pass(60);
  EXPECT_EQ(player->starts, 13) << "the next attempt must come within a minute, even after many failures";
  time.Pass(3600);
  EXPECT_EQ(player->starts, 13);
  sdk::StartState::Get() = {};
  server::NakamaSettings::Pretend("");
}

// The keychain of a phone may survive when the game is deleted.
TEST(FreshInstallSessionReset, ClearsTheSessionOfAnEarlierInstallationOnce) {
  FakeTime time;
  Preferences::DeleteAll();
  const TestClient client;
  const auto prepare = [&] { return time.Finish(FreshInstallSessionReset::PrepareAsync(client.player)); };
  EXPECT_FALSE(prepare()) << "there is no keychain yet";
  const auto keychain = std::make_shared<TestKeychain>();
  Services::Add<sdk::IKeychainService>(keychain);
  keychain->SetString("nakama.refresh_token", "old");

  time.Finish(client.player->SignIn("7"));
  EXPECT_FALSE(prepare()) << "the session is in use, so it must not be cleared";
  time.Finish(client.player->SignOut());
  EXPECT_TRUE(prepare());
  EXPECT_FALSE(keychain->HasKey("nakama.refresh_token"));
  keychain->SetString("nakama.refresh_token", "new");
  EXPECT_TRUE(prepare());
  EXPECT_TRUE(keychain->HasKey("nakama.refresh_token"));
}

TEST(FreshInstallSessionReset, KeepsTheSessionOfAPlayerWithStoredProgress) {
  FakeTime time;
  const TestClient client;
  const auto keychain = std::make_shared<TestKeychain>();
  Services::Add<sdk::IKeychainService>(keychain);
  for (const bool hasPlayed : {true, false}) {
    Preferences::DeleteAll();
    keychain->SetString("nakama.refresh_token", "old");
    Preferences::Set("currentMaxLevel", hasPlayed ? 5 : 0);
    FreshInstallSessionReset::NoteStart();
    // The player wins this level offline, in a first run that could not clear the session.
    Preferences::Set("currentMaxLevel", 6);
    FreshInstallSessionReset::NoteStart();
    EXPECT_TRUE(time.Finish(FreshInstallSessionReset::PrepareAsync(client.player)));
    EXPECT_EQ(keychain->HasKey("nakama.refresh_token"), hasPlayed);
  }
}

}  // namespace
}  // namespace game
