/*
 * Keeps the suppress flag in an atomic that any thread can read, and in the preferences, which are
 * used on the main thread only. The atomic holds -1 while the value is unknown, otherwise 0 or 1.
 * On the main thread a change is stored first and reaches the atomic afterwards; on another thread
 * it sets the atomic at once and posts the storing.
 */
#include "server/auth/NakamaAutoAuthSuppress.h"

#include "base/Errors.h"
#include "base/MainThread.h"
#include "engine/platform/Preferences.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using engine::Preferences;

namespace {
constexpr const char* key = "nakama.suppress_auto_auth";
// The value under this key is never read; the key is only looked for and deleted.
constexpr const char* olderKey = "nakama.suppress_auto_auth.report_signed_out";

bool Read() {
  if (!base::MainThread::IsCurrent()) {
    throw base::InvalidOperation("the preferences can be used on the main thread only");
  }
  return Preferences::GetInt(key) == 1;
}
void Write(bool value) {
  static bool isStored = true;  // false: the last change is only in memory, and is written again
  const bool isSet = Read(), isAnythingThere = Preferences::Has(key) || Preferences::Has(olderKey);
  // Skips the write if nothing would change: true needs a stored 1, false needs both keys gone.
  // After a failed save the values in memory already match, so isStored forces another attempt.
  if (isStored && (value ? isSet : !isAnythingThere)) return;
  Preferences::Delete(olderKey);
  value ? Preferences::Set(key, 1) : Preferences::Delete(key);
  isStored = Preferences::Save();
  if (!isStored) throw base::IoError("the preferences cannot be written");
}

// Returns the stored value after a failed change, and the words for it in the log.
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

void NakamaAutoAuthSuppress::Load() {
  cached_ = Read();
  Preferences::Delete(olderKey);
}

void NakamaAutoAuthSuppress::Prime() {
  const std::lock_guard lock(sync_);
  try {
    Load();
  } catch (...) {
    NakamaLogger::Auth().Warn(
        "Could not load the auto-auth suppress flag ({}). Until it loads on the Ostra main thread, suppression after "
        "an explicit logout is not enforced.",
        base::MessageOf(std::current_exception()));
  }
}

bool NakamaAutoAuthSuppress::IsSuppressed() {
  if (cached_ != unknown) return cached_ == 1;
  const std::lock_guard lock(sync_);
  // Checks again under the lock, since another thread may have loaded or set the value meanwhile.
  // Off the main thread an unknown value stays -1, which counts as not suppressed.
  if (cached_ == unknown && base::MainThread::IsCurrent()) Load();
  return cached_ == 1;
}

std::optional<bool> NakamaAutoAuthSuppress::TryPeekSuppressed() {
  // One read serves both the test and the result, so a change in between cannot mix two values.
  const int known = cached_;
  return known == unknown ? std::nullopt : std::optional(known == 1);
}

void NakamaAutoAuthSuppress::SetSuppressed(bool value) {
  const std::lock_guard lock(sync_);  // waits for a change that is being stored
  if (base::MainThread::IsCurrent()) {
    TrySetSuppressed(value, Write, Read);
    return;
  }
  cached_ = value;
  // If a worker sets true and then false before the first task runs, both tasks store false.
  base::MainThread::Post([] {  // stores the latest value, even if it has changed again
    const std::lock_guard storing(sync_);
    if (const std::optional<bool> known = TryPeekSuppressed()) TrySetSuppressed(*known, Write, Read);
  });
}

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
    // With Write, a failed save leaves the new value in memory, so Read gives that value and it
    // applies although the result is false.
    if (const auto held = ReadAfterFailure(readPersisted, phrase)) cached_ = *held;
    NakamaLogger::Auth().Warn("Could not persist the auto-auth suppress flag ({}); {}.", base::MessageOf(error),
                              phrase);
    return false;
  }
}

}  // namespace server
