#pragma once
#include <exception>
#include <string>

namespace server {

// Why a login could not be linked, for the analytics.
struct AccountLinkFailure {
  std::string Reason = "Unknown";  // or "Network", "Server", "NoPlatformToken", "NotSignedIn"
  std::string ErrorCode = {}, Message = {};

  static AccountLinkFailure Unknown() { return {}; }
  static AccountLinkFailure FromIdentityError(const std::string& error);  // of the platform's sign-in
  static AccountLinkFailure FromException(const std::exception_ptr& error);
  // The error, or the first of its causes, that is the end of a call; none when there is none.
  static std::exception_ptr FindRpcException(const std::exception_ptr& error);
};

}  // namespace server
