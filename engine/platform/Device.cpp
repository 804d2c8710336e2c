#include "engine/platform/Device.h"

#include <SDL.h>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>
#include <sys/utsname.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdint>
#include <cstdio>
#include <optional>

#include "base/Log.h"
#include "engine/platform/Window.h"

namespace engine {
namespace {
struct Phone {
  int megabytes = 8192, cores = 8, megahertz = 2800;
  std::string language;
  bool online = true;
};
std::optional<Phone> pretended;
Device::Insets insets;

// The speed of the fastest core: the first cores of a phone are slow ones.
int ReadMegahertz() {
  int fastest = 0;  // kilohertz
  for (int core = 0; core < SDL_GetCPUCount(); ++core) {
    const std::string path = base::Format("/sys/devices/system/cpu/cpu{}/cpufreq/cpuinfo_max_freq", core);
    std::FILE* const file = std::fopen(path.c_str(), "r");
    int kilohertz = 0;
    if (file && std::fscanf(file, "%d", &kilohertz) == 1) fastest = std::max(fastest, kilohertz);
    if (file) std::fclose(file);
  }
  return fastest / 1000;
}

// The language "C", which SDL leaves out, or "POSIX" means that no language is set.
std::string ReadLanguage() {
  std::string language;
  if (SDL_Locale* locales = SDL_GetPreferredLocales()) {
    if (locales->language && std::string(locales->language) != "POSIX") language = locales->language;
    if (!language.empty() && locales->country) language += std::string("_") + locales->country;
    SDL_free(locales);
  }
  return language;
}

// False for addresses that a network interface has given itself. In airplane mode, Android keeps such an interface.
bool IsFromNetwork(const sockaddr& address) {
  if (address.sa_family == AF_INET) {
    constexpr std::uint32_t mask = 0xffff0000, own = 0xa9fe0000;  // 169.254.0.0/16
    return (ntohl(reinterpret_cast<const sockaddr_in&>(address).sin_addr.s_addr) & mask) != own;
  }
  return address.sa_family == AF_INET6 &&
         !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6&>(address).sin6_addr);
}

struct Networks {
  bool any = false, onlyMobile = true;
};
Networks FindNetworks() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return {true, false};
  Networks found;
  for (const ifaddrs* one = all; one; one = one->ifa_next) {
    const bool running = (one->ifa_flags & IFF_UP) && (one->ifa_flags & IFF_RUNNING);
    if (!one->ifa_addr || !running || (one->ifa_flags & IFF_LOOPBACK) || !IsFromNetwork(*one->ifa_addr)) continue;
    const std::string_view name = one->ifa_name;
    found.any = true;
    found.onlyMobile &= name.starts_with("rmnet") || name.starts_with("wwan") || name.starts_with("ppp");
  }
  freeifaddrs(all);
  return found;
}
}  // namespace

base::Vec2 Device::ScreenSize() { return Window::Size(); }
Device::Insets Device::SafeInsets() { return insets; }
int Device::MemoryMegabytes() { return pretended ? pretended->megabytes : SDL_GetSystemRAM(); }
int Device::CoreCount() { return pretended ? pretended->cores : SDL_GetCPUCount(); }
std::string Device::PlatformName() { return "Android"; }

std::string Device::AppVersion() { return "1.0.0"; }

static utsname ReadSystem() {
  utsname system{};
  uname(&system);
  return system;
}
std::string Device::Model() { return ReadSystem().machine; }
std::string Device::SystemName() {
  const utsname system = ReadSystem();
  return std::string(system.sysname) + " " + system.release;
}

void Device::OpenUrl(const std::string& url) {
  if (pretended) return base::LogInfo("Simulated phone: opens {}", url);
  if (SDL_OpenURL(url.c_str()) != 0) base::LogWarning("Cannot open {}: {}", url, SDL_GetError());
}

void Device::Copy(const std::string& text) {
  if (pretended) return base::LogInfo("Simulated phone: copies to the clipboard: {}", text);
  if (SDL_SetClipboardText(text.c_str()) != 0) base::LogWarning("Cannot copy to the clipboard: {}", SDL_GetError());
}

int Device::Megahertz() {
  static const int read = ReadMegahertz();
  return pretended ? pretended->megahertz : read;
}

std::string Device::Language() {
  static const std::string read = ReadLanguage();
  const std::string& known = pretended ? pretended->language : read;
  return known.empty() ? "en" : known;
}
std::string Device::KnownLanguage() { return pretended ? pretended->language : ReadLanguage(); }

bool Device::IsOnline() {
  if (pretended) return pretended->online;
  using Clock = std::chrono::steady_clock;
  static std::atomic<Clock::duration> lookAgain{};  // callers may ask in each frame
  static std::atomic online = true;
  const Clock::duration now = Clock::now().time_since_epoch();
  if (now >= lookAgain.load()) {
    lookAgain = now + std::chrono::seconds(1);
    online = FindNetworks().any;
  }
  return online;
}

bool Device::IsOnMobileData() {
  if (pretended) return false;
  const Networks networks = FindNetworks();
  return networks.any && networks.onlyMobile;
}

void Device::Pretend(const std::string& language, bool online) {
  pretended = Phone{.language = language, .online = online};
}
void Device::PretendInsets(const Insets& wanted) { insets = wanted; }

}  // namespace engine
