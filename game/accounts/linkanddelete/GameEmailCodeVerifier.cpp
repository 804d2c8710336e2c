/*
 * Wraps a prompt of the game as the verifier that the server client asks for an e-mail code. Only
 * a prompt that succeeds yields a text; other endings give an empty one, and failures are also
 * logged.
 */
#include "game/accounts/linkanddelete/GameEmailCodeVerifier.h"

#include "base/Letters.h"
#include "base/Log.h"
#include "sdk/core/AsyncExtensions.h"

namespace game {
using base::SharedTask;

GameEmailCodeVerifier::GameEmailCodeVerifier(std::shared_ptr<IEmailCodePrompt> prompt) : prompt_(std::move(prompt)) {
  if (!prompt_) throw base::ArgumentNullError("prompt");
}

SharedTask<std::string> GameEmailCodeVerifier::GetVerificationCodeAsync(std::string email,
                                                                        base::CancellationToken token) {
  const auto asking =
      co_await Settled(sdk::InvokeAsync([=, prompt = prompt_] { return prompt->RequestCodeAsync(email, token); }));
  if (asking.HasFailed())
    base::LogError("Accounts: asking the player for the e-mail code failed: {}", base::Describe(asking.Failure()));
  if (!asking.HasSucceeded()) co_return "";
  // Spaces around a typed or pasted code are cut off, so " 1234 " becomes "1234".
  co_return std::string(base::Trim(asking.Result()));
}

}  // namespace game
