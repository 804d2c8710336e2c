#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/Time.h"
#include "sdk/core/IKeychainService.h"
#include "server/core/Session.h"

namespace server {

// Whose tokens lie in the keychain, as today's builds have written them. An older build that is installed again leaves
// tokens without telling: then the two disagree.
class SessionOwnerRecord {
 public:
  explicit SessionOwnerRecord(std::shared_ptr<sdk::IKeychainService> keychain) : keychain_(std::move(keychain)) {}

  std::string Owner() const;            // empty for none
  std::string DiscardedUserId() const;  // of a session that was given up for the owner's
  bool WasOverwrittenByOlderBuild(const std::string& storedUserId) const;
  void BeginSave(const std::string& userId);
  void CompleteSave(const std::string& userId);
  void Hold(const std::string& userId) { heldFor_ = userId; }  // saves for him leave the record alone
  void MarkDiscarded(const std::string& userId);
  void ClearDiscarded();
  void RestoreOwner(const std::string& userId);
  void Clear();

 private:
  void Set(const char* key, const std::string& value);
  const std::shared_ptr<sdk::IKeychainService> keychain_;
  std::string heldFor_;
};

// Keeps the session's tokens in the keychain between launches. Called with the session's lock held.
class NakamaSessionTokenStore {
 public:
  explicit NakamaSessionTokenStore(std::shared_ptr<sdk::IKeychainService> keychainService);
  SessionOwnerRecord& Owner() { return owner_; }

  std::string ReadToken() const;
  std::string ReadRefreshToken() const;
  // Tokens that cannot be written are removed: half of a pair would sign in somebody else.
  void Save(const std::string& token, const std::string& refreshToken);
  void Clear();  // also who owned them
  void DiscardTokensKeepOwner();

  static std::string StoredUserId(const std::string& token, const std::string& refreshToken);  // empty for nobody
  // The stored session, when both tokens are good for longer than the margin; else none.
  static SessionRef BuildLocallyRestorableSession(const std::string& token, const std::string& refreshToken,
                                                  base::Date utcNow, double marginSeconds);

 private:
  const std::shared_ptr<sdk::IKeychainService> keychain_;
  SessionOwnerRecord owner_;
};

bool IsUsableSession(const SessionRef& session);  // it has a token and a player

}  // namespace server
