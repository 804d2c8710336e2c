#pragma once
#include <exception>
#include <string>

namespace server {

// The reason why a login could not be linked, for the analytics.
struct AccountLinkFailure {
  std::string Reason = "Unknown";  // or "Network", "Server", "NoPlatformToken", "NotSignedIn"
  std::string ErrorCode = {}, Message = {};

  static AccountLinkFailure Unknown() { return {}; }
  static AccountLinkFailure FromIdentityError(const std::string& error);  // `error` is that of the platform's sign-in
  static AccountLinkFailure FromException(const std::exception_ptr& error);
  // Returns the first base::RpcError among the error and its causes; null if there is none.
  static std::exception_ptr FindRpcException(const std::exception_ptr& error);
};

}  // namespace server
