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

// Keeps the record of the logins that lead to the player's account. Whoever links or unlinks one tells it, and waits
// for that no longer than the player may: the storage may be busy with a synchronization. While the storage is missing
// or cannot be read, the record lives in memory; the changes are repeated on the next record that can be read. From any
// thread.
class LinkedProvidersService : public std::enable_shared_from_this<LinkedProvidersService> {
 public:
  using Token = base::CancellationToken;
  explicit LinkedProvidersService(const AccountNeeds& needs) : needs_(needs.Checked()) {}
  std::string CurrentUserId() const { return needs_.handler->UserId(); }
  static constexpr std::int64_t PatienceMs = 1000;  // of a player who has linked or unlinked one

  // These never fail. A token that is cancelled leaves the record as it is.
  base::SharedTask<> RecordLinkedProviderAsync(NakamaLoginType loginType, Token token = {});
  // For a link that was there before. By now somebody else may be signed in on the platform, so what is known of that
  // stays as it is.
  base::SharedTask<> AdoptLinkedProviderAsync(NakamaLoginType loginType, Token token = {});
  base::SharedTask<> RemoveLinkedGroupAsync(NakamaLoginType loginType, Token token = {});
  void ClearInMemoryCache();  // the player has changed
  // Notes who is signed in on the platform, for links of earlier releases.
  base::SharedTask<> BackfillPlatformAccountRecordsAsync(std::string userId, Token token = {});

  // ---- for the move from one of Google's logins to the other ----
  struct Reconciled {
    LinkedProvidersSnapshot Linked;
    bool HasOtherGoogleAccount = false;  // than last time
  };
  base::SharedTask<Reconciled> ReconcileCoreAsync(Token token);  // with the server, if it answers
  base::SharedTask<bool> ShouldSkipAutoGoogleMigrationAsync(NakamaLoginType target, Token token);
  static std::optional<NakamaLoginType> FindLinkedGoogleProvider(const LinkedProvidersSnapshot& linked,
                                                                 NakamaLoginType target);  // the other one
  // The account is linked through the target now. Answers whether it is another Google account's.
  base::SharedTask<bool> FinalizeGoogleMigrationAsync(NakamaLoginType target, Token token);

 private:
  using Cache = std::shared_ptr<LinkedAuthProvidersCache>;
  using Change = std::function<bool(LinkedAuthProvidersCache&)>;  // answers whether it changed anything
  struct Loaded {
    Cache cache;
    std::shared_ptr<IStorageService> storage;  // none when it is not stored
  };
  base::SharedTask<Loaded> LoadCacheAsync(Token token);
  Loaded LastLoaded();
  Loaded Keep(const Loaded& loaded);  // a record that the storage has given
  bool Apply(const Change& change, const Loaded& loaded);
  base::SharedTask<> FlushAsync(Loaded loaded, Token token);
  void NoteChange();
  base::SharedTask<> ChangeAsync(Change change, const char* failed, NakamaLoginType loginType, Token token);
  base::SharedTask<> AddAsync(NakamaLoginType loginType, Token token);
  void SeedAuthenticatorLinked(NakamaLoginType loginType) const;
  base::SharedTask<> RecordPlatformAccountAsync(NakamaLoginType loginType, bool onlyIfMissing);
  base::SharedTask<Account> ReadAccountAsync(Token token);
  void ForgetPlatformAccounts(AuthIdentityGroup group, std::optional<NakamaLoginType> keep = {}) const;

  const AccountNeeds needs_;
  std::mutex mutex_;
  Loaded loaded_;  // last, and for whom: what there is when the storage cannot be read
  std::string loadedFor_;
  std::vector<Change> unstored_;       // made for this player without a storage, oldest first
  base::SharedSemaphore changing_{1};  // in the order of the calls, however long each waits for the storage
  std::atomic<int> changes_ = 0;       // linked or unlinked here: what the server told before counts no more
};

}  // namespace server
