#pragma once
#include "server/core/Account.h"
#include "server/core/AccountConflict.h"

namespace server {

// What the player is shown of an account before choosing between two: its name and since when there is one, as far as
// the server told them. For an AccountSide and an AccountConflictIncomingPreview.
template <class Shown>
void ShowAccount(const Account& account, Shown& shown) {
  if (!account.User) return;
  shown.DisplayName = account.User->DisplayName;
  const base::Date& created = account.User->CreateTime;
  if (created.Ticks() > base::Date::FromUnixSeconds(0).Ticks()) shown.CreatedAt = created;
}

}  // namespace server
