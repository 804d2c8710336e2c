/*
 * Plays the account side of a Nakama server in memory: logins, session refreshes, account reads,
 * links, unlinks, deletion and merges. The constructor registers handlers on the StandInServer,
 * and they work on shared maps of players, device owners and refresh tokens. A login finds or
 * creates a user id, and Open turns it into a session whose token the server is told to accept;
 * account calls then name their player through the caller's user id. mutex_ guards the maps:
 * helpers such as Open, OwnerOf, Find, Merge and Forget expect it to be held, while Link and
 * UnlinkDevice take it themselves.
 */
#include "tests/server/support/StandInAccounts.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Record.h"
#include "base/Text.h"
#include "base/Time.h"
#include "sdk/core/Crypto.h"
#include "server/wire/accounts.pb.h"
#include "server/wire/nakama.pb.h"
#include "server/wire/updatecheck.pb.h"

namespace api = nakama::api;
using google::protobuf::Empty;
using server::StatusCode;

namespace {
// The number keeps two tokens apart that are made for the same user within the same second. The
// last part is a plain word and no signature, so a reader can take the claims from the token but
// cannot verify it.
std::string Token(const std::string& userId, int seconds, int number) {
  const std::int64_t end = base::Date::UtcNow().UnixSeconds() + seconds;
  std::string payload = sdk::Crypto::ToBase64(base::Format(R"({{"uid":"{}","exp":{},"n":{}}})", userId, end, number));
  // A JWT segment uses the URL alphabet without padding, so the standard base64 text is changed
  // here. GoogleIdOf does the reverse.
  std::erase(payload, '=');
  std::ranges::replace(payload, '+', '-');
  std::ranges::replace(payload, '/', '_');
  return "e30." + payload + ".stand-in";
}

// Returns the Google account of a credential. A text that is not a credential counts as the account id itself.
std::string GoogleIdOf(const std::string& credential) {
  // Without a dot, find returns npos, and npos + 1 wraps to 0, which the next line tests. For
  // "a.bcd.e" start is 2 and end is 5, so the claims are "bcd".
  const std::size_t start = credential.find('.') + 1, end = credential.find('.', start);
  if (start == 0 || end == std::string::npos) return credential;
  std::string claims = credential.substr(start, end - start);
  std::ranges::replace(claims, '-', '+');
  std::ranges::replace(claims, '_', '/');
  // Restores the padding to a multiple of four: 10 characters get two '=', 11 get one, and 12 get
  // none thanks to the outer % 4.
  claims.append((4 - claims.size() % 4) % 4, '=');
  // Stays the result if the claims have no "sub".
  std::string id = credential;
  for (const auto& [name, value] : base::JsonMembers(sdk::Crypto::FromBase64(claims))) {
    if (name == "sub") base::FromJsonValue(value, id);
  }
  return id;
}

// Throws, so a lock_guard in the calling handler frees mutex_ on the way out, and code after a
// failed check is not reached.
[[noreturn]] void Refuse(StatusCode code, const char* why) { throw base::RpcError(static_cast<int>(code), why); }
}  // namespace

// Needs mutex_ held, as it changes last_ and refreshTokens_. Braces evaluate from left to right,
// so with last_ at 4 the two tokens get the numbers 5 and 6. Earlier refresh tokens of the user
// stay in the map.
StandInAccounts::Tokens StandInAccounts::NewSession(const std::string& userId) {
  const Tokens tokens{Token(userId, sessionSeconds, ++last_), Token(userId, refreshSeconds, ++last_)};
  refreshTokens_[tokens.refreshToken] = userId;
  server_->Accept(tokens.token, userId);
  return tokens;
}

// The handlers capture this, so the object must outlive every call that the server passes to them.
StandInAccounts::StandInAccounts(std::shared_ptr<StandInServer> server) : server_(std::move(server)) {
  const auto open = [this](const std::string& userId) { return Open(userId); };
  server_->On<Empty, api::EchoResponse>("nakama.api.Nakama/Echo",
                                        [](const auto&, auto&) { return api::EchoResponse(); });
  server_->On<api::OnSessionInitReq, api::OnSessionInitResp>(
      "nakama.api.Nakama/OnSessionInit", [](const auto&, auto&) { return api::OnSessionInitResp(); });
  server_->On<api::AuthenticateDeviceRequest, api::Session>(
      "nakama.api.Nakama/AuthenticateDevice", [this, open](const api::AuthenticateDeviceRequest& request, auto&) {
        const std::lock_guard lock(mutex_);
        // A set onlyPlayer_ wins over the device id, and the device is not recorded.
        if (!onlyPlayer_.empty()) return open(onlyPlayer_);
        // A new device inherits the account of a known previous device, or else takes the
        // preferred id. OwnerOfDevice ignores both if the device already has an owner.
        const auto previous = devices_.find(request.previous_device_id());
        return open(OwnerOfDevice(request.account().id(),
                                  previous == devices_.end() ? request.preferred_id() : previous->second));
      });
  server_->On<api::SessionRefreshRequest, api::Session>(
      "nakama.api.Nakama/SessionRefresh", [this, open](const api::SessionRefreshRequest& request, auto&) {
        const std::lock_guard lock(mutex_);
        // The map alone decides whether a refresh token is good; the end time inside the token is
        // not read.
        const auto found = refreshTokens_.find(request.token());
        if (found == refreshTokens_.end()) Refuse(StatusCode::Unauthenticated, "the refresh token has ended");
        // Must be a copy, because the erase below destroys the string in the map.
        const std::string userId = found->second;
        if (takesRefreshTokensOnce) refreshTokens_.erase(found);
        return open(userId);
      });
  AddOtherLogins();
  AddLinks();
  server_->On<api::UpdateCheckRequest, api::UpdateCheckResponse>(
      "nakama.api.UpdateCheck/UpdateCheck", [this](const auto&, auto&) {
        api::UpdateCheckResponse answer;
        // The cast goes by number, so update must hold a value of the protobuf enum.
        answer.set_action(static_cast<api::UpdateCheckAction>(update.load()));
        answer.set_update_url("https://update.example");
        return answer;
      });
  server_->On<Empty, google::protobuf::StringValue>("nakama.api.Nakama/Version", [this](const auto&, auto&) {
    google::protobuf::StringValue answer;
    answer.set_value(version);
    return answer;
  });
  server_->On<Empty, api::Account>("nakama.api.AccountService/GetAccount", [this](const auto&, auto& caller) {
    const std::lock_guard lock(mutex_);
    // Refuses with NotFound if the account was deleted or merged away.
    const Player& player = Find(caller.userId);
    api::Account account;
    account.mutable_user()->set_id(caller.userId);
    account.mutable_user()->set_google_id(player.googleId);
    account.mutable_user()->mutable_create_time()->set_seconds(player.created);
    account.set_email(player.email);
    // The map leads from device to user, so the devices of one player take a scan of all of them.
    for (const auto& [device, userId] : devices_) {
      if (userId == caller.userId) account.add_devices()->set_id(device);
    }
    return account;
  });
}

// Each call uses up one of emptyAnswers while there are some: with 2, the next two logins or
// refreshes get a session without tokens and the third a real one. The first comparison keeps the
// counter from dropping below zero.
api::Session StandInAccounts::Open(const std::string& userId) {
  if (emptyAnswers > 0 && emptyAnswers-- > 0) return {};
  const Tokens tokens = NewSession(userId);
  api::Session session;
  session.set_token(tokens.token);
  // NewSession has stored the refresh token even when the answer leaves it out.
  if (!keepsRefreshTokens) session.set_refresh_token(tokens.refreshToken);
  session.set_user_id(userId);
  return session;
}

// Takes the recorded owner first, then the preferred id, then a new id, such as "player-7" if
// last_ was 6. Needs mutex_ held.
std::string StandInAccounts::OwnerOfDevice(const std::string& deviceId, const std::string& preferredUserId) {
  // A reference into the map, so the assignments below record the owner. An unknown device is
  // added with an empty owner, which marks it as new.
  std::string& userId = devices_[deviceId];
  if (userId.empty()) userId = preferredUserId;
  if (userId.empty()) userId = "player-" + std::to_string(++last_);
  // Creates the player if there is none and leaves an existing one as it is. Without this entry,
  // Find would refuse the new user's later calls.
  players_[userId];
  return userId;
}

// Opens a session without a call through the server. It bypasses Open, so emptyAnswers and
// keepsRefreshTokens have no effect here, and neither has onlyPlayer_.
server::Session StandInAccounts::SignIn(const std::string& deviceId) {
  const std::lock_guard lock(mutex_);
  const std::string userId = OwnerOfDevice(deviceId, "");
  const Tokens tokens = NewSession(userId);
  return {tokens.token, tokens.refreshToken, userId};
}

// Returns the player with this identity; creates one if there is none.
std::string StandInAccounts::OwnerOf(std::string Player::* identity, const std::string& value) {
  // Players are keyed by user id, so an identity takes a scan. The pointer to member lets the same
  // search serve Google ids and emails.
  const auto found = std::ranges::find_if(players_, [&](const auto& one) { return one.second.*identity == value; });
  if (found != players_.end()) return found->first;
  const std::string userId = "player-" + std::to_string(++last_);
  players_[userId].*identity = value;
  return userId;
}

// Google tokens and Google codes share one path: both go through GoogleIdOf, so a test can pass a
// plain account id as either.
void StandInAccounts::AddOtherLogins() {
  const auto google = [this](const std::string& token) {
    const std::lock_guard lock(mutex_);
    return Open(OwnerOf(&Player::googleId, GoogleIdOf(token)));
  };
  server_->On<api::AuthenticateGoogleRequest, api::Session>(
      "nakama.api.Nakama/AuthenticateGoogle",
      [google](const auto& request, auto&) { return google(request.account().token()); });
  server_->On<api::AuthenticateGoogleWithCodeRequest, api::Session>(
      "nakama.api.Nakama/AuthenticateGoogleWithCode",
      [google](const auto& request, auto&) { return google(request.code()); });
  server_->On<api::AuthenticateEmailRequest, api::Session>(
      "nakama.api.Nakama/AuthenticateEmail", [this](const auto& request, auto&) {
        const std::lock_guard lock(mutex_);
        const std::string userId = OwnerOf(&Player::email, request.account().email());
        // OwnerOf has made sure that the player exists. A password is compared only if the player
        // has one, which LinkEmail or Merge can set.
        const std::string& password = players_[userId].password;
        if (!password.empty() && password != request.account().password()) {
          Refuse(StatusCode::Unauthenticated, "wrong password");
        }
        return Open(userId);
      });
  server_->On<api::AuthenticateEmailRequestCodeRequest, Empty>("nakama.api.Nakama/AuthenticateEmailRequestCode",
                                                               [](const auto&, auto&) { return Empty(); });
  server_->On<api::AuthenticateEmailVerifyCodeRequest, api::Session>(
      "nakama.api.Nakama/AuthenticateEmailVerifyCode", [this](const auto& request, auto&) {
        // Compares with the fixed emailCode, as the request for a code leaves no state behind.
        if (request.code() != emailCode) Refuse(StatusCode::InvalidArgument, "wrong code");
        const std::lock_guard lock(mutex_);
        return Open(OwnerOf(&Player::email, request.email()));
      });
}

// Sets one identity of a player, or clears it if the value is empty. It locks mutex_, so it must
// not be called with the lock held.
void StandInAccounts::Link(const std::string& userId, std::string Player::* identity, const std::string& value) {
  const std::lock_guard lock(mutex_);
  for (const auto& [other, player] : players_) {
    // Players may share a password, many have an empty identity, and a player may link his own
    // value again. Only a value that another player holds is refused.
    const bool isTaken = identity != &Player::password && !value.empty() && other != userId;
    if (isTaken && player.*identity == value) Refuse(StatusCode::AlreadyExists, "it leads to another account");
  }
  // Comes after the scan, so a refused link changes nothing.
  Find(userId).*identity = value;
}

// Unlike players_[userId], this does not bring a removed account back. The reference is good until
// the player is erased, so keep mutex_ held while using it.
StandInAccounts::Player& StandInAccounts::Find(const std::string& userId) {
  const auto found = players_.find(userId);
  if (found == players_.end()) Refuse(StatusCode::NotFound, "no such account");
  return found->second;
}

void StandInAccounts::AddLinks() {
  const std::string service = "nakama.api.AccountService/";
  server_->On<api::LinkGoogleReq, api::LinkGoogleResp>(
      service + "LinkGoogle", [this](const auto& request, auto& caller) {
        Link(caller.userId, &Player::googleId, GoogleIdOf(request.token()));
        return api::LinkGoogleResp();
      });
  server_->On<api::LinkGoogleWithCodeReq, api::LinkGoogleWithCodeResp>(
      service + "LinkGoogleWithCode", [this](const auto& request, auto& caller) {
        Link(caller.userId, &Player::googleId, GoogleIdOf(request.code()));
        return api::LinkGoogleWithCodeResp();
      });
  server_->On<api::LinkEmailReq, api::LinkEmailResp>(service + "LinkEmail", [this](const auto& request, auto& caller) {
    // The email goes first: if it belongs to another account, Link throws and the password stays
    // as it was.
    Link(caller.userId, &Player::email, request.email());
    Link(caller.userId, &Player::password, request.password());
    return api::LinkEmailResp();
  });
  server_->On<api::LinkEmailRequestCodeReq, api::LinkEmailRequestCodeResp>(
      service + "LinkEmailRequestCode", [](const auto&, auto&) { return api::LinkEmailRequestCodeResp(); });
  server_->On<api::LinkEmailVerifyCodeReq, api::LinkEmailVerifyCodeResp>(
      service + "LinkEmailVerifyCode", [this](const auto& request, auto& caller) {
        if (request.code() != emailCode) Refuse(StatusCode::InvalidArgument, "wrong code");
        Link(caller.userId, &Player::email, request.email());
        return api::LinkEmailVerifyCodeResp();
      });
  server_->On<api::UnlinkGoogleReq, api::UnlinkGoogleResp>(service + "UnlinkGoogle", [this](const auto&, auto& caller) {
    Link(caller.userId, &Player::googleId, "");
    return api::UnlinkGoogleResp();
  });
  server_->On<api::UnlinkEmailReq, api::UnlinkEmailResp>(service + "UnlinkEmail", [this](const auto&, auto& caller) {
    Link(caller.userId, &Player::email, "");
    return api::UnlinkEmailResp();
  });
  server_->On<api::LinkDeviceReq, api::LinkDeviceResp>(
      service + "LinkDevice", [this](const auto& request, auto& caller) {
        const std::lock_guard lock(mutex_);
        // An unknown device gets an empty owner here and goes to the caller. Linking a device that
        // he already owns succeeds and changes nothing.
        std::string& userId = devices_[request.id()];
        if (!userId.empty() && userId != caller.userId)
          Refuse(StatusCode::AlreadyExists, "it leads to another account");
        userId = caller.userId;
        return api::LinkDeviceResp();
      });
  server_->On<api::UnlinkDeviceV2Req, api::UnlinkDeviceV2Resp>(
      service + "UnlinkDeviceV2", [this](const auto& request, auto& caller) {
        api::UnlinkDeviceV2Resp answer;
        // The cast goes by number, so server::UnlinkDeviceStatus and the protobuf enum must keep
        // the same values.
        answer.set_status(static_cast<api::UnlinkDeviceV2Resp::UnlinkDeviceV2Status>(
            UnlinkDevice(caller.userId, request.id(), request.force())));
        return answer;
      });
  server_->On<api::DeleteAccountReq, api::DeleteAccountResp>(
      service + "DeleteAccount", [this](const auto&, auto& caller) {
        const std::lock_guard lock(mutex_);
        // Called for its check alone: a missing account is refused before anything is removed.
        Find(caller.userId);
        // Forget leaves devices_ alone, so the devices are freed here. Otherwise their next login
        // would open the deleted user id again.
        std::erase_if(devices_, [&](const auto& one) { return one.second == caller.userId; });
        Forget(caller.userId, "account deleted");
        return api::DeleteAccountResp();
      });
  server_->On<api::MergeAccountReq, api::MergeAccountResp>(
      service + "MergeAccount", [this](const auto& request, auto& caller) {
        // The account of this token is the one that goes; the caller's account stays.
        const std::string from = server_->UserOf(request.from_account_session_token());
        if (from.empty()) Refuse(StatusCode::InvalidArgument, "the other session has ended");
        // Merging an account into itself would end in Forget and remove it.
        if (from == caller.userId) Refuse(StatusCode::InvalidArgument, "both sessions are of the same account");
        const std::lock_guard lock(mutex_);
        Merge(from, caller.userId);
        api::MergeAccountResp answer;
        answer.mutable_account()->mutable_user()->set_id(caller.userId);
        return answer;
      });
}

// A device of another player gives the same status as an unknown one.
server::UnlinkDeviceStatus StandInAccounts::UnlinkDevice(const std::string& userId, const std::string& deviceId,
                                                         bool force) {
  const std::lock_guard lock(mutex_);
  const auto found = devices_.find(deviceId);
  if (found == devices_.end() || found->second != userId) return server::UnlinkDeviceStatus::FailureIdNotFound;
  const Player& player = Find(userId);
  const auto isHis = [&](const auto& one) { return one.second == userId; };
  // The device is known to be his, so a count of 1 means this very device. With a linked email, a
  // Google id or a second device, the result is false and no force is needed.
  const bool isOnlyWay = player.email.empty() && player.googleId.empty() && std::ranges::count_if(devices_, isHis) == 1;
  if (isOnlyWay && !force) return server::UnlinkDeviceStatus::FailureOnlyLoginMethod;
  devices_.erase(found);
  return server::UnlinkDeviceStatus::Success;
}

// All logins of `from` lead to `into` from now on.
void StandInAccounts::Merge(const std::string& from, const std::string& into) {
  // Both accounts are looked up before the first change, so a missing one is refused with nothing
  // altered.
  const Player gone = Find(from);
  Player& player = Find(into);
  if (player.googleId.empty()) player.googleId = gone.googleId;
  // Email and password move as a pair, so the email keeps the password that belongs to it.
  if (player.email.empty()) std::tie(player.email, player.password) = std::tie(gone.email, gone.password);
  // Must happen before the end of the merge, as Forget does not touch devices_ and they would
  // still name the erased player.
  for (auto& [device, userId] : devices_) {
    if (userId == from) userId = into;
  }
  Forget(from, "account merged into another one");
}

// Merges without a call from either player, and takes the lock that Merge expects.
void StandInAccounts::MergeElsewhere(const std::string& from, const std::string& into) {
  const std::lock_guard lock(mutex_);
  Merge(from, into);
}

// Callers hold mutex_ and deal with devices_ themselves. userId must not refer to a string inside
// players_ or refreshTokens_, because it is still read after the erases.
void StandInAccounts::Forget(const std::string& userId, const std::string& why) {
  players_.erase(userId);
  std::erase_if(refreshTokens_, [&](const auto& one) { return one.second == userId; });
  server_->EndSessions(userId, why);
}

bool StandInAccounts::Has(const std::string& userId) const {
  const std::lock_guard lock(mutex_);
  return players_.contains(userId);
}
// Uses find, so asking about an unknown device does not add it.
std::string StandInAccounts::UserOf(const std::string& deviceId) const {
  const std::lock_guard lock(mutex_);
  const auto found = devices_.find(deviceId);
  return found == devices_.end() ? "" : found->second;
}
// Throws RpcError straight to the test if the id belongs to another player or the user does not
// exist.
void StandInAccounts::LinkGoogle(const std::string& userId, const std::string& googleId) {
  Link(userId, &Player::googleId, googleId);
}
std::string StandInAccounts::UserOfGoogle(const std::string& googleId) const {
  const std::lock_guard lock(mutex_);
  const auto found = std::ranges::find_if(players_, [&](const auto& one) { return one.second.googleId == googleId; });
  return found == players_.end() ? "" : found->first;
}
std::string StandInAccounts::UserOfEmail(const std::string& email) const {
  const std::lock_guard lock(mutex_);
  const auto found = std::ranges::find_if(players_, [&](const auto& one) { return one.second.email == email; });
  return found == players_.end() ? "" : found->first;
}
// From now on AuthenticateDevice opens this player for every device id. Other logins do not look
// at onlyPlayer_, so the Google id is stored with the player for them to find. The player is
// created if missing.
void StandInAccounts::BelongToOnePlayer(const std::string& userId, const std::string& googleId) {
  const std::lock_guard lock(mutex_);
  onlyPlayer_ = userId;
  players_[userId].googleId = googleId;
}
// Later refreshes with the old tokens are refused, while players, devices and the access tokens
// known to the server stay.
void StandInAccounts::ForgetRefreshTokens() {
  const std::lock_guard lock(mutex_);
  refreshTokens_.clear();
}
