#pragma once
#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "server/accounts/linking/LinkedAuthProvidersCache.h"
#include "server/core/INakamaServer.h"
#include "server/storage/IStorageService.h"

namespace server {

// Keeps the record of the logins that lead to the player's account. Whoever links or unlinks one tells it; nobody waits
// for that, since the storage may be busy with a synchronization. Without a storage the record lives in memory. From
// any thread.
class LinkedProvidersService : public std::enable_shared_from_this<LinkedProvidersService> {
 public:
  using Token = base::CancellationToken;
  struct Needs {
    std::shared_ptr<INakamaServer> server = {};
    std::function<std::string()> currentUserId = {};
  };
  explicit LinkedProvidersService(Needs needs) : needs_(std::move(needs)) {}

  std::string CurrentUserId() const { return needs_.currentUserId(); }

  // These never fail.
  base::SharedTask<> RecordLinkedProviderAsync(NakamaLoginType loginType);
  base::SharedTask<> RemoveLinkedGroupAsync(NakamaLoginType loginType);
  void ClearInMemoryCache();  // the player has changed

  // ---- for the move from one of Google's logins to the other ----
  struct Reconciled {
    LinkedProvidersSnapshot Linked;
    bool HasOtherGoogleAccount = false;  // than last time
  };
  base::SharedTask<Reconciled> ReconcileAsync(Token token);  // with the server, if it answers
  base::SharedTask<bool> ShouldSkipAutoGoogleMigrationAsync(NakamaLoginType target, Token token);
  // The account is linked through the target now. Answers whether it is another Google account's.
  base::SharedTask<bool> FinalizeGoogleMigrationAsync(NakamaLoginType target, Token token);

 private:
  using Cache = std::shared_ptr<LinkedAuthProvidersCache>;
  using Change = std::function<bool(LinkedAuthProvidersCache&)>;  // answers whether it changed anything
  struct Loaded {
    Cache cache;
    std::shared_ptr<IStorageService> storage;  // none when it is not stored
  };
  base::SharedTask<Loaded> LoadAsync(Token token);
  Cache InMemory();
  base::SharedTask<> FlushAsync(Loaded loaded, Token token);
  base::SharedTask<> ChangeAsync(Change change, std::string what);
  base::SharedTask<Account> ReadAccountAsync(Token token);

  const Needs needs_;
  std::mutex mutex_;
  Cache inMemory_;
};

}  // namespace server
