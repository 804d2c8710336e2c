#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "base/Time.h"
#include "sdk/core/IKeychainService.h"
#include "server/core/session/Session.h"

namespace server {

// Records the owner of the tokens in the keychain. If an older build is installed again, it stores tokens without
// updating this record; then the two disagree.
class SessionOwnerRecord {
 public:
  explicit SessionOwnerRecord(std::shared_ptr<sdk::IKeychainService> keychainService);

  std::string Owner() const;  // empty if there is none
  // The player whom an older build had signed in, after this build has discarded that session. Otherwise empty.
  std::string DiscardedUserId() const;
  bool WasOverwrittenByOlderBuild(const std::string& storedUserId) const;
  void BeginSave(const std::string& userId);     // call before the tokens are written
  void CompleteSave(const std::string& userId);  // call after the tokens were written
  // Later saves for this player leave the record unchanged. An empty id, or a save for another player, ends this.
  void Hold(const std::string& userId);
  bool IsHeld(const std::string& userId) const;
  void MarkDiscarded(const std::string& userId);
  void ClearDiscarded();
  void RestoreOwner(const std::string& userId);
  void Clear();

 private:
  void Set(const char* key, const std::string& value);
  const std::shared_ptr<sdk::IKeychainService> keychain_;
  mutable std::mutex mutex_;  // sessions are renewed on any thread
  std::string heldFor_;
};

// Keeps the session's tokens in the keychain between launches. Owned by NakamaSessionRecoveryCoordinator. Only the
// coordinator may call Save, Renew and Clear; it holds its own mutex during these calls.
class NakamaSessionTokenStore {
 public:
  explicit NakamaSessionTokenStore(std::shared_ptr<sdk::IKeychainService> keychainService);
  SessionOwnerRecord& Owner() { return owner_; }
  base::SharedTask<> WaitForReadyAsync(base::CancellationToken token, int timeoutSeconds) const;

  std::string ReadToken() const;
  std::string ReadRefreshToken() const;
  // False if the tokens cannot be written. Tokens of another player are then deleted, since they would sign that player
  // in.
  bool Save(const std::string& token, const std::string& refreshToken);
  // Like Save, for a session that was created with the stored refresh token. The record of the owner stays unchanged.
  bool Renew(const Session& session);
  // False if the keychain still has the tokens. This launch ignores them, but the next one would not.
  bool Clear();  // also deletes the owner; for sign-outs
  // Deletes the tokens, for example of an expired session, but keeps the record of their owner. If an older build signs
  // in before this build runs again, the record shows that.
  bool DiscardTokensKeepOwner();

 private:
  std::string Read(const char* key) const;
  bool Write(const std::string& token, const std::string& refreshToken);
  const std::shared_ptr<sdk::IKeychainService> keychain_;
  SessionOwnerRecord owner_;
  std::atomic<bool> areDiscarded_ = false;  // the keychain could not delete them
};

// Tells how stored tokens can still be used.
class NakamaStoredSessionEligibility {
 public:
  static constexpr double SessionRefreshSkew = 300;  // seconds for which they must still be valid
  static std::string StoredUserId(const std::string& token, const std::string& refreshToken);  // empty if unknown
  // The session if both tokens are valid for longer than the skew: the server need not be asked. Otherwise null.
  static SessionRef BuildLocallyRestorableSessionOrNull(const std::string& token, const std::string& refreshToken,
                                                        base::Date utcNow, double skewSeconds = SessionRefreshSkew);
};

// Whether the session has a player, and tokens that can be sent. They may have expired.
bool IsUsableSession(const SessionRef& session);

}  // namespace server
