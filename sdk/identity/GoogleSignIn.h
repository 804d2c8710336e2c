#pragma once
#include <string>

#include "base/Record.h"
#include "base/SharedTask.h"

namespace game {

enum class GoogleSignInStatusCode {
  SIGN_IN_REQUIRED = 4,  // only the player himself can
  NETWORK_ERROR = 7,
  DEVELOPER_ERROR = 10,  // the phone does not know this build
  TIMEOUT = 15,
  CANCELED = 16,
};
const base::EnumNames& NamesOf(GoogleSignInStatusCode);

struct SignInException : base::Error {
  SignInException(GoogleSignInStatusCode status, std::string message) : Error(std::move(message)), Status(status) {}
  GoogleSignInStatusCode Status;
};

struct GoogleSignInUser {
  std::string UserId, IdToken, AuthCode;  // the code can be used once
};

struct GoogleSignInConfiguration {
  std::string WebClientId = {};
  bool UseGameSignIn = false, RequestEmail = false, RequestProfile = true;
  bool RequestAuthCode = true, RequestIdToken = true;
};

// Google's own sign-in on the phone. Its tasks may end on any thread, or never, and fail with a SignInException.
class GoogleSignIn {
 public:
  virtual ~GoogleSignIn() = default;
  virtual void Configure(GoogleSignInConfiguration configuration) = 0;  // before the first call
  virtual base::SharedTask<GoogleSignInUser> SignInSilently() = 0;      // shows nothing
  virtual base::SharedTask<GoogleSignInUser> SignIn() = 0;              // lets the player choose an account
  virtual void SignOut() = 0;                                           // nobody is signed in silently any more
};

}  // namespace game
