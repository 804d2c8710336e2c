#include <gtest/gtest.h>

#include "engine/platform/Preferences.h"
#include "game/accounts/cloud/FreshInstallSessionReset.h"
#include "game/accounts/cloud/NakamaGate.h"
#include "game/config/Config.h"
#include "game/config/ServiceConfigs.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "tests/server/support/FakeTime.h"
#include "tests/server/support/TestClient.h"
#include "tests/server/support/TestIdentity.h"

namespace game {
namespace {
using engine::Preferences;
using Services = sdk::MorvikTevlaServices;

TEST(NakamaGate, OnlyALinkedAccountCountsBeforeTheSettingsAreThere) {
  Preferences::DeleteAll();
  const ConfigOverride<VTL_CloudSaveConfig> enabled{{.enabled = true}};
  EXPECT_FALSE(NakamaGate::ShouldRun()) << "nobody has loaded them";
  NakamaGate::SetLinked(true);
  EXPECT_TRUE(NakamaGate::ShouldRun());
  NakamaGate::SetLinked(false);
  EXPECT_FALSE(NakamaGate::HasLinkedAccount());
}

// An old keychain may outlive the game.
TEST(FreshInstallSessionReset, TheSessionOfAnEarlierInstallationIsForgottenOnce) {
  FakeTime time;
  Preferences::DeleteAll();
  const TestClient client;
  const auto prepare = [&] { return time.Finish(FreshInstallSessionReset::PrepareAsync(client.player)); };
  EXPECT_FALSE(prepare()) << "there is no keychain";
  const auto keychain = std::make_shared<TestKeychain>();
  Services::Add<sdk::IKeychainService>(keychain);
  keychain->SetString("nakama.refresh_token", "old");

  time.Finish(client.player->SignIn("7"));
  EXPECT_FALSE(prepare()) << "somebody uses the session";
  time.Finish(client.player->SignOut());
  EXPECT_TRUE(prepare());
  EXPECT_FALSE(keychain->HasKey("nakama.refresh_token"));
  keychain->SetString("nakama.refresh_token", "new");
  EXPECT_TRUE(prepare());
  EXPECT_TRUE(keychain->HasKey("nakama.refresh_token"));
}

TEST(FreshInstallSessionReset, WhoHasPlayedBeforeKeepsHisSession) {
  FakeTime time;
  const TestClient client;
  const auto keychain = std::make_shared<TestKeychain>();
  Services::Add<sdk::IKeychainService>(keychain);
  for (const bool hasPlayed : {true, false}) {
    Preferences::DeleteAll();
    keychain->SetString("nakama.refresh_token", "old");
    Preferences::Set("currentMaxLevel", hasPlayed ? 5 : 0);
    FreshInstallSessionReset::NoteStart();
    Preferences::Set("currentMaxLevel", 6);  // without a connection, in a first run that could forget nothing
    FreshInstallSessionReset::NoteStart();
    EXPECT_TRUE(time.Finish(FreshInstallSessionReset::PrepareAsync(client.player)));
    EXPECT_EQ(keychain->HasKey("nakama.refresh_token"), hasPlayed);
  }
}

}  // namespace
}  // namespace game
