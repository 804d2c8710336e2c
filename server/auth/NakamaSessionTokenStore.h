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

// Whose tokens lie in the keychain, as today's builds have written them. An older build that is installed again leaves
// tokens without telling: then the two disagree.
class SessionOwnerRecord {
 public:
  explicit SessionOwnerRecord(std::shared_ptr<sdk::IKeychainService> keychainService);

  std::string Owner() const;            // empty for none
  std::string DiscardedUserId() const;  // of a session that was given up for the owner's
  bool WasOverwrittenByOlderBuild(const std::string& storedUserId) const;
  void BeginSave(const std::string& userId);
  void CompleteSave(const std::string& userId);
  void Hold(const std::string& userId);  // saves for him leave the record alone; empty for nobody
  bool IsHeld(const std::string& userId) const;
  void MarkDiscarded(const std::string& userId);
  void ClearDiscarded();
  void RestoreOwner(const std::string& userId);
  void Clear();

 private:
  void Set(const char* key, const std::string& value);
  const std::shared_ptr<sdk::IKeychainService> keychain_;
  mutable std::mutex mutex_;  // a session is renewed on any thread
  std::string heldFor_;
};

// Keeps the session's tokens in the keychain between launches. Called with the session's lock held.
class NakamaSessionTokenStore {
 public:
  explicit NakamaSessionTokenStore(std::shared_ptr<sdk::IKeychainService> keychainService);
  SessionOwnerRecord& Owner() { return owner_; }
  base::SharedTask<> WaitForReadyAsync(base::CancellationToken token, int timeoutSeconds) const;

  std::string ReadToken() const;
  std::string ReadRefreshToken() const;
  // False when they cannot be written. Then nothing stays there of another player, who would be signed in by it.
  bool Save(const std::string& token, const std::string& refreshToken);
  // The same for a session that came for the stored refresh token; whose they are stays noted as it is.
  bool Renew(const Session& session);
  // False when the keychain keeps the tokens nevertheless. This launch reads them no more, but the next one would.
  bool Clear();                   // also who owned them: for a player who leaves
  bool DiscardTokensKeepOwner();  // for a session that has ended: an older build may come before he is back

 private:
  std::string Read(const char* key) const;
  bool Write(const std::string& token, const std::string& refreshToken);
  const std::shared_ptr<sdk::IKeychainService> keychain_;
  SessionOwnerRecord owner_;
  std::atomic<bool> areDiscarded_ = false;  // but the keychain has kept them
};

// What stored tokens are still good for.
class NakamaStoredSessionEligibility {
 public:
  static constexpr double SessionRefreshSkew = 300;  // seconds that they must be good for yet
  static std::string StoredUserId(const std::string& token, const std::string& refreshToken);  // empty for nobody
  // The session, when both tokens are good for longer than the skew: then the server need not be asked. Else none.
  static SessionRef BuildLocallyRestorableSessionOrNull(const std::string& token, const std::string& refreshToken,
                                                        base::Date utcNow, double skewSeconds = SessionRefreshSkew);
};

bool IsUsableSession(const SessionRef& session);  // it has a token and a player

}  // namespace server
