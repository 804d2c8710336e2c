#include "server/accounts/legacy/PreviousDeviceIdServerSupport.h"

#include <charconv>

#include "base/Letters.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/core/calls/RpcStatus.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Support = PreviousDeviceIdServerSupport;

namespace {
constexpr int minimumMajor = 1, minimumMinor = 4000;

// Turns " v1.4000.0 " into "1.4000.0".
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
}  // namespace

std::optional<Support::Version> Support::TryParse(const std::string& version) {
  const std::string_view text = Stripped(version);
  const std::size_t dot = text.find('.');
  if (dot == std::string_view::npos) return std::nullopt;
  const std::string_view rest = text.substr(dot + 1);
  const std::optional<int> major = ToNumber(text.substr(0, dot)), minor = ToNumber(rest.substr(0, rest.find('.')));
  if (!major || !minor) return std::nullopt;
  return Version{*major, *minor};
}

bool Support::IsAtLeastMinimum(const std::string& version) {
  const std::optional<Version> parsed = TryParse(version);
  return parsed && parsed->major == minimumMajor && parsed->minor >= minimumMinor;
}

bool Support::IsOldServerRefusal(const std::exception_ptr& error) {
  using enum StatusCode;
  const auto* refusal = base::As<base::RpcError>(error);
  if (!refusal || TransientNetworkFailure::IsLikely(refusal->Cause())) return false;
  const auto status = static_cast<StatusCode>(refusal->status);
  return status == Unimplemented || status == NotFound || status == Unauthenticated || status == PermissionDenied;
}

void Support::LogUnsupported(const std::string& version) {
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

void Support::Reset() {
  ForgetRefusal();
  supported_ = std::nullopt;
}

void Support::ForgetRefusal() {
  refusedThisAttempt_ = false;
  ++generation_;
}

base::SharedTask<bool> Support::IsSupportedAsync(std::shared_ptr<INakamaApiClient> client,
                                                 base::CancellationToken token) {
  if (supported_) co_return *supported_;
  if (refusedThisAttempt_) co_return false;
  co_return co_await ReadAsync(std::move(client), generation_, std::move(token));
}

base::SharedTask<bool> Support::ReadAsync(std::shared_ptr<INakamaApiClient> client, int generation,
                                          base::CancellationToken token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const auto reading = co_await base::Settled(base::Given(client, "client")->GetVersionAsync(std::move(token)));
  const bool isCurrent = generation == generation_;
  if (const std::exception_ptr error = reading.Failure(); IsOldServerRefusal(error)) {
    if (!isCurrent) co_return false;
    refusedThisAttempt_ = true;
    log.Warn(
        "Server refused the version read ({}); treating it as older than v{}.{}.0 and authenticating the legacy sticky "
        "id instead.",
        base::NameOf(static_cast<StatusCode>(base::As<base::RpcError>(error)->status)), minimumMajor, minimumMinor);
    co_return false;
  }
  const std::string version = reading.Result();
  if (!TryParse(version)) {
    if (isCurrent) {
      log.Error(
          "Server version '{}' is unreadable; retrying instead of authenticating the legacy sticky id. Check the "
          "server's deployment version tag.",
          version);
    }
    throw base::InvalidOperation(base::Format("Server version '{}' is unreadable.", version));
  }
  const bool isSupported = IsAtLeastMinimum(version);
  if (!isCurrent) co_return isSupported;
  supported_ = isSupported;
  if (!isSupported) LogUnsupported(version);
  co_return isSupported;
}

}  // namespace server
