#include "sdk/identity/IdentitySettingsAsset.h"

namespace game {
RECORD_FIELDS(IdentitySettingsAsset, googleSignInWebClientId, googleSignInTokenMode, settingsSchemaVersion,
              googlePlayProfileDialogOnLaunch, androidBlockStoreEnabled)
}
