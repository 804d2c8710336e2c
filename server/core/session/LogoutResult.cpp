/*
 * Names the possible outcomes of a logout and of deleting an account with sign-out.
 */
#include "server/core/session/LogoutResult.h"

namespace server {
ENUM_NAMES(LogoutStatus, Unspecified, LoggedOut, RefusedGuestOnly, RefusedCannotVerify)
ENUM_NAMES(DeleteAccountAndSignOutStatus, Unspecified, Deleted, DeletionUnconfirmed, Failed)
}  // namespace server
