#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/SharedSemaphore.h"
#include "server/accounts/AccountNeeds.h"
#include "server/accounts/linking/LinkedAuthProvidersCache.h"
#include "server/storage/IStorageService.h"

namespace server {

// Keeps the record of the logins that lead to the player's account. Call it after linking or unlinking a login, and
// wait at most PatienceMs for it: the storage may be busy with a synchronization. While the storage is missing or
// cannot be read, the record is kept in memory, and its changes are repeated on the next record that can be read.
// Thread-safe.
class LinkedProvidersService : public std::enable_shared_from_this<LinkedProvidersService> {
 public:
  using Token = base::CancellationToken;
  explicit LinkedProvidersService(const AccountNeeds& needs) : needs_(needs.Checked()) {}
  std::string CurrentUserId() const { return needs_.handler->UserId(); }
  static constexpr std::int64_t PatienceMs = 1000;  // how long a player may wait for it after linking or unlinking

  // These never fail. A cancelled token leaves the record as it is.
  base::FreeTask<> RecordLinkedProviderAsync(NakamaLoginType loginType, Token token = {});
  // Like RecordLinkedProviderAsync, for a link that was made earlier. Another person may be signed in on the platform
  // by now, so this does not overwrite the record of the platform's account (PlatformAccountTracker).
  base::FreeTask<> AdoptLinkedProviderAsync(NakamaLoginType loginType, Token token = {});
  base::FreeTask<> RemoveLinkedGroupAsync(NakamaLoginType loginType, Token token = {});
  void ClearInMemoryCache();  // call it when the player has changed
  // Records the signed-in platform accounts for links that earlier releases have made.
  base::FreeTask<> BackfillPlatformAccountRecordsAsync(std::string userId, Token token = {});

  // ---- for GoogleProviderMigrationService, which moves the Google link to Play Games or to Google Sign-In ----
  struct Reconciled {
    LinkedProvidersSnapshot Linked;
    bool HasOtherGoogleAccount = false;  // another Google account than at the last update
  };
  // Updates the record from the server's account, if the server answers, and returns it.
  base::FreeTask<Reconciled> ReconcileCoreAsync(Token token);
  // Returns true if there is surely nothing to move: the account has the login `target` already, or no Google login.
  base::FreeTask<bool> ShouldSkipAutoGoogleMigrationAsync(NakamaLoginType target, Token token);
  // Returns a linked Google login other than `target`.
  static std::optional<NakamaLoginType> FindLinkedGoogleProvider(const LinkedProvidersSnapshot& linked,
                                                                 NakamaLoginType target);
  // Call it when the account is linked through `target`. Returns true if this is another Google account than before.
  base::FreeTask<bool> FinalizeGoogleMigrationAsync(NakamaLoginType target, Token token);

 private:
  using Cache = std::shared_ptr<LinkedAuthProvidersCache>;
  using Change = std::function<bool(LinkedAuthProvidersCache&)>;  // returns true if it has changed anything
  struct Loaded {
    Cache cache;
    std::shared_ptr<IStorageService> storage;  // null if the record is not stored
  };
  base::FreeTask<Loaded> LoadCacheAsync(Token token);
  Loaded LastLoaded();
  // Remembers a record that the storage has returned, and repeats the unstored changes on it.
  Loaded Keep(const Loaded& loaded);
  bool Apply(const Change& change, const Loaded& loaded);
  base::FreeTask<> FlushAsync(Loaded loaded, Token token);
  void NoteChange();
  base::FreeTask<> ChangeAsync(Change change, const char* failed, NakamaLoginType loginType, Token token);
  base::FreeTask<> AddAsync(NakamaLoginType loginType, Token token);
  void SeedAuthenticatorLinked(NakamaLoginType loginType) const;
  base::FreeTask<> RecordPlatformAccountAsync(NakamaLoginType loginType, bool onlyIfMissing);
  base::SharedTask<Account> ReadAccountAsync(Token token);
  void ForgetPlatformAccounts(AuthIdentityGroup group, std::optional<NakamaLoginType> keep = {}) const;

  const AccountNeeds needs_;
  std::mutex mutex_;
  Loaded loaded_;  // the last record, used if the storage cannot be read; it belongs to `loadedFor_`
  std::string loadedFor_;
  std::vector<Change> unstored_;       // changes for `loadedFor_` that no storage has, oldest first
  base::SharedSemaphore changing_{1};  // keeps changes in the order of the calls, however long the storage takes
  // The number of links and unlinks on this device. Answers of the server from before the latest one are ignored.
  std::atomic<int> changes_ = 0;
};

}  // namespace server
