#pragma once
#include "server/core/session/Account.h"
#include "server/core/session/AccountConflict.h"

namespace server {

// When an account was created. The server sends 1970 if it does not know.
class AccountCreatedAt {
 public:
  static std::optional<base::Date> ToNullable(const std::optional<base::Date>& value) {
    const bool isLocal = value && value->In() == base::Date::Zone::Local;
    return value && (isLocal ? value->FromLocal() : *value) > UnixEpochUtc() ? value : std::nullopt;
  }
  static base::Date UnixEpochUtc() { return base::Date::FromUnixSeconds(0); }
};

// Time limit for reading an account for ShowAccount, in milliseconds. The player waits meanwhile, and can also choose
// without this data.
constexpr std::int64_t ShownAccountReadMs = 5000;

// Copies what the player sees of an account when choosing between two: its name and creation date, if the server has
// told them. For an AccountSide and an AccountConflictIncomingPreview.
template <class Shown>
void ShowAccount(const Account& account, Shown& shown) {
  if (!account.User) return;
  shown.DisplayName = account.User->DisplayName;
  shown.CreatedAt = AccountCreatedAt::ToNullable(account.User->CreateTime);
}

}  // namespace server
