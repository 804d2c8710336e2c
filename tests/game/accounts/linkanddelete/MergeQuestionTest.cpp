#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/accounts/CloudObjects.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/accounts/linkanddelete/GameAccountConflictResolver.h"
#include "game/save/SaveData.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/WalletData.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "tests/base/support/FakeTime.h"
#include "tests/game/parts/popups/PopupTest.h"
#include "tests/server/support/MemoryStorage.h"

namespace game {
namespace {
using server::AccountConflictChoice;

struct MergeQuestion : PopupTest {
  FakeTime time;
};

// The player closes the profile while the server looks for the other account.
TEST_F(MergeQuestion, OpensAfterAPopupThatIsStillClosing) {
  AddManager({.popups = {Row("player-profile"), Row("account-merge")}});
  const auto profile = manager->Enqueue("player-profile");
  Run(0.1);
  TestPopup::endsAtOnce = false;
  TestPopup& view = ViewOf(profile);
  profile->Close();
  const auto choosing = AccountMergePrompt().ChooseAsync({}, {});
  Run(0.1);
  EXPECT_FALSE(choosing.HasEnded());
  TestPopup::endsAtOnce = true;
  view.CompleteClose(profile);
  Run(0.1);
  ASSERT_TRUE(manager->Top());
  manager->Top()->Close(AccountConflictChoice::KeepCurrentAccount);
  Run(0.1);
  ASSERT_TRUE(choosing.HasSucceeded());
  EXPECT_EQ(choosing.Result(), AccountConflictChoice::KeepCurrentAccount);
}

TEST_F(MergeQuestion, ClosesWhenTheRequestIsCancelled) {
  AddManager({.popups = {Row("account-merge")}});
  const base::CancellationSource signOut;
  const auto choosing =
      GameAccountConflictResolver(std::make_shared<AccountMergePrompt>()).ResolveAsync({}, signOut.Token());
  Run(0.1);
  ASSERT_TRUE(manager->Top());
  signOut.Cancel();
  time.WaitFor(choosing);
  EXPECT_TRUE(choosing.WasCancelled());
  Run(0.1);
  EXPECT_FALSE(manager->Top());
}

TEST_F(MergeQuestion, AbortsTheMergeWhenNoPopupCanOpen) {
  AddManager({.popups = {Row("account-merge")}}).Object().SetActive(false);
  const auto choosing = AccountMergePrompt().ChooseAsync({}, {});
  Run(0.1);
  ASSERT_TRUE(choosing.HasSucceeded()) << "otherwise the login would never end";
  EXPECT_EQ(choosing.Result(), AccountConflictChoice::Abort);
  EXPECT_TRUE(log.Has("[Accounts] merge: no popup manager to show the merge popup, aborting the merge"));
}

// The other account's data in the cloud, class by class.
struct OtherAccount : MemoryStorage {
  using Read = std::function<Object(Type)>;
  FreeTask<Objects> GetRemoteObjectsAsync(std::string, std::vector<Type> types, bool,
                                          CancellationToken token) override {
    if (isSilent) co_await Delay(-1, token);
    co_return Objects{{types.front(), read(types.front())}};
  }
  Read read;
  bool isSilent = false;
};

// A player who keeps this device's account gives up the other one for good.
TEST_F(MergeQuestion, IsSkippedOnlyWhenOneAccountSurelyHasNoSave) {
  AddManager({.popups = {Row("account-merge")}});
  Preferences::DeleteAll();
  SaveData::ResetStatics();
  SaveData::Load();
  const auto other = std::make_shared<OtherAccount>();
  sdk::MorvikTevlaServices::Add<server::IStorageService>(other);
  const auto nothing = [](MemoryStorage::Type) -> MemoryStorage::Object { throw FileNotFound("no row"); };
  const auto onlyCoins = [](MemoryStorage::Type type) -> MemoryStorage::Object {
    if (type != server::StorageType::Of<WalletCloudObject>()) throw FileNotFound("no row");
    const auto wallet = std::make_shared<WalletCloudObject>();
    wallet->Json = "{}";
    return wallet;
  };
  const struct {
    const char* log;
    OtherAccount::Read read;
    std::optional<AccountConflictChoice> unasked;
    const char* session = "token";
    bool isSilent = false;
  } cases[] = {
      {"the incoming account has no save, keeping the current account", nothing,
       AccountConflictChoice::KeepCurrentAccount},
      {"this device is fresh, switching to the incoming account", onlyCoins,
       AccountConflictChoice::SwitchToIncomingAccount},
      {"the read of ProgressCloudObject returned nothing, treating the incoming save as unknown",
       [](MemoryStorage::Type) { return nullptr; },
       {}},
      {"could not read the incoming save: InvalidOperation: broken",
       [](MemoryStorage::Type) -> MemoryStorage::Object { throw InvalidOperation("broken"); },
       {}},
      {"the incoming preview returned no session, cannot read the incoming save", nothing, {}, ""},
      {"reading the incoming save timed out after 15s", nothing, {}, "token", true},
  };
  for (const auto& [line, read, unasked, session, isSilent] : cases) {
    SCOPED_TRACE(line);
    const LogCapture log;
    other->read = read;
    other->isSilent = isSilent;
    const auto preview =
        [token = std::string(session)](CancellationToken) -> SharedTask<server::AccountConflictIncomingPreview> {
      co_return {.SessionToken = token};
    };
    server::AccountConflict conflict;
    conflict.PreviewIncomingHook = preview;
    const auto choosing = AccountMergePrompt().ChooseAsync(conflict, {});
    time.Pass(16);
    Run(0.1);
    EXPECT_TRUE(log.Has(line));
    EXPECT_EQ(choosing.HasEnded(), unasked.has_value());
    if (!unasked) {
      ASSERT_TRUE(manager->Top());
      manager->Top()->Close();
      Run(0.1);
    }
    ASSERT_TRUE(choosing.HasSucceeded());
    EXPECT_EQ(choosing.Result(), unasked.value_or(AccountConflictChoice::Abort));
  }
  sdk::MorvikTevlaServices::Clear();
}

// The player signs in again. Another phone of the player may still have progress that it has not uploaded.
TEST_F(MergeQuestion, IsSkippedWhenBothSavesAreEqual) {
  AddManager({.popups = {Row("account-merge")}});
  Preferences::DeleteAll();
  SaveData::ResetStatics();
  Preferences::Set("currentMaxLevel", 12);
  SaveData::Load();
  const std::string progress = SaveData::Progress().Json(), wallet = SaveData::Wallet().Json();
  const auto other = std::make_shared<OtherAccount>();
  sdk::MorvikTevlaServices::Add<server::IStorageService>(other);
  other->read = [&](MemoryStorage::Type type) -> MemoryStorage::Object {
    const auto object = [](auto made, const std::string& json) { return made->Json = json, made; };
    if (type == server::StorageType::Of<ProgressCloudObject>()) {
      return object(std::make_shared<ProgressCloudObject>(), progress);
    }
    if (type == server::StorageType::Of<WalletCloudObject>()) {
      return object(std::make_shared<WalletCloudObject>(), wallet);
    }
    throw FileNotFound("no row");
  };
  server::AccountConflict conflict;
  conflict.PreviewIncomingHook = [](CancellationToken) -> SharedTask<server::AccountConflictIncomingPreview> {
    co_return {.UserId = "7", .SessionToken = "token"};
  };
  const auto choosing = AccountMergePrompt().ChooseAsync(conflict, {});
  Run(0.1);
  ASSERT_TRUE(choosing.HasSucceeded());
  EXPECT_EQ(choosing.Result(), AccountConflictChoice::SwitchToIncomingAccount);
  EXPECT_EQ(CurrentPlayer::Chosen("7", ""), ProgressPlan::Merge)
      << "the saves must be merged, since the account may have changed since";

  SaveData::Wallet().SetCoins(101);
  const auto asking = AccountMergePrompt().ChooseAsync(conflict, {});
  Run(0.1);
  EXPECT_FALSE(asking.HasEnded());
  ASSERT_TRUE(manager->Top());
  manager->Top()->Close();
  Run(0.1);
  sdk::MorvikTevlaServices::Clear();
}

}  // namespace
}  // namespace game
