#pragma once
#include <memory>
#include <string>

#include "server/accounts/AccountNeeds.h"
#include "server/accounts/DeletedAccountMarker.h"

namespace server {

// Signs the player out on this device. Lets subscribers finish and upload, unlinks the device from the account, forgets
// the session, and notifies subscribers. Does not check whether the player may leave. Main thread.
class NakamaLogout : public std::enable_shared_from_this<NakamaLogout> {
 public:
  explicit NakamaLogout(const AccountNeeds& needs) : needs_(needs.Checked()) {}

  static constexpr std::int64_t PreLogoutTimeout = 5000;  // ms, for each step
  struct Wishes {
    bool suppressAutoAuth = false;     // no automatic sign-in until the player signs in
    bool resetDeviceIdentity = false;  // also gives the device a new sticky id
  };
  // Signs the player out. Returns true if changes were lost that had not been uploaded. The token only shortens the
  // time to finish and upload. A call during a running sign-out joins that sign-out: its wishes are added, its token is
  // ignored. A second sign-out follows only if the running one has already forgotten the session, and the call
  // asks for `resetDeviceIdentity` or the next player is already signed in.
  base::SharedTask<bool> StartLogout(Wishes wishes, base::CancellationToken token = {});

  // Call it if the account is deleted, or may be: the next sign-out of this user then uploads nothing.
  void NoteAccountDeleted(const std::string& userId, bool isConfirmed);
  // Unlinks a device from its account. The next player on that device then gets a new account.
  base::SharedTask<UnlinkDeviceResult> ForceUnlinkDeviceAsync(base::CancellationToken token);  // this device
  base::FreeTask<UnlinkDeviceResult> ForceUnlinkDeviceAsync(std::string deviceId, base::CancellationToken token);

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
  Wishes wishes_;                    // the wishes of all calls that have joined
  bool isPastIdentityStep_ = false;  // the running sign-out can no longer reset the identity
  DeletedAccountMarker deletedAccount_;
};

}  // namespace server
