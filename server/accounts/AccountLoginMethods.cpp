#include "server/accounts/AccountLoginMethods.h"

#include <algorithm>

namespace server {

int AccountLoginMethods::ProviderCount(const Account& account) {
  const User user = account.User.value_or(User());
  const std::string* const logins[] = {&user.GoogleId, &user.AppleId, &user.GameCenterId, &user.FacebookId,
                                       &account.Email};
  return static_cast<int>(std::ranges::count_if(logins, [](const std::string* id) { return IsSet(*id); }));
}

int AccountLoginMethods::OtherDeviceCount(const Account& account, const std::set<std::string>& thisDeviceIds) {
  if (thisDeviceIds.empty()) return std::max(0, static_cast<int>(account.Devices.size()) - 1);
  return static_cast<int>(std::ranges::count_if(
      account.Devices, [&](const Device& device) { return !device.Id.empty() && !thisDeviceIds.contains(device.Id); }));
}

bool AccountDevices::Contains(const Account& account, const std::string& deviceId) {
  return !deviceId.empty() && std::ranges::find(account.Devices, deviceId, &Device::Id) != account.Devices.end();
}

}  // namespace server
