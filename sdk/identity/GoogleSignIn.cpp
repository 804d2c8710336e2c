#include "sdk/identity/GoogleSignIn.h"

namespace game {
ENUM_NAMES(GoogleSignInStatusCode, SIGN_IN_REQUIRED, NETWORK_ERROR, DEVELOPER_ERROR, TIMEOUT, CANCELED)
}
