#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/SharedTask.h"

namespace sdk {

enum class GoogleSignInStatusCode {
  SUCCESS_CACHE = -1,
  SUCCESS = 0,
  SIGN_IN_REQUIRED = 4,  // the player must sign in
  INVALID_ACCOUNT = 5,
  RESOLUTION_REQUIRED = 6,
  NETWORK_ERROR = 7,
  INTERNAL_ERROR = 8,
  DEVELOPER_ERROR = 10,  // the phone does not recognise this build
  ERROR = 13,
  INTERRUPTED = 14,
  TIMEOUT = 15,
  CANCELED = 16,
  API_NOT_CONNECTED = 17,
};
const base::EnumNames& NamesOf(GoogleSignInStatusCode);

struct SignInException : base::Error {
  SignInException(GoogleSignInStatusCode status, std::string message, std::exception_ptr cause = nullptr)
      : Error(std::move(message), std::move(cause)), Status(status) {}
  GoogleSignInStatusCode Status;
};

struct GoogleSignInUser {
  std::string UserId, IdToken, AuthCode;  // the code can be used once
};

struct GoogleSignInConfiguration {
  std::string WebClientId = {};
  bool UseGameSignIn = false, RequestEmail = false, RequestProfile = true;
  bool RequestAuthCode = true, RequestIdToken = true;
  bool ForceTokenRefresh = false, HidePopups = false;
  std::string AccountName = {};  // the only account that may sign in
  std::vector<std::string> AdditionalScopes = {};
};

// Google's own sign-in on the phone. Its tasks may end on any thread, or never, and fail with SignInException.
class GoogleSignIn {
 public:
  virtual ~GoogleSignIn() = default;
  // Call before the first sign-in; throws SignInException afterwards.
  virtual void Configure(GoogleSignInConfiguration configuration) = 0;
  virtual base::SharedTask<GoogleSignInUser> SignInSilently() = 0;  // never shows anything
  virtual base::SharedTask<GoogleSignInUser> SignIn() = 0;          // lets the player choose an account
  virtual void SignOut() = 0;                                       // afterwards, silent sign-in fails
};

}  // namespace sdk
