/*
 * Connects the game's prompts to the code that needs them: the merge prompt goes into a static
 * slot, the e-mail prompt into the service registry, wrapped as a verifier.
 */
#include "game/accounts/linkanddelete/AccountPrompts.h"

#include "game/accounts/linkanddelete/GameEmailCodeVerifier.h"
#include "sdk/core/MorvikTevlaServices.h"

namespace game {
using sdk::MorvikTevlaServices;

void AccountsBootstrap::RegisterMergePrompt(std::shared_ptr<IAccountMergePrompt> prompt) {
  if (!prompt) throw base::ArgumentNullError("prompt");
  AccountPrompts::Merge = std::move(prompt);
}

void AccountsBootstrap::RegisterEmailCodePrompt(std::shared_ptr<IEmailCodePrompt> prompt) {
  // The wrapper throws on a null prompt, so the registry is then left unchanged.
  const auto verifier = std::make_shared<GameEmailCodeVerifier>(std::move(prompt));
  if (MorvikTevlaServices::IsRegistered<server::IEmailCodeVerifier>()) {
    MorvikTevlaServices::Replace<server::IEmailCodeVerifier>(verifier);
  } else {
    MorvikTevlaServices::Add<server::IEmailCodeVerifier>(verifier);
  }
}

}  // namespace game
