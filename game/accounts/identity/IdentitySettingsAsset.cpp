#include "game/accounts/identity/IdentitySettingsAsset.h"

namespace game {
RECORD_FIELDS(IdentitySettingsAsset, googleSignInWebClientId, googleSignInTokenMode)
}
