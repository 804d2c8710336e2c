#pragma once
#include <memory>
#include <string>

#include "server/accounts/AccountNeeds.h"
#include "server/accounts/DeletedAccountMarker.h"

namespace server {

// Signs the player out of this device: lets everybody finish and upload, takes the device off the account, forgets the
// session, tells everybody. It asks nobody whether the player may leave. Main thread.
class NakamaLogout : public std::enable_shared_from_this<NakamaLogout> {
 public:
  explicit NakamaLogout(const AccountNeeds& needs) : needs_(needs.Checked()) {}

  static constexpr std::int64_t PreLogoutTimeout = 5000;  // ms, for each step
  struct Wishes {
    bool suppressAutoAuth = false;  // nobody signs in again until the player does
    bool resetDeviceIdentity = false;
  };
  // Whoever asks while one runs joins it with his wishes; only when it is too late for a new identity, or the next
  // player is there already, another one follows. Tells whether changes are lost that were not uploaded. The token only
  // shortens the time for uploading.
  base::SharedTask<bool> StartLogout(Wishes wishes, base::CancellationToken token = {});

  // The account is gone, or may be: the next sign-out of this user has nothing left to save there.
  void NoteAccountDeleted(const std::string& userId, bool isConfirmed);
  // Such a device leads to no account then. The next player on this one, too, gets an account of his own.
  base::SharedTask<UnlinkDeviceResult> ForceUnlinkDeviceAsync(base::CancellationToken token);  // this one
  base::SharedTask<UnlinkDeviceResult> ForceUnlinkDeviceAsync(std::string deviceId, base::CancellationToken token);

  base::SharedEvent<INakamaApiEvents::OnPreLogoutDelegate> OnPreLogout{"OnPreLogout"};
  base::SharedEvent<INakamaApiEvents::OnLogoutDelegate> OnLogout{"OnLogout"};

 private:
  using Token = base::CancellationToken;
  base::SharedTask<bool> RunAsync(base::SharedTask<bool> predecessor, Token token);
  base::SharedTask<bool> LeaveAsync(Token token);
  base::SharedTask<> PrepareAsync(bool uploads, Token token);
  base::SharedTask<> TellSubscribersAsync(Token token);
  base::SharedTask<> UnlinkDeviceAsync();
  void SuppressAutoAuth() const;

  const AccountNeeds needs_;
  base::SharedTask<bool> running_;
  Wishes wishes_;                    // of all who have joined it
  bool isPastIdentityStep_ = false;  // a new identity can no longer be had from it
  DeletedAccountMarker deletedAccount_;
};

}  // namespace server
