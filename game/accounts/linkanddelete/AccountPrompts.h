#pragma once
#include <memory>
#include <string>

#include "server/core/session/AccountConflict.h"

namespace game {

// Asks the player which of two accounts to keep.
class IAccountMergePrompt {
 public:
  virtual ~IAccountMergePrompt() = default;
  virtual base::SharedTask<server::AccountConflictChoice> ChooseAsync(server::AccountConflict conflict,
                                                                      base::CancellationToken token) = 0;
};

// Asks the player for the code that came by e-mail.
class IEmailCodePrompt {
 public:
  virtual ~IEmailCodePrompt() = default;
  virtual base::SharedTask<std::string> RequestCodeAsync(std::string email, base::CancellationToken token) = 0;
};

class AccountPrompts {
 public:
  inline static std::shared_ptr<IAccountMergePrompt> Merge;  // null until it is registered
};

// Registers the game's prompts. Call it at the start.
class AccountsBootstrap {
 public:
  static void RegisterMergePrompt(std::shared_ptr<IAccountMergePrompt> prompt);
  static void ResetStatics() { AccountPrompts::Merge = nullptr; }

  // ---- for callers outside this game ----
  static void RegisterEmailCodePrompt(std::shared_ptr<IEmailCodePrompt> prompt);
};

}  // namespace game
