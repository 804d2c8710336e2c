#pragma once
#include <functional>
#include <optional>
#include <string>

#include "base/SharedTask.h"
#include "base/Time.h"
#include "server/core/ExtensionSlot.h"

namespace server {

// One of two accounts in a conflict: a login that the player links, or the old id of the device, already belongs to
// another account.
struct AccountSide {
  std::string UserId = {};  // empty while unknown
  bool IsCurrentSession = false;
  std::string DisplayName = {};
  std::optional<base::Date> CreatedAt = {};
};

struct AccountConflictIncomingPreview {
  std::string UserId = {};
  std::string SessionToken = {};  // allows reading that account
  std::string DisplayName = {};
  std::optional<base::Date> CreatedAt = {};
};

struct AccountConflict {
  using Preview = std::function<base::SharedTask<AccountConflictIncomingPreview>(base::CancellationToken)>;
  AccountSide Current, Incoming;
  std::string Provider, Reason;
  bool RequiresFreshEmailCode = false;
  Preview PreviewIncomingHook = {};

  // Reads the incoming account, so that the player can see it before the decision. Fails with InvalidOperation if this
  // conflict has no preview.
  base::SharedTask<AccountConflictIncomingPreview> PreviewIncomingAsync(base::CancellationToken token = {}) const;
};

enum class AccountConflictChoice { KeepCurrentAccount = 0, SwitchToIncomingAccount = 1, Abort = 2 };

// Implemented by the game: asks the player which account stays. Main thread.
class IAccountConflictResolver {
 public:
  virtual ~IAccountConflictResolver() = default;
  virtual base::SharedTask<AccountConflictChoice> ResolveAsync(AccountConflict conflict,
                                                               base::CancellationToken token) = 0;
};
using AccountConflictResolverRegistry = ExtensionSlot<IAccountConflictResolver>;

}  // namespace server
