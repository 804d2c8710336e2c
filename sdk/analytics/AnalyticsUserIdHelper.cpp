#include "sdk/analytics/AnalyticsUserIdHelper.h"

#include "base/Letters.h"
#include "engine/platform/Preferences.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/core/Uuid.h"

namespace sdk {
using engine::Preferences;

static constexpr const char* key = "MORVIK_ANALYTICS_USER_IDENTIFIER";
static constexpr const char* normalized = "MORVIK_ANALYTICS_USER_IDENTIFIER_NORMALIZED";

std::string AnalyticsUserIdHelper::GetUserId() {
  std::string id = Preferences::GetText(key);
  if (id.empty() || !Preferences::Has(normalized)) {  // older versions stored capital letters
    id = base::ToLower(id.empty() ? NewUuid() : id);
    Preferences::Set(key, id);
    Preferences::Set(normalized, 1);
  }
  return id;
}

void AnalyticsUserIdHelper::Forget() {
  const bool wasKnown = Preferences::Has(key);
  Preferences::Delete(key);
  Preferences::Delete(normalized);
  if (wasKnown) AnalyticsSessionManager::Instance().BeginAnew();
}

}  // namespace sdk
