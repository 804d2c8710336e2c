#pragma once
#include "game/accounts/linkanddelete/AccountPrompts.h"
#include "server/auth/INakamaAuthenticator.h"

namespace game {

// Gets the code that the server client needs for a login by e-mail, from a prompt of the game. Returns an empty text if
// the player gives no code, for any reason. Never fails.
class GameEmailCodeVerifier : public server::IEmailCodeVerifier {
 public:
  explicit GameEmailCodeVerifier(std::shared_ptr<IEmailCodePrompt> prompt);
  base::SharedTask<std::string> GetVerificationCodeAsync(std::string email, base::CancellationToken token) override;

 private:
  const std::shared_ptr<IEmailCodePrompt> prompt_;
};

}  // namespace game
