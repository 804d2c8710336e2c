#include "sdk/core/LocaleService.h"

#include <algorithm>

#include "base/Letters.h"

namespace sdk {

LocaleService::LocaleService(OstraLifecycleService& lifecycle, std::function<std::string()> source)
    : source_(std::move(source)) {
  Refresh(true);
  lifecycle.OnApplicationFocusEvent.Add(this, &LocaleService::Refresh);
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
