#pragma once
#include <memory>
#include <optional>
#include <string>

#include "server/accounts/AccountNeeds.h"

namespace server {

// Signs the player out of this device: lets everybody finish and upload, takes the device off the account, forgets the
// session, tells everybody. It asks nobody whether the player may leave. Main thread.
class NakamaLogout : public std::enable_shared_from_this<NakamaLogout> {
 public:
  explicit NakamaLogout(AccountNeeds needs) : needs_(std::move(needs)) {}

  struct Wishes {
    bool suppressAutoAuth = false;  // nobody signs in again until the player does
    bool resetDeviceIdentity = false;
  };
  // Whoever asks while one runs joins it with his wishes; only when it is too late for a new identity, another one
  // follows. Tells whether changes are lost that were not uploaded. The token only shortens the time for uploading.
  base::SharedTask<bool> StartLogout(Wishes wishes, base::CancellationToken token = {});

  // The account is gone, or may be: the next sign-out of this user has nothing left to save there.
  void NoteAccountDeleted(const std::string& userId, bool isConfirmed);

  base::SharedEvent<INakamaApiEvents::OnPreLogoutDelegate> OnPreLogout{"OnPreLogout"};
  base::SharedEvent<INakamaApiEvents::OnLogoutDelegate> OnLogout{"OnLogout"};

 private:
  using Token = base::CancellationToken;
  struct DeletedAccount {
    std::string userId;
    bool isConfirmed;
  };
  base::SharedTask<bool> RunAsync(base::SharedTask<bool> predecessor, Token token);
  base::SharedTask<bool> LeaveAsync(Token token);
  base::SharedTask<> PrepareAsync(bool uploads, Token token);
  base::SharedTask<> TellSubscribersAsync(Token token);
  base::SharedTask<> UnlinkDeviceAsync();
  std::optional<DeletedAccount> TakeDeletedAccount();
  void SuppressAutoAuth() const;

  const AccountNeeds needs_;
  base::SharedTask<bool> running_;
  Wishes wishes_;                    // of all who have joined it
  bool isPastIdentityStep_ = false;  // a new identity can no longer be had from it
  std::optional<DeletedAccount> deletedAccount_;
};

}  // namespace server
