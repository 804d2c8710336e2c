#include "game/accounts/cloud/AccountSessionActions.h"

#include "game/accounts/cloud/CloudSaveSync.h"
#include "game/accounts/profile/AccountSignOut.h"

namespace game {

bool AccountSessionActions::CanSignOut() { return AccountSignOut::CanSignOut(); }

base::SharedTask<SignOutOutcome> AccountSessionActions::SignOutAsync() {
  if (!CanSignOut()) co_return SignOutOutcome::NotAvailable;
  if (!co_await CloudSaveSync::PushAllAsync()) co_return SignOutOutcome::PushFailed;
  switch (co_await AccountSignOut::SignOutAsync()) {
    case AccountSignOutOutcome::SignedOut:
      CloudSaveSync::OnSignedOut();
      co_return SignOutOutcome::SignedOut;
    case AccountSignOutOutcome::NotAvailable:
      co_return SignOutOutcome::NotAvailable;
    case AccountSignOutOutcome::Failed:
      break;
  }
  co_return SignOutOutcome::SignOutFailed;
}

}  // namespace game
