#pragma once
#include <functional>
#include <string>

#include "base/Errors.h"
#include "server/accounts/platform/PlatformAccountSwitchIdleGate.h"

namespace server {

// Lets a call about the account through only for the player whom the game knows, and only while he stays.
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

  // Gives the result of the call, or what was given for a refusal or a cancelled wait. The name is for the log.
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
