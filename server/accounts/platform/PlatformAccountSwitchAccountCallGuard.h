#pragma once
#include <functional>
#include <string>

#include "base/Errors.h"
#include "server/accounts/platform/PlatformAccountSwitchIdleGate.h"

namespace server {

// Runs a call about the player's account. Until the call has ended, PlatformAccountSwitch cannot change the player.
// Refuses the call if a switch is running and does not end in time, or if it has changed the player.
class PlatformAccountSwitchAccountCallGuard
    : public std::enable_shared_from_this<PlatformAccountSwitchAccountCallGuard> {
 public:
  using Token = base::CancellationToken;
  using GetUserId = std::function<std::string()>;
  PlatformAccountSwitchAccountCallGuard(std::shared_ptr<PlatformAccountSwitchIdleGate> gate,
                                        GetUserId userIdTheGameKnows, GetUserId signedInUserId)
      : gate_(base::Given(std::move(gate), "gate")),
        userIdTheGameKnows_(base::Given(std::move(userIdTheGameKnows), "userIdTheGameKnows")),
        signedInUserId_(base::Given(std::move(signedInUserId), "signedInUserId")) {}

  // Returns the result of `call`, or `refused` if the call is refused, or `cancelled` if the token is cancelled while
  // the call waits for a switch. `callName` is for the log.
  template <class T>
  base::SharedTask<T> RunAsync(std::string callName, std::function<base::SharedTask<T>(Token)> call, T refused,
                               T cancelled, Token token = {}) {
    const auto hold = gate_->BeginAccountCall();
    const Admission admission = co_await AdmitAsync(std::move(callName), token);
    if (admission == Admission::Admitted) co_return co_await call(token);
    co_return admission == Admission::Cancelled ? cancelled : refused;
  }

 private:
  enum class Admission { Admitted, Refused, Cancelled };
  base::SharedTask<Admission> AdmitAsync(std::string callName, Token token) const;
  const std::shared_ptr<PlatformAccountSwitchIdleGate> gate_;
  const GetUserId userIdTheGameKnows_, signedInUserId_;
};

}  // namespace server
