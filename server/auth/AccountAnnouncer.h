#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "base/MainThread.h"
#include "server/auth/NakamaSessionRecoveryCoordinator.h"
#include "server/core/INakamaApiEvents.h"
#include "server/core/session/AnnouncedAccount.h"

namespace server {

// Announces a new session: first to subscribers that prepare something for its player, then to the game. Subscribers
// get the player's scope, a token that is cancelled when the player's session ends. Thread-safe, except for the
// announcing itself.
class AccountAnnouncer : public std::enable_shared_from_this<AccountAnnouncer> {
 public:
  explicit AccountAnnouncer(std::shared_ptr<const NakamaSessionRecoveryCoordinator> sessions)
      : sessions_(std::move(sessions)) {}

  // Ends when the game knows the account. Fails if a subscriber fails. If another account has replaced this one in the
  // meantime, it ends without announcing anything, and failures do not matter.
  base::SharedTask<> NotifyPostAuthenticationAsync(bool recovered, SessionRef session);
  void CancelPostAuthScope();  // call it when another player signs in, before the game knows that player
  void Reset();                // call it when no player is signed in any more

  std::string AnnouncedUserId() const;  // the account that was announced last; empty after Reset
  std::optional<AnnouncedAccount> TryGetAnnouncedAccount() const;
  // Used by IAnnouncedAccountGate.
  std::shared_ptr<void> TryBeginDeviceIdSend(const AnnouncedAccount& expected);
  base::SharedTask<> DrainDeviceIdSendsAsync(std::int64_t milliseconds);

  base::SharedEvent<INakamaApiEvents::OnPostAuthenticationDelegate> OnPostAuthentication{"OnPostAuthentication"};
  using OnAccountChangedDelegate = void(const std::string& previousUserId, const std::string& newUserId);
  base::SharedEvent<OnAccountChangedDelegate> OnAccountChanged{"OnAccountChanged"};
  // Called on the main thread, before OnAuthenticationCompleted.
  std::function<void(const std::string& userId)> OnAccountAnnounced;
  base::SharedEvent<INakamaApiEvents::OnAuthenticationCompletedDelegate> OnAuthenticationCompleted{
      "OnAuthenticationCompleted"};
  std::int64_t PostAuthWatchdogMs = 30000;  // subscribers that take longer are named in the log; 0: no limit

 private:
  using Token = base::CancellationToken;
  struct DeviceIdSends;
  struct Scope {
    std::string userId;
    base::CancellationSource end;
  };
  // Logs slow and failed subscribers on the main thread.
  base::SharedTask<> WatchPostAuthenticationTaskAsync(base::SharedTask<> task, std::string subscriber,
                                                      std::string userId) const;
  void Announce(const std::string& userId, bool recovered, const Token& scope);
  void RunAccountAnnouncedHook(const std::string& userId) const;
  Token StartPostAuthScope(const std::string& userId);
  static void CancelScope(const std::optional<Scope>& scope);
  std::optional<AnnouncedAccount> FindAnnouncedAccount() const;

  const std::shared_ptr<const NakamaSessionRecoveryCoordinator> sessions_;
  const base::MainThread* const mainThread_ = base::MainThread::Current();
  mutable std::mutex mutex_;  // guards the rest
  std::string announcedUserId_;
  std::optional<Scope> scope_;
  std::weak_ptr<DeviceIdSends> deviceIdSends_;
};

}  // namespace server
