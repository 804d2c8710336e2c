#include "server/auth/NakamaAutoAuthSuppress.h"

#include "base/Errors.h"
#include "engine/platform/Preferences.h"
#include "server/core/NakamaLogger.h"

namespace server {
using engine::Preferences;

namespace {
constexpr const char* key = "nakama.suppress_auto_auth";
constexpr const char* olderKey = "nakama.suppress_auto_auth.report_signed_out";

bool Read() { return Preferences::GetInt(key) == 1; }
void Write(bool value) {
  if (value) return Preferences::Set(key, 1);
  Preferences::Delete(key);
  Preferences::Delete(olderKey);
}

// What the store holds after a change that it did not take, and the log's words for it.
std::optional<bool> ReadAfterFailure(const std::function<bool()>& readPersisted, std::string& phrase) {
  try {
    const bool value = readPersisted();
    phrase = base::Format("using the value now held by the persistence store ({})", value ? "True" : "False");
    return value;
  } catch (...) {
    phrase = "keeping the previous cached value";
    return std::nullopt;
  }
}
}  // namespace

void NakamaAutoAuthSuppress::Prime() {
  const std::lock_guard lock(sync_);
  cached_ = Read();
  Preferences::Delete(olderKey);
}

bool NakamaAutoAuthSuppress::IsSuppressed() {
  if (cached_ == unknown) Prime();
  return cached_ == 1;
}

std::optional<bool> NakamaAutoAuthSuppress::TryPeekSuppressed() {
  const int known = cached_;
  return known == unknown ? std::nullopt : std::optional(known == 1);
}

void NakamaAutoAuthSuppress::SetSuppressed(bool value) { TrySetSuppressed(value, Write, Read); }

bool NakamaAutoAuthSuppress::TrySetSuppressed(bool value, const std::function<void(bool)>& persist,
                                              const std::function<bool()>& readPersisted) {
  if (!persist) throw base::ArgumentNullError("persist");
  if (!readPersisted) throw base::ArgumentNullError("readPersisted");
  const std::lock_guard lock(sync_);
  try {
    persist(value);
    cached_ = value;
    return true;
  } catch (...) {
    const std::exception_ptr error = std::current_exception();
    std::string phrase;
    if (const auto held = ReadAfterFailure(readPersisted, phrase)) cached_ = *held;
    NakamaLogger::Auth().Warn("Could not persist the auto-auth suppress flag ({}); {}.", base::MessageOf(error),
                              phrase);
    return false;
  }
}

}  // namespace server
