// What the keychain stores of a session between launches.
#include <gtest/gtest.h>

#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
struct TokenStore : testing::Test, TestDevice {
  std::string Stored(const std::string& key) const { return keychain->GetString("nakama." + key, "none"); }
  // The two upper bits hold the kind of the time, which is UTC.
  static std::string Now() { return std::to_string(base::Date::UtcNow().Ticks() + 4611686018427387904); }
  NakamaSessionTokenStore store{keychain};
};

TEST_F(TokenStore, StoresTokensTheirPlayerAndTheTimeOfTheLatestSave) {
  const Session session = accounts.SignIn("device");
  EXPECT_TRUE(store.Save("", session.RefreshToken));
  EXPECT_EQ(Stored("token"), "");
  EXPECT_EQ(Stored("refresh_token"), session.RefreshToken);
  EXPECT_EQ(Stored("session_owner"), session.UserId);
  EXPECT_EQ(Stored("token_created_at"), Now());
  time.Pass(1);
  EXPECT_TRUE(store.Renew(session));
  EXPECT_EQ(Stored("token"), session.Token);
  EXPECT_EQ(Stored("token_created_at"), Now());
}

TEST_F(TokenStore, SavingEmptyTokensDeletesEverything) {
  const Session session = accounts.SignIn("device");
  for (const bool isFull : {false, true}) {
    store.Save(session.Token, session.RefreshToken);
    keychain->isFull = isFull;
    EXPECT_TRUE(store.Save("", ""));
    EXPECT_EQ(store.ReadToken() + store.ReadRefreshToken(), "") << isFull;
    EXPECT_EQ(Stored("token_created_at") + Stored("session_owner"), "nonenone") << isFull;
  }
}

TEST_F(TokenStore, IgnoresTokensThatTheKeychainFailedToDelete) {
  const Session session = accounts.SignIn("device");
  store.Save(session.Token, session.RefreshToken);
  keychain->keepsAll = true;
  EXPECT_FALSE(store.Clear());
  EXPECT_EQ(store.ReadToken() + store.ReadRefreshToken(), "");
  keychain->keepsAll = false;
  EXPECT_TRUE(store.Clear());
  NakamaSessionTokenStore(keychain).Save(session.Token, session.RefreshToken);
  EXPECT_EQ(store.ReadToken(), session.Token);
  EXPECT_EQ(store.ReadRefreshToken(), session.RefreshToken);
}

}  // namespace
