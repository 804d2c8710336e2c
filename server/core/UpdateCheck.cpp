#include "server/core/UpdateCheck.h"

namespace server {
ENUM_NAMES(UpdateCheckAction, Force, Recommend, None)
RECORD_FIELDS(UpdateCheckResponse, UpdateUrl, Action)
}  // namespace server
