/*
 * Lists the names of the environments and the fields of a server definition.
 */
#include "server/core/settings/NakamaEnvironment.h"

namespace server {
ENUM_NAMES(NakamaEnvironment, Development, Production)
RECORD_FIELDS(NakamaEnvironmentDefinition, host, serverKey, cloudProjectNumber, useFullUrl)
}  // namespace server
