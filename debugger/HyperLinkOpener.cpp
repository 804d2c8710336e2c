/*
 * Opens a link only if press and release hit the same one; releasing or cancelling forgets the
 * pressed link, so each press counts once.
 */
#include "debugger/HyperLinkOpener.h"

#include <utility>

#include "engine/platform/Device.h"
#include "engine/ui/Label.h"

namespace debugger {

std::string HyperLinkOpener::LinkAt(base::Vec2 point) const {
  const auto label = Get<engine::Label>();
  return label ? label->LinkAt(point) : "";
}

void HyperLinkOpener::OnRelease(base::Vec2 point, bool) {
  const std::string link = std::exchange(pressed_, "");
  if (!link.empty() && LinkAt(point) == link) engine::Device::OpenUrl(link);
}

}  // namespace debugger
