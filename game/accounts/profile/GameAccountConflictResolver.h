#pragma once
#include "game/accounts/profile/AccountPrompts.h"

namespace game {

// The game's answer when a login belongs to another account: that of its merge prompt. Whatever goes wrong leaves both
// accounts as they are.
class GameAccountConflictResolver : public server::IAccountConflictResolver {
 public:
  GameAccountConflictResolver() = default;  // asks the prompt that is registered by then
  explicit GameAccountConflictResolver(std::shared_ptr<IAccountMergePrompt> prompt);
  base::SharedTask<server::AccountConflictChoice> ResolveAsync(server::AccountConflict conflict,
                                                               base::CancellationToken token) override;

 private:
  std::shared_ptr<IAccountMergePrompt> prompt_;
};

}  // namespace game
