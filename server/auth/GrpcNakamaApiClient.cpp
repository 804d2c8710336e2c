#include "server/auth/GrpcNakamaApiClient.h"

#include "sdk/core/PlatformUtils.h"
#include "server/core/clients/QdParamsMapper.h"
#include "server/wire/nakama.pb.h"

namespace server {
namespace api = nakama::api;
using Nothing = google::protobuf::Empty;

namespace {
constexpr const char* service = "nakama.api.Nakama";
constexpr Method<Nothing, api::EchoResponse> echo{service, "Echo"};
constexpr Method<Nothing, google::protobuf::StringValue> version{service, "Version"};
constexpr Method<api::SessionRefreshRequest, api::Session> sessionRefresh{service, "SessionRefresh"};
constexpr Method<api::OnSessionInitReq, api::OnSessionInitResp> onSessionInit{service, "OnSessionInit"};
constexpr Method<api::AuthenticateDeviceRequest, api::Session> authenticateDevice{service, "AuthenticateDevice"};
constexpr Method<api::AuthenticateEmailRequest, api::Session> authenticateEmail{service, "AuthenticateEmail"};
constexpr Method<api::AuthenticateGoogleRequest, api::Session> authenticateGoogle{service, "AuthenticateGoogle"};
constexpr Method<api::AuthenticateGoogleWithCodeRequest, api::Session> authenticateGoogleWithCode{
    service, "AuthenticateGoogleWithCode"};
constexpr Method<api::AuthenticateEmailRequestCodeRequest, Nothing> authenticateEmailRequestCode{
    service, "AuthenticateEmailRequestCode"};
constexpr Method<api::AuthenticateEmailVerifyCodeRequest, api::Session> authenticateEmailVerifyCode{
    service, "AuthenticateEmailVerifyCode"};
}  // namespace

// These calls have no session and use the game's own key.
template <class Request, class Response>
base::FreeTask<SessionRef> GrpcNakamaApiClient::SignInAsync(Method<Request, Response> method, Request request,
                                                            Token token) {
  const api::Session session = co_await CallAsync(method, std::move(request), GetServerMetadata(), std::move(token));
  co_return std::make_shared<const Session>(session.token(), session.refresh_token(), session.user_id());
}

base::FreeTask<EchoResponse> GrpcNakamaApiClient::EchoAsync(Token token) {
  const auto answer = co_await CallAsync(echo, {}, {}, std::move(token));
  co_return EchoResponse{{answer.ips().begin(), answer.ips().end()}};
}
base::FreeTask<> GrpcNakamaApiClient::WarmupAsync(Token token) { co_await EchoAsync(std::move(token)); }

base::FreeTask<std::string> GrpcNakamaApiClient::GetVersionAsync(Token token) {
  const auto answer = co_await CallAsync(version, {}, GetServerMetadata(), std::move(token));
  co_return answer.value();
}

base::FreeTask<SessionRef> GrpcNakamaApiClient::SessionRefreshAsync(std::string refreshToken, Token token) {
  Require(refreshToken, "Refresh token cannot be null or empty", "refreshToken");
  api::SessionRefreshRequest request;
  request.set_token(refreshToken);
  co_return co_await SignInAsync(sessionRefresh, request, std::move(token));
}

base::FreeTask<> GrpcNakamaApiClient::OnSessionInitAsync(Token token) {
  const QdParams params = co_await Server()->GetMTParamsAsync();
  api::OnSessionInitReq request;
  request.set_platform(sdk::PlatformUtils::PlatformString());
  request.set_install_source(sdk::PlatformUtils::InstallMode());
  request.set_version(sdk::PlatformUtils::Version());
  *request.mutable_player_context() = MapPlayerContext(params);
  co_await CallAsync(onSessionInit, request, GetUserMetadata(), std::move(token));
}

base::FreeTask<SessionRef> GrpcNakamaApiClient::AuthenticateDeviceAsync(DeviceLogin login, Token token) {
  Require(login.deviceId, "Device ID cannot be null or empty", "deviceId");
  api::AuthenticateDeviceRequest request;
  request.mutable_account()->set_id(login.deviceId);
  request.set_morvik_id(login.morvikId);
  request.set_previous_device_id(login.previousDeviceId);
  co_return co_await SignInAsync(authenticateDevice, request, std::move(token));
}

base::FreeTask<SessionRef> GrpcNakamaApiClient::AuthenticateDeviceWithPreferredIdAsync(std::string deviceId,
                                                                                       std::string morvikId,
                                                                                       std::string preferredId,
                                                                                       Token token) {
  Require(deviceId, "Device ID cannot be null or empty", "deviceId");
  api::AuthenticateDeviceRequest request;
  request.mutable_account()->set_id(deviceId);
  request.set_morvik_id(morvikId);
  request.set_preferred_id(preferredId);
  co_return co_await SignInAsync(authenticateDevice, request, std::move(token));
}

base::FreeTask<SessionRef> GrpcNakamaApiClient::AuthenticateEmailAsync(std::string email, std::string password,
                                                                       Token token) {
  Require(email, "Email cannot be null or empty", "email");
  Require(password, "Password cannot be null or empty", "password");
  api::AuthenticateEmailRequest request;
  request.mutable_account()->set_email(email);
  request.mutable_account()->set_password(password);
  co_return co_await SignInAsync(authenticateEmail, request, std::move(token));
}

base::FreeTask<SessionRef> GrpcNakamaApiClient::AuthenticateGoogleAsync(std::string googleToken, Token token) {
  Require(googleToken, "Token cannot be null or empty", "token");
  api::AuthenticateGoogleRequest request;
  request.mutable_account()->set_token(googleToken);
  co_return co_await SignInAsync(authenticateGoogle, request, std::move(token));
}

base::FreeTask<SessionRef> GrpcNakamaApiClient::AuthenticateGoogleWithCodeAsync(std::string code, Token token) {
  Require(code, "Code cannot be null or empty", "code");
  api::AuthenticateGoogleWithCodeRequest request;
  request.set_code(code);
  co_return co_await SignInAsync(authenticateGoogleWithCode, request, std::move(token));
}

base::FreeTask<> GrpcNakamaApiClient::AuthenticateEmailRequestCodeAsync(std::string email, Token token) {
  Require(email, "Email cannot be null or empty", "email");
  api::AuthenticateEmailRequestCodeRequest request;
  request.set_email(email);
  co_await CallAsync(authenticateEmailRequestCode, request, GetServerMetadata(), std::move(token));
}

base::FreeTask<SessionRef> GrpcNakamaApiClient::AuthenticateEmailVerifyCodeAsync(std::string email, std::string code,
                                                                                 Token token) {
  Require(email, "Email cannot be null or empty", "email");
  Require(code, "Code cannot be null or empty", "code");
  api::AuthenticateEmailVerifyCodeRequest request;
  request.set_email(email);
  request.set_code(code);
  co_return co_await SignInAsync(authenticateEmailVerifyCode, request, std::move(token));
}

}  // namespace server
