#pragma once
#include "server/accounts/platform/PlatformAccountSwitch.h"

namespace server {

// Called if the platform account is not the one that was linked to the player's account. For each change, asks the game
// whether the player stays, or switches to the game account that belongs to the new platform account. Skips the
// remaining changes after a switch. Without a resolver of the game, the player stays. Main thread.
class PlatformAccountChangeResolution : public std::enable_shared_from_this<PlatformAccountChangeResolution> {
 public:
  using Token = base::CancellationToken;
  using Checks = std::vector<PlatformAccountCheck>;
  struct Outcome {
    Checks Unresolved = {};                                    // the player stayed; report them to the game
    std::optional<PlatformAccountSwitchResult> Switched = {};  // like the next members, set only after a switch
    SessionRef SwitchedSession = {};
    std::function<void()> CompleteBootAnnounce = {};  // call it when the game knows the new player
  };
  explicit PlatformAccountChangeResolution(const AccountNeeds& needs)
      : needs_(needs.Checked()), switch_(std::make_shared<PlatformAccountSwitch>(needs_)) {}

  // `session` is the session that is being signed in. The task fails if the token is cancelled.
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
