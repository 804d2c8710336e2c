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

// The accounts of the stand-in server. Devices and Google identities lead to accounts; sessions have real tokens that
// expire.
class StandInAccounts {
 public:
  explicit StandInAccounts(std::shared_ptr<StandInServer> server);
  ~StandInAccounts() { server_->End(); }

  int sessionSeconds = 3600, refreshSeconds = 30 * 24 * 3600;
  std::string UserOf(const std::string& deviceId) const;  // empty if the device has no account
  bool Has(const std::string& userId) const;
  server::Session SignIn(const std::string& deviceId);  // signs in like another client
  // Links like another client; an empty id unlinks.
  void LinkGoogle(const std::string& userId, const std::string& googleId);
  void MergeElsewhere(const std::string& from, const std::string& into);  // merges like another client
  std::string UserOfGoogle(const std::string& googleId) const;            // empty if no account is linked
  std::string UserOfEmail(const std::string& email) const;                // empty if no account is linked
  std::string emailCode = "1234";
  std::string version = "v1.4100.0";
  std::atomic<server::UpdateCheckAction> update = server::UpdateCheckAction::None;
  // All devices lead to this account from now on.
  void BelongToOnePlayer(const std::string& userId, const std::string& googleId);
  std::atomic<int> emptyAnswers = 0;             // how many of the next sign-ins and refreshes get an empty answer
  std::atomic<bool> keepsRefreshTokens = false;  // answers have no new refresh token; the old one stays valid
  std::atomic<bool> takesRefreshTokensOnce = false;
  void ForgetRefreshTokens();  // invalidates all refresh tokens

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
  std::map<std::string, std::string> devices_;  // user ids by device id
  std::map<std::string, Player> players_;
  std::map<std::string, std::string> refreshTokens_;  // user ids by token
  std::string onlyPlayer_;
  int last_ = 0;
};
