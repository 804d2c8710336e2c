#pragma once
#include "server/accounts/platform/PlatformAccountSwitch.h"

namespace server {

// Somebody else is signed in on the device's platform than when the player's account was linked to it. Asks the game,
// for one change after the other, whether the player stays or follows. Without a resolver of the game he stays. Main
// thread.
class PlatformAccountChangeResolution : public std::enable_shared_from_this<PlatformAccountChangeResolution> {
 public:
  using Token = base::CancellationToken;
  using Checks = std::vector<PlatformAccountCheck>;
  struct Outcome {
    Checks Unresolved = {};                                    // of which the game is to hear
    std::optional<PlatformAccountSwitchResult> Switched = {};  // these three only after a switch
    SessionRef SwitchedSession = {};
    std::function<void()> CompleteBootAnnounce = {};  // to be called when the game knows the new player
  };
  explicit PlatformAccountChangeResolution(const AccountNeeds& needs)
      : needs_(needs.Checked()), switch_(std::make_shared<PlatformAccountSwitch>(needs_)) {}

  // `session` is the one being signed in. Fails when it is cancelled.
  base::SharedTask<Outcome> ResolveAsync(SessionRef session, Checks changes, Token token);

 private:
  using Resolver = std::shared_ptr<IPlatformAccountChangeResolver>;
  using Decision = PlatformAccountChangeDecision;
  Resolver FindResolver() const;
  base::SharedTask<Decision> DecideAsync(Resolver resolver, PlatformAccountCheck change, Token token);
  const AccountNeeds needs_;
  const std::shared_ptr<PlatformAccountSwitch> switch_;
};

}  // namespace server
