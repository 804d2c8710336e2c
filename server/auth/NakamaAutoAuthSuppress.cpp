#include "server/auth/NakamaAutoAuthSuppress.h"

#include "engine/platform/Preferences.h"

namespace server {
using engine::Preferences;

static constexpr const char* key = "nakama.suppress_auto_auth";
static constexpr const char* olderKey = "nakama.suppress_auto_auth.report_signed_out";

bool NakamaAutoAuthSuppress::IsSuppressed() {
  if (cached_ == unknown) {
    cached_ = Preferences::GetInt(key) == 1;
    Preferences::Delete(olderKey);
  }
  return cached_ == 1;
}

void NakamaAutoAuthSuppress::SetSuppressed(bool value) {
  if (value) {
    Preferences::Set(key, 1);
  } else {
    Preferences::Delete(key);
    Preferences::Delete(olderKey);
  }
  cached_ = value;
}

std::optional<bool> NakamaAutoAuthSuppress::TryPeekSuppressed() {
  const int known = cached_;
  return known == unknown ? std::nullopt : std::optional(known == 1);
}

}  // namespace server
