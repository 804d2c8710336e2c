#pragma once
#include <memory>
#include <string>

#include "server/core/session/AccountConflict.h"

namespace game {

// Asks the player which of two accounts he keeps.
class IAccountMergePrompt {
 public:
  virtual ~IAccountMergePrompt() = default;
  virtual base::SharedTask<server::AccountConflictChoice> ChooseAsync(server::AccountConflict conflict,
                                                                      base::CancellationToken token) = 0;
};

// Asks him for the code that he has got by e-mail.
class IEmailCodePrompt {
 public:
  virtual ~IEmailCodePrompt() = default;
  virtual base::SharedTask<std::string> RequestCodeAsync(std::string email, base::CancellationToken token) = 0;
};

class AccountPrompts {
 public:
  inline static std::shared_ptr<IAccountMergePrompt> Merge;  // none until it is registered
};

// Where the game registers its prompts, at the start.
class AccountsBootstrap {
 public:
  static void RegisterMergePrompt(std::shared_ptr<IAccountMergePrompt> prompt);
  static void ResetStatics() { AccountPrompts::Merge = nullptr; }

  // ---- for callers outside this game ----
  static void RegisterEmailCodePrompt(std::shared_ptr<IEmailCodePrompt> prompt);
};

}  // namespace game
