#include "sdk/identity/IdentitySettingsAsset.h"

namespace sdk {
RECORD_FIELDS(IdentitySettingsAsset, googleSignInWebClientId, googleSignInTokenMode, settingsSchemaVersion,
              googlePlayProfileDialogOnLaunch, androidBlockStoreEnabled)
}
