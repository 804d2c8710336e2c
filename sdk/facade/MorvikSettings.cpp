/*
 * Defines the record that lists the two switches of MorvikSettings.
 */
#include "sdk/facade/MorvikSettings.h"

namespace sdk {
RECORD_FIELDS(MorvikSettings, enableStoreModule, enableRemoteConfig)
}  // namespace sdk
