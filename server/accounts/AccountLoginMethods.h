#pragma once
#include <set>
#include <string>

#include "server/core/session/Account.h"

namespace server {

// How a player gets into an account.
class AccountLoginMethods {
 public:
  static int ProviderCount(const Account& account);  // Google, Apple, Game Center, Facebook, e-mail
  // Without any id of this device, one of the account's devices is taken for it.
  static int OtherDeviceCount(const Account& account, const std::set<std::string>& thisDeviceIds);
  static bool IsSet(const std::string& id) { return !id.empty(); }
};

class AccountDevices {
 public:
  static bool Contains(const Account& account, const std::string& deviceId);
};

}  // namespace server
