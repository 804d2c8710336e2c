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

// Tells of a new session: first those who prepare something for its player, then the game. Whatever is begun for him
// ends with his scope. From any thread, except for the announcing itself.
class AccountAnnouncer : public std::enable_shared_from_this<AccountAnnouncer> {
 public:
  explicit AccountAnnouncer(std::shared_ptr<const NakamaSessionRecoveryCoordinator> sessions)
      : sessions_(std::move(sessions)) {}

  // Ends when the game knows the account, or when another one has taken its place; else fails when a subscriber does.
  base::SharedTask<> NotifyPostAuthenticationAsync(bool recovered, SessionRef session);
  void CancelPostAuthScope();  // another player comes, of whom the game will hear later
  void Reset();                // nobody is signed in any more

  std::string AnnouncedUserId() const;  // of whom the game has heard last
  std::optional<AnnouncedAccount> TryGetAnnouncedAccount() const;
  // For IAnnouncedAccountGate.
  std::shared_ptr<void> TryBeginDeviceIdSend(const AnnouncedAccount& expected);
  base::SharedTask<> DrainDeviceIdSendsAsync(std::int64_t milliseconds);

  base::SharedEvent<INakamaApiEvents::OnPostAuthenticationDelegate> OnPostAuthentication{"OnPostAuthentication"};
  using OnAccountChangedDelegate = void(const std::string& previousUserId, const std::string& newUserId);
  base::SharedEvent<OnAccountChangedDelegate> OnAccountChanged{"OnAccountChanged"};
  std::function<void(const std::string& userId)> OnAccountAnnounced;  // before everybody else; on the main thread
  base::SharedEvent<INakamaApiEvents::OnAuthenticationCompletedDelegate> OnAuthenticationCompleted{
      "OnAuthenticationCompleted"};
  std::int64_t PostAuthWatchdogMs = 30000;  // a subscriber who takes longer is named in the log; 0 for never

 private:
  using Token = base::CancellationToken;
  struct DeviceIdSends;
  struct Scope {
    std::string userId;
    base::CancellationSource end;
  };
  // Logs on the main thread what goes wrong.
  base::SharedTask<> WatchPostAuthenticationTaskAsync(base::SharedTask<> task, std::string subscriber,
                                                      std::string userId) const;
  void Announce(const std::string& userId, bool recovered, const Token& scope);
  void RunAccountAnnouncedHook(const std::string& userId) const;
  Token StartPostAuthScope(const std::string& userId);
  static void CancelScope(const std::optional<Scope>& scope);
  std::optional<AnnouncedAccount> FindAnnouncedAccount() const;

  const std::shared_ptr<const NakamaSessionRecoveryCoordinator> sessions_;
  const base::MainThread* const mainThread_ = base::MainThread::Current();
  mutable std::mutex mutex_;  // guards what follows
  std::string announcedUserId_;
  std::optional<Scope> scope_;
  std::weak_ptr<DeviceIdSends> deviceIdSends_;
};

}  // namespace server
