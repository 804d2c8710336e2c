// Who this device is, over its starts, with real files.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/identity/IdentityPackage.h"
#include "sdk/identity/IdentityService.h"
#include "sdk/identity/MockUserAuthProvider.h"
#include "sdk/identity/stickyid/LocalIdentityPlugin.h"
#include "tests/server/support/FakeTime.h"
#include "tests/server/support/TestIdentity.h"

namespace game {
namespace {
using engine::Files;
using engine::Preferences;
using server::AuthProviderType;
using server::IIdentityService;
using testing::ElementsAre;
using Services = sdk::MorvikTevlaServices;

struct Identity : testing::Test {
  Identity() {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    Files::SetPlayerFolder(folder);
    Preferences::DeleteAll();
    Launch();
  }
  ~Identity() override { Services::Clear(); }
  void Launch() {
    Services::Clear();
    Services::Add<sdk::IKeychainService>(keychain);
    IdentityPackage().Initialize();
    identity = Services::Get<IIdentityService>();
  }
  std::vector<std::string> Ids() {
    return {identity->GetStickyId(), identity->GetNonStickyId(), identity->GetInstallationId(),
            identity->GetMorvikId()};
  }
  static void Damage(const std::string& name) {
    std::string content = Files::Read(folder + name);
    content[content.size() / 2] ^= 1;
    Files::Write(folder + name, content);
  }

  inline static const std::string folder = testing::TempDir() + "identity-of-device/";
  FakeTime time;
  const base::LogCapture log;
  const std::shared_ptr<TestKeychain> keychain = std::make_shared<TestKeychain>();
  std::shared_ptr<IIdentityService> identity;
};

TEST_F(Identity, TheDeviceKeepsItsIdWhateverBecomesOfOneFile) {
  const std::string id = identity->GetStickyId(), former = identity->GetLegacyStickyId();
  EXPECT_EQ(id.size(), 36u);
  EXPECT_EQ(former.size(), 64u);
  const std::function<void()> accidents[] = {[] {},
                                             [] { Damage("morvik_identity"); },
                                             [] { Damage("morvik_identity.bak"); },
                                             [] { std::filesystem::remove(folder + "morvik_identity"); },
                                             [] { Files::Write(folder + "morvik_identity", ""); },
                                             [] { Preferences::DeleteAll(); }};
  for (const auto& happen : accidents) {
    happen();
    Launch();
    EXPECT_EQ(identity->GetStickyId(), id);
    EXPECT_EQ(identity->GetLegacyStickyId(), former);
  }
  EXPECT_FALSE(log.Has(id));
  for (const char* name : {"morvik_identity", "morvik_identity.bak"}) {
    const auto rights = std::filesystem::status(folder + name).permissions();
    EXPECT_EQ(rights & (std::filesystem::perms::group_all | std::filesystem::perms::others_all),
              std::filesystem::perms::none);
    std::filesystem::remove(folder + name);
  }
  Launch();
  EXPECT_EQ(identity->GetStickyId().size(), 36u);
}

TEST_F(Identity, AResetMakesAnotherDeviceOfIt) {
  const auto before = Ids();
  Launch();
  EXPECT_EQ(Ids(), before);
  identity->ResetLocalData();
  const auto after = Ids();
  for (std::size_t i = 0; i < before.size(); ++i) EXPECT_NE(after[i], before[i]);
  identity->ClearInstallationId();
  EXPECT_NE(identity->GetInstallationId(), after[2]);
  Launch();
  EXPECT_EQ(identity->GetStickyId(), after[0]);
}

TEST_F(Identity, PlayersKeepTheIdsOfTheFormerRelease) {
  std::filesystem::remove(folder + "morvik_identity");
  std::filesystem::remove(folder + "morvik_identity.bak");
  Preferences::DeleteAll();
  keychain->SetString("identity.sticky_id", "sticky");
  Preferences::Set("identity.non_sticky_id", "other");
  Preferences::Set("identity.installation_id", "installation");
  Preferences::Set("MORVIK_ANALYTICS_USER_IDENTIFIER", "ANALYTICS");
  for (int launch = 0; launch < 2; ++launch) {
    Launch();
    EXPECT_THAT(Ids(), ElementsAre("sticky", "other", "installation", "analytics"));
    EXPECT_FALSE(keychain->HasKey("identity.sticky_id"));
  }
  identity->ResetStickyId();
  Launch();
  EXPECT_NE(identity->GetStickyId(), "sticky");
}

TEST_F(Identity, WhileNothingCanBeStoredTheIdHoldsForThisLaunch) {
  for (const char* name : {"morvik_identity", "morvik_identity.bak"}) {
    std::filesystem::remove(folder + name);
    std::filesystem::create_directories(folder + name + "/in the way");
  }
  Launch();
  const std::string id = identity->GetStickyId();
  EXPECT_EQ(id.size(), 36u);
  EXPECT_EQ(identity->GetStickyId(), id);
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  EXPECT_EQ(identity->GetStickyId(), id);  // this time it is stored
  Launch();
  EXPECT_EQ(identity->GetStickyId(), id);
}

TEST_F(Identity, EveryWayToSignInIsFoundByNameAndTheFirstStepsInForTheOthers) {
  EXPECT_THAT(identity->GetAvailableProviderIds(), ElementsAre("GoogleSignIn"));
  EXPECT_THAT(identity->GetAvailableProviderTypes(), ElementsAre(AuthProviderType::GoogleSignIn));
  EXPECT_EQ(identity->GetUserAuthProvider(AuthProviderType::Apple), nullptr);
  const auto info = time.Finish(identity->GetUserAuthInfoAsync(AuthProviderType::Apple));
  EXPECT_TRUE(log.Has("Requested provider 'Apple' is not available. Falling back to primary provider 'GoogleSignIn'."));
  ASSERT_TRUE(info.Success);
  EXPECT_EQ(identity->GetUserIdOrStickyId(), info.Info->UserId);
  EXPECT_EQ(time.Finish(identity->GetUserIdOrStickyIdAsync()), info.Info->UserId);

  const auto mock = std::make_shared<MockUserAuthProvider>(), second = std::make_shared<MockUserAuthProvider>();
  const UserAuthProviderSelector both({AuthProviderType::Google}, {mock, second});
  EXPECT_EQ(both.GetPrimaryProvider(), mock);
  EXPECT_EQ(both.GetAllProviders().size(), 1u);
  const UserAuthProviderSelector none({AuthProviderType::Google});
  const auto refused = time.Finish(none.GetPrimaryProvider()->AuthenticateAsync());
  EXPECT_EQ(refused.Error, "User authentication is not available on this platform.");
  EXPECT_EQ(time.Finish(none.GetPrimaryProvider()->TryRestoreSessionAsync()).Error, "No session to restore.");
}

TEST_F(Identity, AMadeUpAccountStaysUntilItIsForgotten) {
  const auto mock = std::make_shared<MockUserAuthProvider>();
  const auto first = mock->AuthenticateAsync();
  EXPECT_EQ(mock->AuthenticateAsync().Result().Error, "Authentication already in progress.");
  const std::string id = time.Finish(first).Info->UserId;
  EXPECT_EQ(mock->AuthenticateAsync().Result().Info->UserId, id);
  mock->ClearCache();
  EXPECT_NE(time.Finish(mock->AuthenticateAsync()).Info->UserId, id);
  mock->ClearCache();
  const auto cancelled = base::CancellationToken::Cancelled();
  EXPECT_TRUE(mock->AuthenticateAsync(cancelled).WasCancelled());
  const auto atOnce = std::make_shared<MockUserAuthProvider>(true, 0);
  EXPECT_EQ(time.Finish(atOnce->AuthenticateAsync(cancelled)).Error, "Authentication was cancelled.");
  EXPECT_EQ(time.Finish(atOnce->AuthenticateAsync()).Error, "Simulated authentication failure.");
  EXPECT_FALSE(atOnce->IsAuthenticated());
}

}  // namespace
}  // namespace game
