#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <cstdlib>
#include <map>
#include <string_view>
#include <vector>

#include "engine/platform/Device.h"

using namespace engine;

namespace {
struct Interface {
  const char *name, *address;
};
std::vector<Interface> networks;  // what the system reports
}  // namespace

// Replaces the functions of the system.
extern "C" int getifaddrs(ifaddrs** first) noexcept {
  static std::vector<ifaddrs> all;
  static std::vector<sockaddr_storage> addresses;
  all.assign(networks.size(), {});
  addresses.assign(networks.size(), {});
  for (std::size_t i = 0; i < networks.size(); ++i) {
    auto& address = reinterpret_cast<sockaddr&>(addresses[i]);
    const bool isLong = std::string_view(networks[i].address).find(':') != std::string_view::npos;
    address.sa_family = isLong ? AF_INET6 : AF_INET;
    void* const place = isLong ? static_cast<void*>(&reinterpret_cast<sockaddr_in6&>(address).sin6_addr)
                               : &reinterpret_cast<sockaddr_in&>(address).sin_addr;
    inet_pton(address.sa_family, networks[i].address, place);
    all[i].ifa_name = const_cast<char*>(networks[i].name);
    all[i].ifa_flags = IFF_UP | IFF_RUNNING;
    all[i].ifa_addr = &address;
    if (i > 0) all[i - 1].ifa_next = &all[i];
  }
  *first = all.empty() ? nullptr : all.data();
  return 0;
}
extern "C" void freeifaddrs(ifaddrs*) noexcept {}

TEST(DeviceTest, AnInterfaceWithoutANetworkIsNoConnection) {
  networks = {{"dummy0", "fe80::1"}, {"wlan0", "169.254.7.1"}};  // airplane mode
  EXPECT_FALSE(Device::IsOnline());
  EXPECT_FALSE(Device::IsOnMobileData());
  networks.push_back({"rmnet0", "10.0.0.7"});
  EXPECT_TRUE(Device::IsOnMobileData());
  networks.push_back({"wlan0", "2001:db8::7"});
  EXPECT_FALSE(Device::IsOnMobileData());
}

TEST(DeviceTest, KnownLanguageIsEmptyWithoutASystemLanguage) {
  unsetenv("LANGUAGE");
  for (const auto& [set, known] : std::map<std::string, std::string>{
           {"de_AT.UTF-8", "de_AT"}, {"pt", "pt"}, {"C.UTF-8", ""}, {"C", ""}, {"POSIX", ""}, {"", ""}}) {
    setenv("LANG", set.c_str(), 1);
    EXPECT_EQ(Device::KnownLanguage(), known) << set;
  }
}
