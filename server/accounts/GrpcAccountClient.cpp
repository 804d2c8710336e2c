/*
 * Sends the account calls over gRPC and turns the protobuf answers into the game's own types. Each
 * public call that takes an id, password, code or login token checks it first, fills a request and
 * hands it to SendAsync, directly or through SendLinkAsync where the answer's content is not
 * needed. SendAsync adds the session's metadata and the time limit, has LogFailure write down a
 * failure, and throws it on. The policy therefore changes the time limit and the log, but never
 * hides an error from the caller.
 */
#include "server/accounts/GrpcAccountClient.h"

#include "base/Errors.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/core/calls/RpcStatus.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/wire/accounts.pb.h"

namespace server {
namespace api = nakama::api;
using Nothing = google::protobuf::Empty;

namespace {
// gRPC addresses a call by service and method name, so these texts must match the server's
// protobuf definition letter by letter. The template arguments tie each name to its messages, so
// that a wrong request type does not compile.
constexpr const char* service = "nakama.api.AccountService";
constexpr Method<Nothing, api::Account> getAccount{service, "GetAccount"};
constexpr Method<api::MergeAccountReq, api::MergeAccountResp> mergeAccount{service, "MergeAccount"};
constexpr Method<api::DeleteAccountReq, api::DeleteAccountResp> deleteAccount{service, "DeleteAccount"};
constexpr Method<api::LinkDeviceReq, api::LinkDeviceResp> linkDevice{service, "LinkDevice"};
constexpr Method<api::LinkEmailReq, api::LinkEmailResp> linkEmail{service, "LinkEmail"};
constexpr Method<api::LinkGoogleReq, api::LinkGoogleResp> linkGoogle{service, "LinkGoogle"};
constexpr Method<api::LinkGoogleWithCodeReq, api::LinkGoogleWithCodeResp> linkGoogleWithCode{service,
                                                                                             "LinkGoogleWithCode"};
constexpr Method<api::LinkEmailRequestCodeReq, api::LinkEmailRequestCodeResp> linkEmailRequestCode{
    service, "LinkEmailRequestCode"};
constexpr Method<api::LinkEmailVerifyCodeReq, api::LinkEmailVerifyCodeResp> linkEmailVerifyCode{service,
                                                                                                "LinkEmailVerifyCode"};
constexpr Method<api::UnlinkDeviceV2Req, api::UnlinkDeviceV2Resp> unlinkDevice{service, "UnlinkDeviceV2"};
constexpr Method<api::UnlinkEmailReq, api::UnlinkEmailResp> unlinkEmail{service, "UnlinkEmail"};
constexpr Method<api::UnlinkGoogleReq, api::UnlinkGoogleResp> unlinkGoogle{service, "UnlinkGoogle"};

// A tick is 100 ns, so the integer division drops what is finer: 123,456,789 ns become 1,234,567
// ticks, and the last 89 ns are lost.
base::Date Map(const google::protobuf::Timestamp& time) {
  const int ticks = time.nanos() / 100;
  return base::Date::FromUnixSeconds(time.seconds())
      .AddSeconds(static_cast<double>(ticks) / base::Date::TicksPerSecond);
}
std::vector<std::string> Map(const google::protobuf::RepeatedPtrField<std::string>& texts) {
  return {texts.begin(), texts.end()};
}

// An unset protobuf time reads as zero seconds, which would become a date in 1970. The has_ checks
// give an empty Date instead. Unset texts simply arrive empty.
User Map(const api::User& user) {
  return {.Id = user.id(),
          .DisplayName = user.display_name(),
          .CountryCode = user.country_code(),
          .AvatarId = user.avatar_id(),
          .AvatarUrl = user.avatar_url(),
          .FrameId = user.frame_id(),
          .BadgeIds = Map(user.badge_ids()),
          .FacebookId = user.facebook_id(),
          .GoogleId = user.google_id(),
          .AppleId = user.apple_id(),
          .GameCenterId = user.gamecenter_id(),
          .CreateTime = user.has_create_time() ? Map(user.create_time()) : base::Date(),
          .UpdateTime = user.has_update_time() ? Map(user.update_time()) : base::Date(),
          .DeviceIds = Map(user.device_ids()),
          .MorvikIds = Map(user.morvik_ids())};
}

// If the answer has no user or no disable time, that field keeps the value a new Account has. Of
// each device, only the id is taken over.
Account Map(const api::Account& account) {
  Account mapped;
  if (account.has_user()) mapped.User = Map(account.user());
  mapped.Email = account.email();
  for (const auto& device : account.devices()) mapped.Devices.push_back({device.id()});
  if (account.has_disable_time()) mapped.DisableTime = Map(account.disable_time());
  return mapped;
}
}  // namespace

// ---- sending, and logging of failures ----

template <class Request, class Response>
base::FreeTask<Response> GrpcAccountClient::SendAsync(Method<Request, Response> method, Request request,
                                                      std::string name, Policy policy,
                                                      std::optional<std::string> sessionToken, Token token) {
  // Stays empty for Plain, so that CallAsync gets no limit from here.
  std::optional<double> timeout;
  if (policy != Policy::Plain) timeout = 30;  // the player waits for the link
  try {
    // The co_await must stand inside the try: if the task were handed on without waiting, its
    // failure would pass by the catch. `sessionToken` is not moved, because the catch still reads
    // it.
    co_return co_await CallAsync(method, std::move(request), GetUserMetadata(sessionToken), std::move(token), timeout);
  } catch (...) {
    // An empty token counts as no token, just like a missing one.
    LogFailure(name, policy, sessionToken && !sessionToken->empty(), std::current_exception());
    throw;
  }
}

// For calls whose answer carries nothing the caller needs: success is the absence of an exception.
// No session token is passed, so the call acts for the current session.
template <class Request, class Response>
base::FreeTask<> GrpcAccountClient::SendLinkAsync(Method<Request, Response> method, Request request, std::string name,
                                                  Policy policy, Token token) {
  co_await SendAsync(method, std::move(request), std::move(name), policy, {}, std::move(token));
}

// The first case that fits decides, so the order matters: expected refusals become warnings before
// the general cases can report them as errors. This only logs; SendAsync throws the error on
// afterwards.
void GrpcAccountClient::LogFailure(const std::string& name, Policy policy, bool hasToken,
                                   const std::exception_ptr& error) const {
  if (IsCancellation(error)) return;  // the end of the connection cancels calls, too
  const sdk::LogCategory& log = NakamaLogger::Accounts();
  // Null if the error is not an RpcError; the detail is then logged as an empty text.
  const auto* refusal = base::As<base::RpcError>(error);
  const std::string detail = refusal ? refusal->detail : "";
  // Comes before the SoftLink case, so that a Google login which belongs to another account is
  // logged as a conflict and not as a reason to try the other token mode.
  if (policy != Policy::Plain && HasStatus(error, StatusCode::AlreadyExists)) {
    return log.Warn(
        "{} returned AlreadyExists (expected for account-link conflicts; handled via the account-merge flow, not an "
        "error). Detail: {}",
        name, detail);
  }
  // Takes every other RpcError of a SoftLink call, whatever its status; such an error does not
  // reach the checks below.
  if (policy == Policy::SoftLink && refusal) {
    return log.Warn("{} failed ({}); caller may fall back to an alternate Google token mode. Detail: {}", name,
                    base::NameOf(static_cast<StatusCode>(refusal->status)), detail);
  }
  // Without a server object, the player counts as not signed in. If a token was passed or a
  // session exists, Unauthenticated is not the caller's mistake in order, and goes on to the
  // general logging below.
  const auto server = TryServer();
  if (!hasToken && HasStatus(error, StatusCode::Unauthenticated) && !(server && server->IsAuthenticated())) {
    return log.Warn("{} was called without an authenticated session; authenticate before calling it. Detail: {}", name,
                    detail);
  }
  const std::string message = name + " failed";
  // Only what TryLog does not recognise as a network failure is logged here with its exception, so
  // that the same failure is not reported twice.
  if (NetworkFailureLog::TryLog(log, error, message) == NetworkFailureLog::Outcome::NotNetwork) {
    log.Exception(error, message);
  }
}

// ---- the calls ----

base::FreeTask<Account> GrpcAccountClient::GetAccountAsync(Token token, std::optional<std::string> sessionToken) {
  co_return Map(co_await SendAsync(getAccount, {}, "GetAccountAsync", Policy::Plain, std::move(sessionToken), token));
}

// The checks run inside the coroutine, so an empty token fails the returned task before anything
// is sent. `fromAccountSessionToken` travels in the request, while `overrideToken` decides who
// makes the call.
base::FreeTask<MergeAccountResult> GrpcAccountClient::MergeAccountAsync(std::string fromAccountSessionToken,
                                                                        std::optional<std::string> overrideToken,
                                                                        Token token) {
  Require(fromAccountSessionToken, "Session token cannot be null or empty", "fromAccountSessionToken");
  api::MergeAccountReq request;
  request.set_from_account_session_token(fromAccountSessionToken);
  const auto answer =
      co_await SendAsync(mergeAccount, request, "MergeAccountAsync", Policy::Plain, std::move(overrideToken), token);
  MergeAccountResult result;
  // An answer without an account is still a success; the result then keeps its initial Account.
  if (answer.has_account()) result.Account = Map(answer.account());
  co_return result;
}

// A refusal leaves through the exception of SendLinkAsync, so the last line is reached only if the
// call ended without an error.
base::FreeTask<DeleteAccountResult> GrpcAccountClient::DeleteAccountAsync(Token token) {
  co_await SendLinkAsync(deleteAccount, {}, "DeleteAccountAsync", Policy::Plain, token);
  co_return DeleteAccountResult{.Success = true};
}

// AlreadyExists is logged as a mere warning under the Link policy, but still reaches the caller as
// an exception, who can then start a merge.
base::FreeTask<> GrpcAccountClient::LinkDeviceAsync(std::string deviceId, Token token) {
  Require(deviceId, "Device ID cannot be null or empty", "deviceId");
  api::LinkDeviceReq request;
  request.set_id(deviceId);
  co_await SendLinkAsync(linkDevice, request, "LinkDeviceAsync", Policy::Link, token);
}

base::FreeTask<> GrpcAccountClient::LinkEmailAsync(std::string email, std::string password, Token token) {
  Require(email, "Email cannot be null or empty", "email");
  Require(password, "Password cannot be null or empty", "password");
  api::LinkEmailReq request;
  request.set_email(email);
  request.set_password(password);
  co_await SendLinkAsync(linkEmail, request, "LinkEmailAsync", Policy::Link, token);
}

// The error for an empty text names the argument "token", not `googleToken`. SoftLink keeps a
// refusal at warning level, and the exception tells the caller to try LinkGoogleWithCodeAsync or
// give up.
base::FreeTask<> GrpcAccountClient::LinkGoogleAsync(std::string googleToken, Token token) {
  Require(googleToken, "Token cannot be null or empty", "token");
  api::LinkGoogleReq request;
  request.set_token(googleToken);
  co_await SendLinkAsync(linkGoogle, request, "LinkGoogleAsync", Policy::SoftLink, token);
}

base::FreeTask<> GrpcAccountClient::LinkGoogleWithCodeAsync(std::string code, Token token) {
  Require(code, "Code cannot be null or empty", "code");
  api::LinkGoogleWithCodeReq request;
  request.set_code(code);
  co_await SendLinkAsync(linkGoogleWithCode, request, "LinkGoogleWithCodeAsync", Policy::SoftLink, token);
}

// Sends only the address. This client remembers nothing between the two steps, so
// LinkEmailVerifyCodeAsync must be given the same address again, together with the code.
base::FreeTask<> GrpcAccountClient::LinkEmailRequestCodeAsync(std::string email, Token token) {
  Require(email, "Email cannot be null or empty", "email");
  api::LinkEmailRequestCodeReq request;
  request.set_email(email);
  co_await SendLinkAsync(linkEmailRequestCode, request, "LinkEmailRequestCodeAsync", Policy::Link, token);
}

base::FreeTask<> GrpcAccountClient::LinkEmailVerifyCodeAsync(std::string email, std::string code, Token token) {
  Require(email, "Email cannot be null or empty", "email");
  Require(code, "Code cannot be null or empty", "code");
  api::LinkEmailVerifyCodeReq request;
  request.set_email(email);
  request.set_code(code);
  co_await SendLinkAsync(linkEmailVerifyCode, request, "LinkEmailVerifyCodeAsync", Policy::Link, token);
}

// A refusal that the server puts into the answer's status is returned and not logged; only a
// failed call throws.
base::FreeTask<UnlinkDeviceResult> GrpcAccountClient::UnlinkDeviceAsync(std::string deviceId, bool force, Token token) {
  Require(deviceId, "Device ID cannot be null or empty", "deviceId");
  api::UnlinkDeviceV2Req request;
  request.set_id(deviceId);
  request.set_force(force);
  const auto answer = co_await SendAsync(unlinkDevice, request, "UnlinkDeviceAsync", Policy::Plain, {}, token);
  // The cast needs UnlinkDeviceStatus to use the same numbers as the wire. Protobuf can deliver
  // numbers this build does not know, so anything outside 1 to 3 becomes Failure: 2 is cast as it
  // is, 0 or 7 is not.
  const int status = answer.status();
  co_return UnlinkDeviceResult{status >= 1 && status <= 3 ? static_cast<UnlinkDeviceStatus>(status)
                                                          : UnlinkDeviceStatus::Failure};
}

// The request is empty, since the session alone tells the server whose address to remove. The Link
// policy gives the call the time limit for a waiting player.
base::FreeTask<> GrpcAccountClient::UnlinkEmailAsync(Token token) {
  co_await SendLinkAsync(unlinkEmail, {}, "UnlinkEmailAsync", Policy::Link, token);
}
base::FreeTask<> GrpcAccountClient::UnlinkGoogleAsync(Token token) {
  co_await SendLinkAsync(unlinkGoogle, {}, "UnlinkGoogleAsync", Policy::Link, token);
}

}  // namespace server
