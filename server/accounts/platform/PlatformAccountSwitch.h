#pragma once
#include <functional>
#include <memory>
#include <string>

#include "server/accounts/AccountNeeds.h"

namespace server {

// The game has decided that the player follows the account which is signed in on the device's platform: this moves the
// device to the game account that belongs to it. Whole or not at all: until the device's id has been taken off the
// previous account, everything may still stop it, and it is given back when the rest fails. Main thread.
class PlatformAccountSwitch : public std::enable_shared_from_this<PlatformAccountSwitch> {
 public:
  using Token = base::CancellationToken;
  using Status = PlatformAccountSwitchStatus;
  struct Outcome {
    PlatformAccountSwitchResult Result = {};
    SessionRef NewSession = {};  // these two only after a switch
    // For whoever announces the new player himself: to be called when the game knows him, or when that has failed.
    std::function<void()> CompleteAnnounce = {};
  };
  explicit PlatformAccountSwitch(const AccountNeeds& needs) : needs_(needs.Checked()) {}

  // Fails only when it is cancelled, which it can be as long as nothing was moved.
  base::SharedTask<Outcome> SwitchAsync(PlatformAccountCheck change, bool announces, Token token = {});

 private:
  using Check = PlatformAccountCheck;
  using Result = PlatformAccountSwitchResult;
  base::SharedTask<Outcome> RunAsync(Check change, Token token);
  base::SharedTask<NakamaAuthenticatorInfo> FetchPlatformTokenAsync(NakamaLoginType loginType, Token token);
  base::SharedTask<SessionRef> AuthenticateAsync(NakamaAuthenticatorInfo info, Token token);
  base::SharedTask<Result> MoveDeviceToNewUserAsync(Check change, SessionRef next, int signOutGeneration, Token token);
  base::SharedTask<bool> RestoreDeviceLinkAsync(std::shared_ptr<IAccountClient> client, std::string deviceId,
                                                std::string previousUserId);
  base::SharedTask<std::string> AnnounceAsync(SessionRef next, std::string previousUserId);
  bool CanStillLeave(const std::string& previousUserId, int signOutGeneration) const;
  const AccountNeeds needs_;
};

}  // namespace server
