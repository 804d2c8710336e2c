#include "server/core/updates/UpdateCheck.h"

#include "base/Errors.h"
#include "base/Letters.h"

namespace server {
ENUM_NAMES(UpdateCheckAction, Force, Recommend, None)
RECORD_FIELDS(UpdateCheckResponse, UpdateUrl, Action)

MobilePlatform MobilePlatformExtensions::FromRuntimePlatform(const std::string& runtimePlatform) {
  if (base::IsSameInAnyCase(runtimePlatform, "Android")) return MobilePlatform::Android;
  if (base::IsSameInAnyCase(runtimePlatform, "iOS")) return MobilePlatform::Ios;
  throw base::ArgumentRangeError("The update check supports only Android and iOS.", "runtimePlatform", runtimePlatform);
}

}  // namespace server
