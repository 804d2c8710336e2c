#include "game/accounts/profile/GameEmailCodeVerifier.h"

#include "base/Letters.h"
#include "base/Log.h"

namespace game {
using base::SharedTask;

GameEmailCodeVerifier::GameEmailCodeVerifier(std::shared_ptr<IEmailCodePrompt> prompt) : prompt_(std::move(prompt)) {
  if (!prompt_) throw base::ArgumentNullError("prompt");
}

// A prompt that throws before it has a task fails in this one.
static SharedTask<std::string> Ask(std::shared_ptr<IEmailCodePrompt> prompt, std::string email,
                                   base::CancellationToken token) {
  co_return co_await prompt->RequestCodeAsync(std::move(email), std::move(token));
}

SharedTask<std::string> GameEmailCodeVerifier::GetVerificationCodeAsync(std::string email,
                                                                        base::CancellationToken token) {
  const SharedTask<std::string> asking = Ask(prompt_, std::move(email), token);
  co_await Settled(asking);
  if (asking.HasFailed()) base::LogError("Accounts: no code for the e-mail: {}", base::Describe(asking.Failure()));
  if (!asking.HasSucceeded()) co_return "";
  co_return std::string(base::Trim(asking.Result()));
}

}  // namespace game
