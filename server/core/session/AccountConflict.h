#pragma once
#include <functional>
#include <optional>
#include <string>

#include "base/SharedTask.h"
#include "base/Time.h"
#include "server/core/ExtensionSlot.h"

namespace server {

// One of two accounts that meet when a login is linked that belongs to the other one.
struct AccountSide {
  std::string UserId = {};  // empty when it is not known yet
  bool IsCurrentSession = false;
  std::string DisplayName = {};
  std::optional<base::Date> CreatedAt = {};
};

struct AccountConflictIncomingPreview {
  std::string UserId = {};
  std::string SessionToken = {};  // good for reading that account
  std::string DisplayName = {};
  std::optional<base::Date> CreatedAt = {};
};

struct AccountConflict {
  using Preview = std::function<base::SharedTask<AccountConflictIncomingPreview>(base::CancellationToken)>;
  AccountSide Current, Incoming;
  std::string Provider, Reason;
  bool RequiresFreshEmailCode = false;
  Preview PreviewIncomingHook = {};

  // A look at the other account before anything is decided. Fails with InvalidOperation when this conflict
  // cannot offer one.
  base::SharedTask<AccountConflictIncomingPreview> PreviewIncomingAsync(base::CancellationToken token = {}) const;
};

enum class AccountConflictChoice { KeepCurrentAccount = 0, SwitchToIncomingAccount = 1, Abort = 2 };

// The game asks the player which account shall stay. Main thread.
class IAccountConflictResolver {
 public:
  virtual ~IAccountConflictResolver() = default;
  virtual base::SharedTask<AccountConflictChoice> ResolveAsync(AccountConflict conflict,
                                                               base::CancellationToken token) = 0;
};
using AccountConflictResolverRegistry = ExtensionSlot<IAccountConflictResolver>;

}  // namespace server
