#pragma once
#include <set>
#include <string>

#include "server/core/session/Account.h"

namespace server {

// Counts the ways to sign in to an account.
class AccountLoginMethods {
 public:
  static int ProviderCount(const Account& account);  // Google, Apple, Game Center, Facebook, e-mail
  // If `thisDeviceIds` is empty, one of the account's devices counts as this device.
  static int OtherDeviceCount(const Account& account, const std::set<std::string>& thisDeviceIds);
  static bool IsSet(const std::string& id) { return !id.empty(); }
};

class AccountDevices {
 public:
  static bool Contains(const Account& account, const std::string& deviceId);
};

}  // namespace server
