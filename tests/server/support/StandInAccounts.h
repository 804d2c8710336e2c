#pragma once
#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "base/Time.h"
#include "server/core/session/Account.h"
#include "server/core/session/Session.h"
#include "server/core/updates/UpdateCheck.h"
#include "tests/server/support/StandInServer.h"

namespace nakama::api {
class Session;
}

// The accounts of the stand-in server: devices and Google identities lead to them, sessions are real tokens that
// expire.
class StandInAccounts {
 public:
  explicit StandInAccounts(std::shared_ptr<StandInServer> server);
  ~StandInAccounts() { server_->End(); }

  int sessionSeconds = 3600, refreshSeconds = 30 * 24 * 3600;
  std::string UserOf(const std::string& deviceId) const;  // empty when it has no account
  bool Has(const std::string& userId) const;
  server::Session SignIn(const std::string& deviceId);                      // from some other client
  void LinkGoogle(const std::string& userId, const std::string& googleId);  // the same; empty unlinks
  void MergeElsewhere(const std::string& from, const std::string& into);    // the same
  std::string UserOfGoogle(const std::string& googleId) const;              // empty when it leads to nobody
  std::string UserOfEmail(const std::string& email) const;                  // the same
  std::string emailCode = "1234";
  std::string version = "v1.4100.0";
  std::atomic<server::UpdateCheckAction> update = server::UpdateCheckAction::None;
  void BelongToOnePlayer(const std::string& userId, const std::string& googleId);  // all devices, from now on
  std::atomic<int> emptyAnswers = 0;                                               // of the next sign-ins and refreshes
  std::atomic<bool> keepsRefreshTokens = false;  // an answer brings none: the former one stays good
  std::atomic<bool> takesRefreshTokensOnce = false;
  void ForgetRefreshTokens();  // the server takes none of them any more

 private:
  struct Player {
    std::string email = {}, password = {}, googleId = {};
    std::int64_t created = base::Date::UtcNow().UnixSeconds();
  };
  struct Tokens {
    std::string token, refreshToken;
  };
  Tokens NewSession(const std::string& userId);
  std::string OwnerOfDevice(const std::string& deviceId, const std::string& preferredUserId);
  nakama::api::Session Open(const std::string& userId);
  std::string OwnerOf(std::string Player::* identity, const std::string& value);
  void Link(const std::string& userId, std::string Player::* identity, const std::string& value);
  Player& Find(const std::string& userId);
  void Forget(const std::string& userId, const std::string& why);
  server::UnlinkDeviceStatus UnlinkDevice(const std::string& userId, const std::string& deviceId, bool force);
  void Merge(const std::string& from, const std::string& into);
  void AddOtherLogins();
  void AddLinks();

  const std::shared_ptr<StandInServer> server_;
  mutable std::mutex mutex_;
  std::map<std::string, std::string> devices_;  // to users
  std::map<std::string, Player> players_;
  std::map<std::string, std::string> refreshTokens_;  // to users
  std::string onlyPlayer_;
  int last_ = 0;
};
