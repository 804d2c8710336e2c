#include "sdk/core/LocaleService.h"

#include <algorithm>
#include <cstdlib>

#include "base/Letters.h"
#include "engine/platform/Device.h"

namespace sdk {

LocaleService::LocaleService(OstraLifecycleService& lifecycle, std::function<std::string()> source)
    : source_(std::move(source)) {
  Refresh(true);
  lifecycle.OnApplicationFocusEvent.Add(this, &LocaleService::Refresh);
}

std::string DeviceLocaleResolver::GetDeviceLocale() {
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* setting = std::getenv(variable);
    const std::string tag = setting ? setting : "";
    if (!tag.empty()) return tag == "C" || tag == "POSIX" || tag.starts_with("C.") ? "" : tag;
  }
  return engine::Device::Language();  // phones have no such variables
}

std::string LocaleService::Normalize(std::string tag) {
  tag.resize(std::min(tag.find_first_of(".@"), tag.size()));
  std::erase_if(tag, [](char c) { return c == ' ' || c == '\t'; });
  std::ranges::replace(tag, '_', '-');
  // A part of one letter starts an extension.
  for (std::size_t dash = tag.find('-'); dash != tag.npos; dash = tag.find('-', dash + 1)) {
    if (std::min(tag.find('-', dash + 1), tag.size()) == dash + 2) {
      tag.resize(dash);
      break;
    }
  }
  return base::IsSameInAnyCase(tag, "und") ? "" : tag;
}

}  // namespace sdk
