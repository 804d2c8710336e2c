#pragma once
#include <functional>
#include <memory>
#include <string>

#include "server/accounts/AccountNeeds.h"

namespace server {

// Moves the device to the game account that belongs to the platform account. Used when the platform account has changed
// and the game has decided to switch. If a step fails before the new session is in use, the player keeps the previous
// account, and the device's id is linked to this account again if possible. If only the last step fails, which links
// the id to the new account, the switch still counts. Main thread.
class PlatformAccountSwitch : public std::enable_shared_from_this<PlatformAccountSwitch> {
 public:
  using Token = base::CancellationToken;
  using Status = PlatformAccountSwitchStatus;
  struct Outcome {
    PlatformAccountSwitchResult Result = {};
    SessionRef NewSession = {};  // like CompleteAnnounce, set only after a switch
    // Set if `announces` was false. Call it when the game knows the new player, or when the announcement has failed.
    std::function<void()> CompleteAnnounce = {};
  };
  explicit PlatformAccountSwitch(const AccountNeeds& needs) : needs_(needs.Checked()) {}

  // If `announces` is true, also tells the game about the new player. Fails only if it is cancelled, which is possible
  // as long as nothing was moved.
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
