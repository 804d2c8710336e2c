#include "sdk/identity/GoogleSignInUserAuthProvider.h"

#include <algorithm>
#include <cmath>

#include "base/Letters.h"
#include "base/Text.h"
#include "base/Time.h"
#include "sdk/core/OstraLifecycleService.h"
#include "sdk/identity/IdentityLogger.h"
#include "sdk/identity/JwtTokenExpiry.h"

namespace sdk {
using Status = GoogleSignInStatusCode;
using Result = UserAuthInfoResult;

namespace {
constexpr const char* isBusy = "Authentication already in progress.";
constexpr const char* noSession = "No Google Sign-In session to restore.";

LogCategory& Log() { return IdentityLogger::Auth(); }
const char* Flag(bool value) { return value ? "True" : "False"; }

// Seconds without those in which the game was paused.
double UnpausedTime() {
  const auto lifecycle = MorvikTevlaServices::TryGet<OstraLifecycleService>();
  return lifecycle ? lifecycle->UnpausedTime() : base::Uptime();
}

bool UsesIdTokens() { return GoogleSignInAuthConfig::TokenMode == GoogleSignInTokenMode::IdToken; }

bool IsUsable(const std::string& idToken) {
  constexpr double graceSeconds = 60;
  constexpr std::int64_t lastSecond = 253402300799;  // the end of the year 9999
  const auto claims = JwtTokenExpiry::TryGetClaims(idToken);
  if (!claims || claims->ExpirationUnixTimeSeconds.value_or(0) > lastSecond) return false;
  return !JwtTokenExpiry::IsExpired(*claims, base::Date::UtcNow(), graceSeconds);
}

void LogFailure(const SignInException& error, const std::string& phase) {
  const std::string text = base::Format(
      "[GoogleSignInUserAuthProvider] Sign-in exception (phase={0}, status={1}, message={2}, inner={3}: {4})", phase,
      base::NameOf(error.Status), error.what(), base::TypeNameOf(error.Cause()), base::MessageOf(error.Cause()));
  error.Status == Status::CANCELED ? Log().Warn("{}", text) : Log().Error("{}", text);
}

Result Explain(const std::exception_ptr& failure) {
  const auto* error = base::As<SignInException>(failure);
  if (!error) {
    Log().Error("[GoogleSignInUserAuthProvider] Sign-in failed: {}", base::MessageOf(failure));
    return Result::Failed("Google Sign-In failed.");
  }
  const std::string status = base::NameOf(error->Status), message = error->what();
  if (error->Status == Status::CANCELED) {
    Log().Warn(
        "[GoogleSignInUserAuthProvider] Sign-in canceled (status={0}). May be user dismiss OR masked ApiException (10, "
        "12500); check logcat GoogleSignInHelper / CredentialManager.",
        status);
    return Result::Failed("Google Sign-In was cancelled.");
  }
  const std::string text = message.empty() ? base::Format("Google Sign-In failed: {0}", status)
                                           : base::Format("Google Sign-In failed ({0}): {1}", status, message);
  Log().Error("[GoogleSignInUserAuthProvider] Sign-in failed: {}", text);
  return Result::Failed(text);
}
}  // namespace

GoogleSignInUserAuthProvider::GoogleSignInUserAuthProvider(std::shared_ptr<GoogleSignIn> phone)
    : phone_(std::move(phone)) {
  if (!phone_) throw base::ArgumentNullError("phone");
  Configure();
}

void GoogleSignInUserAuthProvider::Configure() {
  if (isSdkConfigured || GoogleSignInAuthConfig::WebClientId.empty()) return;
  try {
    phone_->Configure({.WebClientId = GoogleSignInAuthConfig::WebClientId});
    Log().Info("[GoogleSignInUserAuthProvider] Google Sign-In SDK configuration applied.");
  } catch (const SignInException& error) {
    // Other code has already signed in; its configuration stays.
    if (!base::HasInAnyCase(error.what(), "DefaultInstance already created")) throw;
    Log().Warn(
        "[GoogleSignInUserAuthProvider] Google Sign-In DefaultInstance already exists; skipping configuration. {}",
        error.what());
  }
  isSdkConfigured = true;
}
void GoogleSignInUserAuthProvider::ResetSdkConfigurationState() { isSdkConfigured = false; }

bool GoogleSignInUserAuthProvider::IsAuthenticated() const {
  return UsesIdTokens() && !cachedUserId_.empty() && IsUsable(cachedToken_);
}
std::optional<UserAuthInfo> GoogleSignInUserAuthProvider::GetCachedUserAuthInfo() const {
  if (cachedUserId_.empty()) return std::nullopt;
  return UserAuthInfo{cachedUserId_, GetCachedToken()};
}
std::string GoogleSignInUserAuthProvider::GetCachedToken() const { return UsesIdTokens() ? cachedToken_ : ""; }
void GoogleSignInUserAuthProvider::ClearCache() {
  ++clearings_;
  cachedUserId_.clear();
  cachedToken_.clear();
  if (!isSdkConfigured) return;
  try {
    phone_->SignOut();  // otherwise the next silent sign-in would return the same account
  } catch (...) {
    Log().Exception(std::current_exception(), "[GoogleSignInUserAuthProvider] The phone's sign-out failed.");
  }
}

base::SharedTask<Result> GoogleSignInUserAuthProvider::AuthenticateAsync(base::CancellationToken token) {
  token.ThrowIfCancelled();
  if (GoogleSignInAuthConfig::WebClientId.empty()) {
    co_return Result::Failed(
        "Google Sign-In Web Client ID is not configured. Set it in Project Settings > Morvik > Identity.");
  }
  if (IsPhoneBusy()) co_return Result::Failed(isBusy);
  if (running_) co_return co_await base::SharedTask<Result>(running_);
  const base::SharedTask<Result> mine = SignInAsync(token);
  running_ = mine;
  co_await base::Settled(mine);
  running_ = {};
  co_return mine.Result();
}

base::SharedTask<Result> GoogleSignInUserAuthProvider::SignInAsync(base::CancellationToken token) {
  const std::string& client = GoogleSignInAuthConfig::WebClientId;
  Log().Info(
      "[GoogleSignInUserAuthProvider] Starting auth — TokenMode={0}, WebClientIdSuffix=...{1}, RequestIdToken=true, "
      "RequestAuthCode=true, UseGameSignIn=false",
      base::NameOf(GoogleSignInAuthConfig::TokenMode),
      client.substr(client.size() - std::min<std::size_t>(client.size(), 8)));
  if (IsAuthenticated()) {
    Log().Info("[GoogleSignInUserAuthProvider] Using cached credentials.");
    co_return Result::Succeeded(*GetCachedUserAuthInfo());
  }
  Configure();
  const int clearing = clearings_;
  const auto finding = co_await base::Settled(FindUserAsync(token));
  if (finding.HasFailed()) co_return Explain(finding.Failure());
  const User user = finding.Result();
  if (user.UserId.empty()) co_return Result::Failed("Failed to retrieve user ID from Google Sign-In.");
  co_return Keep(user, clearing);
}

base::SharedTask<GoogleSignInUser> GoogleSignInUserAuthProvider::FindUserAsync(base::CancellationToken token) {
  Log().Info("[GoogleSignInUserAuthProvider] phase=silent");
  const auto silent = co_await base::Settled(PatientlyAsync(&GoogleSignIn::SignInSilently, token, "silent"));
  const auto* refusal = base::As<SignInException>(silent.Failure());
  if (refusal && (refusal->Status == Status::SIGN_IN_REQUIRED || refusal->Status == Status::CANCELED)) {
    Log().Info("[GoogleSignInUserAuthProvider] Silent sign-in unavailable ({0}), showing sign-in UI.",
               base::NameOf(refusal->Status));
  } else if (const User user = silent.Result(); !user.UserId.empty()) {
    co_return user;
  }
  Log().Info("[GoogleSignInUserAuthProvider] phase=interactive");
  isPlayerAsked = true;
  const auto asking = co_await base::Settled(PatientlyAsync(&GoogleSignIn::SignIn, token, "interactive"));
  isPlayerAsked = false;
  co_return asking.Result();
}

base::SharedTask<Result> GoogleSignInUserAuthProvider::TryRestoreSessionAsync(base::CancellationToken token) {
  token.ThrowIfCancelled();
  if (IsAuthenticated()) co_return Result::Succeeded(*GetCachedUserAuthInfo());
  if (GoogleSignInAuthConfig::WebClientId.empty()) {
    co_return Result::Failed("Google Sign-In Web Client ID is not configured.");
  }
  if (IsPhoneBusy()) co_return Result::Failed(isBusy);
  Configure();
  Log().Info("[GoogleSignInUserAuthProvider] Silent restore — phase=silent");
  const int clearing = clearings_;
  const auto silent = co_await base::Settled(PatientlyAsync(&GoogleSignIn::SignInSilently, token, "silent-restore"));
  if (const auto* error = base::As<SignInException>(silent.Failure())) {
    co_return Result::Failed(base::Format("No Google Sign-In session to restore ({0}).", base::NameOf(error->Status)));
  }
  if (silent.HasFailed()) {
    Log().Warn("[GoogleSignInUserAuthProvider] Silent restore failed: {}", base::MessageOf(silent.Failure()));
    co_return Result::Failed(noSession);
  }
  const User user = silent.Result();
  co_return user.UserId.empty() ? Result::Failed(noSession) : Keep(user, clearing);
}

Result GoogleSignInUserAuthProvider::Keep(const User& user, int clearing) {
  Log().Info("[GoogleSignInUserAuthProvider] Sign-in succeeded — hasIdToken={}, hasAuthCode={}",
             Flag(!user.IdToken.empty()), Flag(!user.AuthCode.empty()));
  const std::string& token = UsesIdTokens() ? user.IdToken : user.AuthCode;
  if (token.empty()) return Result::Failed("Failed to retrieve token from Google Sign-In.");
  if (clearing == clearings_) {
    cachedUserId_ = user.UserId;
    cachedToken_ = UsesIdTokens() ? token : "";
  }
  return Result::Succeeded({user.UserId, token});
}

// A call that never ends is given up by a later sign-in.
bool GoogleSignInUserAuthProvider::IsPhoneBusy() {
  constexpr double patience = 35;
  if (!latestCall_ || latestCall_.HasEnded()) return false;
  const double age = UnpausedTime() - callStart_;
  if (age <= patience) return true;
  latestCall_ = {};
  Log().Warn("[GoogleSignInUserAuthProvider] Cleared stale native sign-in lock after {0:.0f}s", age);
  return false;
}

base::SharedTask<GoogleSignInUser> GoogleSignInUserAuthProvider::PatientlyAsync(
    base::SharedTask<User> (GoogleSignIn::*begin)(), base::CancellationToken token, std::string phase) {
  constexpr double patience = 30, shortestWait = 0.1;
  const auto refuse = [&phase](Status status, const char* message) {
    const SignInException error(status, message);
    LogFailure(error, phase);
    return error;
  };
  base::SharedTask<User> call;  // the phone's own task, since a coroutine that waits for it might never end
  try {
    call = (phone_.get()->*begin)();
  } catch (...) {
    call = base::FailedTask<User>(std::current_exception());
  }
  latestCall_ = call;
  const double start = callStart_ = UnpausedTime();
  // Waits again for the time that the game was paused meanwhile.
  for (double left = patience; left > 0.001; left = start + patience - UnpausedTime()) {
    const double seconds = std::max(left, shortestWait);
    if (co_await base::EndsWithin(call, std::llround(seconds * 1000), token)) break;
  }
  token.ThrowIfCancelled();
  if (!call.HasEnded()) {  // may have ended by now
    Log().Warn(
        "[GoogleSignInUserAuthProvider] Sign-in timed out (phase={0}, nativeCompleted=False). Lock auto-clears after "
        "35s if native task never completes.",
        phase);
    throw refuse(Status::TIMEOUT, "Google Sign-In timed out.");
  }
  if (call.WasCancelled()) {
    Log().Warn("[GoogleSignInUserAuthProvider] Sign-in task canceled (phase={})", phase);
    throw refuse(Status::CANCELED, "Google Sign-In was cancelled.");
  }
  // The phone may have wrapped the exception.
  for (const std::exception_ptr& cause : base::EnumerateExceptions(call.Failure())) {
    const auto* error = base::As<SignInException>(cause);
    if (!error) continue;
    LogFailure(*error, phase);
    std::rethrow_exception(cause);
  }
  co_return call.Result();
}

}  // namespace sdk
