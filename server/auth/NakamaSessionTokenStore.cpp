/*
 * Keeps the session's two tokens in the keychain, with a record of the player who owns them. A
 * save first notes the player as next owner, then writes the tokens, and only then makes the
 * player the owner, so an interrupted save can be recognized later. If tokens cannot be deleted,
 * reads answer as if they were gone until a later write succeeds. The functions at the end need no
 * keychain: they take the player from the tokens' claims and decide whether tokens are fit for a
 * session.
 */
#include "server/auth/NakamaSessionTokenStore.h"

#include <algorithm>

#include "base/Errors.h"
#include "sdk/identity/JwtTokenExpiry.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
namespace {
constexpr const char* tokenKey = "nakama.token";
constexpr const char* refreshTokenKey = "nakama.refresh_token";
constexpr const char* createdAtKey = "nakama.token_created_at";
constexpr const char* ownerKey = "nakama.session_owner";
constexpr const char* nextOwnerKey = "nakama.session_owner_next";
constexpr const char* rolledBackKey = "nakama.rolled_back_from";

// The server does not answer damaged tokens like rejected ones, so they are never sent.
bool IsSendable(const std::string& token) {
  // Accepts printable ASCII, from space to tilde. An empty token passes as well, so callers that
  // need one must test for that themselves.
  return std::ranges::all_of(token, [](char c) { return c >= ' ' && c <= '~'; });
}
}  // namespace

// ---- the owner ----

SessionOwnerRecord::SessionOwnerRecord(std::shared_ptr<sdk::IKeychainService> keychainService)
    : keychain_(base::Given(std::move(keychainService), "keychainService")) {}

void SessionOwnerRecord::Set(const char* key, const std::string& value) {
  value.empty() ? keychain_->DeleteKey(key) : keychain_->SetString(key, value);
}
std::string SessionOwnerRecord::Owner() const { return keychain_->GetString(ownerKey); }
std::string SessionOwnerRecord::DiscardedUserId() const { return keychain_->GetString(rolledBackKey); }

// Example: the owner is A and the stored tokens are B's. If the next owner is B, a save was
// interrupted before CompleteSave, and the result is false. If the next owner is A too, the tokens
// were written without this record, and the result is true.
bool SessionOwnerRecord::WasOverwrittenByOlderBuild(const std::string& storedUserId) const {
  const std::string owner = Owner();
  return !owner.empty() && !storedUserId.empty() && owner != storedUserId &&
         keychain_->GetString(nextOwnerKey) != storedUserId;
}

// An empty id lifts the hold, as IsHeld does not match empty ids. The hold is kept only in memory
// and ends with the process.
void SessionOwnerRecord::Hold(const std::string& userId) {
  const std::lock_guard lock(mutex_);
  heldFor_ = userId;
}
bool SessionOwnerRecord::IsHeld(const std::string& userId) const {
  const std::lock_guard lock(mutex_);
  return !userId.empty() && userId == heldFor_;
}

void SessionOwnerRecord::BeginSave(const std::string& userId) {
  if (IsHeld(userId)) return;
  // Tokens of another player are about to be saved, so the question about the held one no longer
  // matters.
  Hold("");
  Set(nextOwnerKey, userId);
}
void SessionOwnerRecord::CompleteSave(const std::string& userId) {
  if (IsHeld(userId)) return;
  Set(ownerKey, userId);
  ClearDiscarded();
}
void SessionOwnerRecord::MarkDiscarded(const std::string& userId) { Set(rolledBackKey, userId); }
void SessionOwnerRecord::ClearDiscarded() { Set(rolledBackKey, ""); }
void SessionOwnerRecord::RestoreOwner(const std::string& userId) { Set(ownerKey, userId); }
void SessionOwnerRecord::Clear() {
  Hold("");
  for (const char* key : {ownerKey, nextOwnerKey, rolledBackKey}) Set(key, "");
}

// ---- the tokens ----

NakamaSessionTokenStore::NakamaSessionTokenStore(std::shared_ptr<sdk::IKeychainService> keychainService)
    : keychain_(std::move(keychainService)), owner_(keychain_) {}

base::SharedTask<> NakamaSessionTokenStore::WaitForReadyAsync(base::CancellationToken token, int timeoutSeconds) const {
  return keychain_->WaitForReady(timeoutSeconds, std::move(token));
}

std::string NakamaSessionTokenStore::Read(const char* key) const {
  const std::string token = areDiscarded_ ? "" : keychain_->GetString(key);
  return IsSendable(token) ? token : "";
}
std::string NakamaSessionTokenStore::ReadToken() const { return Read(tokenKey); }
std::string NakamaSessionTokenStore::ReadRefreshToken() const { return Read(refreshTokenKey); }

bool NakamaSessionTokenStore::Save(const std::string& token, const std::string& refreshToken) {
  if (token.empty() && refreshToken.empty()) {
    // If there is no room for the empty texts, the former player's tokens must still be deleted.
    if (!keychain_->SetString(refreshTokenKey, "") || !keychain_->SetString(tokenKey, "")) DiscardTokensKeepOwner();
    keychain_->DeleteKey(createdAtKey);
    owner_.Clear();
    return true;
  }
  const std::string userId = NakamaStoredSessionEligibility::StoredUserId(token, refreshToken);
  owner_.BeginSave(userId);
  if (!Write(token, refreshToken)) {
    NakamaLogger::Auth().Warn(
        "The session's tokens could not be stored. If the game restarts before they are stored, the player may have to "
        "sign in again.");
    const auto isOfThisPlayer = [&](const std::string& left) {
      return !left.empty() && NakamaStoredSessionEligibility::StoredUserId(left, "") == userId;
    };
    // A failed write may leave the old pair, or a new refresh token beside an old auth token. The
    // pair stays only if both belong to this player. If the refresh token is B's and the auth
    // token still A's, both go, so that the next launch does not restore A.
    if (!isOfThisPlayer(ReadToken()) || !isOfThisPlayer(ReadRefreshToken())) DiscardTokensKeepOwner();
    return false;
  }
  owner_.CompleteSave(userId);
  return true;
}

// Leaves the owner record untouched, so it suits only new tokens of the player already recorded.
bool NakamaSessionTokenStore::Renew(const Session& session) { return Write(session.Token, session.RefreshToken); }

bool NakamaSessionTokenStore::Write(const std::string& token, const std::string& refreshToken) {
  // The refresh token goes first: if the second write fails, the token needed for the next renewal
  // is stored already, while the old one may be used up.
  if (!keychain_->SetString(refreshTokenKey, refreshToken) || !keychain_->SetString(tokenKey, token)) return false;
  areDiscarded_ = false;
  constexpr std::int64_t utcMark = std::int64_t{1} << 62;
  keychain_->SetString(createdAtKey, std::to_string(base::Date::UtcNow().Ticks() + utcMark));
  return true;
}

bool NakamaSessionTokenStore::Clear() {
  const bool areGone = DiscardTokensKeepOwner();
  owner_.Clear();
  return areGone;
}
// Tries every key even after a failure, since `&=` does not stop early. If one remains, the flag
// stays set and Read returns empty texts.
bool NakamaSessionTokenStore::DiscardTokensKeepOwner() {
  areDiscarded_ = true;
  bool areGone = true;
  for (const char* key : {tokenKey, refreshTokenKey, createdAtKey}) areGone &= keychain_->DeleteKey(key);
  areDiscarded_ = !areGone;
  return areGone;
}

// ---- their use ----

std::string NakamaStoredSessionEligibility::StoredUserId(const std::string& token, const std::string& refreshToken) {
  // The refresh token is asked only if the auth token is empty, unreadable or names no player.
  for (const std::string& one : {token, refreshToken}) {
    const auto claims = sdk::JwtTokenExpiry::TryGetClaims(one);
    if (claims && !claims->UserId.empty()) return claims->UserId;
  }
  return "";
}

// Judges by the claims alone, without the server, which may still reject the session. Both tokens
// must be readable, but only the auth token must name the player.
SessionRef NakamaStoredSessionEligibility::BuildLocallyRestorableSessionOrNull(const std::string& token,
                                                                               const std::string& refreshToken,
                                                                               base::Date utcNow, double skewSeconds) {
  const auto claims = sdk::JwtTokenExpiry::TryGetClaims(token),
             refreshClaims = sdk::JwtTokenExpiry::TryGetClaims(refreshToken);
  if (!claims || !refreshClaims || claims->UserId.empty()) return nullptr;
  if (sdk::JwtTokenExpiry::IsExpired(*claims, utcNow, skewSeconds)) return nullptr;
  // An expired refresh token rules the session out even while the auth token is valid, because it
  // could not be renewed later.
  if (sdk::JwtTokenExpiry::IsExpired(*refreshClaims, utcNow, skewSeconds)) return nullptr;
  return std::make_shared<const Session>(token, refreshToken, claims->UserId);
}

bool IsUsableSession(const SessionRef& session) {
  // The refresh token may be empty, because IsSendable accepts empty text. A damaged one makes the
  // session unusable.
  return session && !session->Token.empty() && !session->UserId.empty() && IsSendable(session->Token) &&
         IsSendable(session->RefreshToken);
}

}  // namespace server
