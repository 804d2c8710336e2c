#include "tests/server/support/StandInAccounts.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Text.h"
#include "base/Time.h"
#include "sdk/core/Crypto.h"
#include "server/wire/accounts.pb.h"
#include "server/wire/nakama.pb.h"

namespace api = nakama::api;
using google::protobuf::Empty;
using server::StatusCode;

namespace {
std::string Token(const std::string& userId, int seconds, int number) {
  const std::int64_t end = base::Date::UtcNow().UnixSeconds() + seconds;
  std::string payload = sdk::Crypto::ToBase64(base::Format(R"({{"uid":"{}","exp":{},"n":{}}})", userId, end, number));
  std::erase(payload, '=');
  std::ranges::replace(payload, '+', '-');
  std::ranges::replace(payload, '/', '_');
  return "e30." + payload + ".stand-in";
}
[[noreturn]] void Refuse(StatusCode code, const char* why) { throw base::RpcError(static_cast<int>(code), why); }
}  // namespace

StandInAccounts::Tokens StandInAccounts::NewSession(const std::string& userId) {
  const Tokens tokens{Token(userId, sessionSeconds, ++last_), Token(userId, refreshSeconds, ++last_)};
  refreshTokens_[tokens.refreshToken] = userId;
  server_->Accept(tokens.token, userId);
  return tokens;
}

StandInAccounts::StandInAccounts(std::shared_ptr<StandInServer> server) : server_(std::move(server)) {
  const auto open = [this](const std::string& userId) {
    const Tokens tokens = NewSession(userId);
    api::Session session;
    session.set_token(tokens.token);
    session.set_refresh_token(tokens.refreshToken);
    session.set_user_id(userId);
    return session;
  };
  server_->On<Empty, api::EchoResponse>("nakama.api.Nakama/Echo",
                                        [](const auto&, auto&) { return api::EchoResponse(); });
  server_->On<api::OnSessionInitReq, api::OnSessionInitResp>(
      "nakama.api.Nakama/OnSessionInit", [](const auto&, auto&) { return api::OnSessionInitResp(); });
  server_->On<api::AuthenticateDeviceRequest, api::Session>(
      "nakama.api.Nakama/AuthenticateDevice", [this, open](const api::AuthenticateDeviceRequest& request, auto&) {
        const std::lock_guard lock(mutex_);
        std::string& userId = devices_[request.account().id()];
        if (userId.empty()) userId = request.preferred_id();
        players_[userId];
        return open(userId);
      });
  server_->On<api::SessionRefreshRequest, api::Session>(
      "nakama.api.Nakama/SessionRefresh", [this, open](const api::SessionRefreshRequest& request, auto&) {
        const std::lock_guard lock(mutex_);
        const auto found = refreshTokens_.find(request.token());
        if (found == refreshTokens_.end()) Refuse(StatusCode::Unauthenticated, "the refresh token has ended");
        return open(found->second);
      });
  server_->On<Empty, api::Account>("nakama.api.AccountService/GetAccount", [this](const auto&, auto& caller) {
    const std::lock_guard lock(mutex_);
    api::Account account;
    account.mutable_user()->set_id(caller.userId);
    account.mutable_user()->set_google_id(players_[caller.userId].googleId);
    for (const auto& [device, userId] : devices_) {
      if (userId == caller.userId) account.add_devices()->set_id(device);
    }
    return account;
  });
}

std::string StandInAccounts::UserOf(const std::string& deviceId) const {
  const std::lock_guard lock(mutex_);
  const auto found = devices_.find(deviceId);
  return found == devices_.end() ? "" : found->second;
}
void StandInAccounts::ForgetRefreshTokens() {
  const std::lock_guard lock(mutex_);
  refreshTokens_.clear();
}
