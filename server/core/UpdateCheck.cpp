/*
 * Lists the names and fields of the types for the update check, and translates a platform's name
 * into the server's enum.
 */
#include "server/core/UpdateCheck.h"

#include "base/Errors.h"

namespace server {
ENUM_NAMES(UpdateCheckAction, Force, Recommend, None)
RECORD_FIELDS(UpdateCheckResponse, UpdateUrl, Action)

MobilePlatform MobilePlatformExtensions::FromRuntimePlatform(const std::string& runtimePlatform) {
  // The comparison is exact, so "Android" or an empty name ends in the error below.
  if (runtimePlatform == "android") return MobilePlatform::Android;
  if (runtimePlatform == "ios") return MobilePlatform::Ios;
  throw base::ArgumentRangeError("The server knows no such platform.", "runtimePlatform", runtimePlatform);
}

}  // namespace server
