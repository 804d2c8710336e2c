#include "server/accounts/legacy/StickyIdPreviousDeviceDecider.h"

#include <charconv>

#include "base/Letters.h"
#include "server/core/NakamaLogger.h"
#include "server/core/NetworkFailure.h"
#include "server/core/TimeLimit.h"

namespace server {
namespace {
constexpr int minimumMajor = 1, minimumMinor = 4000;

// "1.4000.0" of " v1.4000.0 ".
std::string_view Stripped(std::string_view version) {
  version = base::Trim(version);
  version.remove_prefix(std::min(version.find_first_not_of("vV"), version.size()));
  return version;
}

std::optional<int> ToNumber(std::string_view text) {
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// An older server does not know the call, or does not let a device make it.
bool IsOldServerRefusal(const std::exception_ptr& error) {
  using enum StatusCode;
  const auto* refusal = base::As<base::RpcError>(error);
  if (!refusal || TransientNetworkFailure::IsLikely(refusal->Cause())) return false;
  const auto status = static_cast<StatusCode>(refusal->status);
  return status == Unimplemented || status == NotFound || status == Unauthenticated || status == PermissionDenied;
}

void LogUnsupported(const std::string& version) {
  if (Stripped(version) == "0.0.0") {
    return NakamaLogger::Auth().Error(
        "Server version '{}' is the server default: its deployment version tag is not set. Treating it as older than "
        "previous_device_id and authenticating the legacy sticky id instead; set the tag.",
        version);
  }
  NakamaLogger::Auth().Warn(
      "Server version '{}' predates previous_device_id (v{}.{}.0); authenticating the legacy sticky id instead.",
      version, minimumMajor, minimumMinor);
}
}  // namespace

std::optional<bool> StickyIdPreviousDeviceDecider::IsAtLeastMinimum(const std::string& version) {
  const std::string_view text = Stripped(version);
  const std::size_t dot = text.find('.');
  if (dot == std::string_view::npos) return std::nullopt;
  const std::string_view rest = text.substr(dot + 1);
  const std::optional<int> major = ToNumber(text.substr(0, dot)), minor = ToNumber(rest.substr(0, rest.find('.')));
  if (!major || !minor) return std::nullopt;
  return *major == minimumMajor && *minor >= minimumMinor;
}

void StickyIdPreviousDeviceDecider::StartAttempt() { attempt_ = std::make_shared<Attempt>(); }

void StickyIdPreviousDeviceDecider::ResetServerSupport() {
  StartAttempt();
  isSupported_ = std::nullopt;
}

bool StickyIdPreviousDeviceDecider::ConsumeServerResolved() { return std::exchange(attempt_->usedBothIds, false); }

base::SharedTask<bool> StickyIdPreviousDeviceDecider::DecideAsync(std::shared_ptr<INakamaApiClient> client,
                                                                  bool isEligible, base::CancellationToken token) {
  using Mode = StickyIdPreviousDeviceIdMode;
  const auto attempt = attempt_;
  attempt->usedBothIds = false;
  const Mode mode = settings_->stickyIdPreviousDeviceIdMode;
  if (!isEligible || mode == Mode::LegacyIdOnly) co_return false;
  if (mode != Mode::Always && !co_await IsSupportedAsync(client, attempt, token)) co_return false;
  co_return attempt->usedBothIds = true;
}

base::SharedTask<bool> StickyIdPreviousDeviceDecider::IsSupportedAsync(std::shared_ptr<INakamaApiClient> client,
                                                                       std::shared_ptr<Attempt> attempt,
                                                                       base::CancellationToken token) {
  if (isSupported_) co_return *isSupported_;
  if (attempt->wasRefused) co_return false;
  const int budgetMs = std::max(settings_->ResolveInitTimeoutMs() / 2, 1);
  const auto ask = [client](base::CancellationToken limit) { return client->GetVersionAsync(std::move(limit)); };
  const base::SharedTask<std::string> reading = WithinTimeAsync<std::string>(budgetMs, ask, token);
  co_await base::Settled(reading);
  const bool isCurrent = attempt == attempt_;
  const sdk::LogCategory& log = NakamaLogger::Auth();
  if (const std::exception_ptr error = reading.Failure(); IsOldServerRefusal(error)) {
    if (!isCurrent) co_return false;
    attempt->wasRefused = true;
    log.Warn(
        "Server refused the version read ({}); treating it as older than v{}.{}.0 and authenticating the legacy sticky "
        "id instead.",
        base::NameOf(static_cast<StatusCode>(base::As<base::RpcError>(error)->status)), minimumMajor, minimumMinor);
    co_return false;
  } else if (base::As<base::TimeoutError>(error) || (IsCancellation(error) && !token.IsCancelled())) {
    throw base::TimeoutError(base::Format("Server version read timed out after {}ms.", budgetMs));
  }
  const std::string version = reading.Result();
  const std::optional<bool> isSupported = IsAtLeastMinimum(version);
  if (!isSupported) {
    const std::string what = base::Format("Server version '{}' is unreadable", version);
    if (isCurrent) {
      log.Error(
          "{}; retrying instead of authenticating the legacy sticky id. Check the server's deployment version tag.",
          what);
    }
    throw base::InvalidOperation(what + ".");
  }
  if (!isCurrent) co_return *isSupported;
  isSupported_ = isSupported;
  if (!*isSupported) LogUnsupported(version);
  co_return *isSupported;
}

}  // namespace server
