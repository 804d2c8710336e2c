/*
 * Stores the platform user id that the device reports after a link and compares it with the
 * current one at sign-in. Recording and checking both get the current id from ReadCurrentAsync,
 * which asks the source on the main thread within a time limit and gives an empty string when
 * there is no usable answer. Forget and Clear raise counters under mutex_, by which RecordAsync
 * notices that its reading is out of date.
 */
#include "server/accounts/platform/PlatformAccountTracker.h"

#include <algorithm>

#include "base/Time.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/CancelLogged.h"
#include "server/core/NakamaMainThread.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
using Check = PlatformAccountCheck;
using Names = NakamaLoginTypeNames;

static constexpr auto tag = "PlatformAccountTracker";

// ---- recording ----

FreeTask<> PlatformAccountTracker::RecordAsync(NakamaLoginType loginType, std::string nakamaUserId, Token token) {
  if (nakamaUserId.empty()) co_return;
  // Both counters only grow, so their sum changes if either does. Call it with mutex_ held, since
  // operator[] may insert an entry.
  const auto generation = [&] { return forgotten_[loginType] + cleared_; };
  std::unique_lock lock(mutex_);
  const int before = generation();
  // Not held during the read, so Forget and Clear need not wait for the platform.
  lock.unlock();
  const std::string current = co_await ReadCurrentAsync(loginType, token);
  lock.lock();
  // Checked and saved under one lock: a Forget before it raises the sum, say from 3 to 4, and the
  // reading is dropped; a Forget after it deletes the saved record.
  if (!current.empty() && generation() == before) Record(loginType, nakamaUserId, current);
}

FreeTask<> PlatformAccountTracker::RecordIfMissingAsync(NakamaLoginType loginType, std::string nakamaUserId,
                                                        Token token) {
  // An existing record stays even if the device now has another account, since replacing it would
  // hide that change from CheckAsync.
  if (store_.TryRead(loginType, nakamaUserId)) co_return;
  co_await RecordAsync(loginType, nakamaUserId, token);
}

// RecordAsync calls this with mutex_ held, so locking it here would deadlock.
void PlatformAccountTracker::Record(NakamaLoginType loginType, const std::string& nakamaUserId,
                                    const std::string& platformUserId) const {
  store_.Save(loginType, nakamaUserId, platformUserId);
  NakamaLogger::Auth().InfoTag(tag, "Recorded the {} platform account for user {}.", Names::ToName(loginType),
                               nakamaUserId);
}

void PlatformAccountTracker::Forget(NakamaLoginType loginType) {
  const std::lock_guard lock(mutex_);
  ++forgotten_[loginType];
  store_.Delete(loginType);
}

void PlatformAccountTracker::Clear() {
  {
    const std::lock_guard lock(mutex_);
    ++cleared_;
    store_.Clear();
  }
  NakamaLogger::Auth().InfoTag(tag, "Cleared the platform account records.");
}

// ---- checking ----

FreeTask<std::vector<Check>> PlatformAccountTracker::CheckRecordedAsync(std::string nakamaUserId, Token token) {
  const double begun = base::Uptime();
  std::vector<SharedTask<Check>> checking;
  // The checks are collected before any is awaited, so their reads can overlap.
  for (const NakamaLoginType loginType : store_.RecordedFor(nakamaUserId)) {
    checking.push_back(CheckAsync(loginType, nakamaUserId, token));
  }
  if (checking.empty()) {
    NakamaLogger::Auth().InfoTag(tag, "No platform account is recorded for user {}; nothing to check.", nakamaUserId);
    co_return {};
  }
  co_await base::AllOf({checking.begin(), checking.end()});
  std::vector<Check> checks;
  std::ranges::transform(checking, std::back_inserter(checks), &SharedTask<Check>::Result);
  NakamaLogger::Auth().InfoTag(tag, "The platform account check for user {} took {} ms.", nakamaUserId,
                               static_cast<int>((base::Uptime() - begun) * 1000));
  co_return checks;
}

FreeTask<Check> PlatformAccountTracker::CheckAsync(NakamaLoginType loginType, std::string nakamaUserId, Token token) {
  const std::string name = Names::ToName(loginType);
  Check check{.LoginType = loginType, .Status = PlatformAccountStatus::NoStoredId, .NakamaUserId = nakamaUserId};
  const std::optional<std::string> stored = store_.TryRead(loginType, nakamaUserId);
  if (!stored) co_return check;
  check.StoredPlatformUserId = *stored;
  check.CurrentPlatformUserId = co_await ReadCurrentAsync(loginType, token);
  // An empty id means signed out or unreadable, which is no proof of another account, so it does
  // not count as Changed.
  if (check.CurrentPlatformUserId.empty()) {
    check.Status = PlatformAccountStatus::Unknown;
  } else if (check.CurrentPlatformUserId == *stored) {
    check.Status = PlatformAccountStatus::Unchanged;
    NakamaLogger::Auth().InfoTag(tag, "The {} platform account matches the one linked to user {}.", name, nakamaUserId);
  } else {
    check.Status = PlatformAccountStatus::Changed;
    NakamaLogger::Auth().WarnTag(tag, "The device is signed into another {} account than the one linked to user {}.",
                                 name, nakamaUserId);
  }
  co_return check;
}

FreeTask<std::string> PlatformAccountTracker::ReadCurrentAsync(NakamaLoginType loginType, Token token) {
  // A negative setting becomes 0, because EndsWithin takes a negative time as no limit.
  const int budgetMs = std::max(settings_->platformAccountCheckTimeoutMs, 0);
  const base::CancellationSource limit({token});
  const auto read = [this, loginType, budgetMs, until = limit.Token()]() -> FreeTask<std::string> {
    const auto source = findSource_(loginType);
    if (!source) co_return "";
    co_return co_await source->GetCurrentPlatformUserIdAsync(budgetMs, until);
  };
  SharedTask<std::string> reading;
  // The budget starts after the main thread has run this, so time spent waiting for that thread is
  // not counted.
  co_await RunOn(mainThread_, [&] { reading = sdk::InvokeAsync(read); });
  // Settled holds a failure back, so that the source is told to stop before anything is thrown.
  const auto waiting = co_await base::Settled(base::EndsWithin(reading, budgetMs, token));
  // Lets the source stop any remaining work.
  CancelLogged(limit, NakamaLogger::Auth(), "Platform account cancellation callback threw");
  // The caller's cancellation throws, while a timeout or a failed read gives an empty id below.
  token.ThrowIfCancelled();
  const std::string name = Names::ToName(loginType);
  if (!waiting.Result()) {
    NakamaLogger::Auth().WarnTag(tag, "The {} platform account was not readable within {} ms.", name, budgetMs);
    co_return "";
  }
  if (reading.HasSucceeded()) co_return reading.Result();
  NakamaLogger::Auth().WarnTag(tag, "Reading the {} platform account failed: {}", name,
                               base::Describe(reading.Failure()));
  co_return "";
}

}  // namespace server
