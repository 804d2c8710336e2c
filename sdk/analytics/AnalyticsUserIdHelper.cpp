#include "sdk/analytics/AnalyticsUserIdHelper.h"

#include <algorithm>
#include <cctype>

#include "engine/platform/Preferences.h"
#include "sdk/core/Uuid.h"

namespace sdk {
using engine::Preferences;

std::string AnalyticsUserIdHelper::GetUserId() {
  static const std::string key = "MORVIK_ANALYTICS_USER_IDENTIFIER", normalized = key + "_NORMALIZED";
  if (!Preferences::Has(key)) Preferences::Set(key, NewUuid());
  std::string id = Preferences::GetText(key);
  if (!Preferences::Has(normalized)) {  // older versions stored capitals
    std::ranges::transform(id, id.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    Preferences::Set(key, id);
    Preferences::Set(normalized, 1);
  }
  return id;
}

}  // namespace sdk
