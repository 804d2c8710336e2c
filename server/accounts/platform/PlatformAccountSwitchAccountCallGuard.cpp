#include "server/accounts/platform/PlatformAccountSwitchAccountCallGuard.h"

#include "server/core/tracking/NakamaLogger.h"

namespace server {

base::SharedTask<PlatformAccountSwitchAccountCallGuard::Admission> PlatformAccountSwitchAccountCallGuard::AdmitAsync(
    std::string callName, Token token) const {
  constexpr auto tag = "PlatformAccountSwitch";
  const std::string known = userIdTheGameKnows_();
  if (!co_await gate_->AdmitAsync(PlatformAccountSwitchWaiter::AccountCall, token)) {
    if (token.IsCancelled()) co_return Admission::Cancelled;
    NakamaLogger::Linking().WarnTag(tag, "{} refused: a platform account switch or its announce is in progress.",
                                    callName);
    co_return Admission::Refused;
  }
  if (signedInUserId_() == known) co_return Admission::Admitted;
  NakamaLogger::Linking().WarnTag(tag, "{} refused: the signed-in player is not the one the game was told about.",
                                  callName);
  co_return Admission::Refused;
}

}  // namespace server
