#include "game/common/helpers/Table.h"

#include "sdk/core/PlatformUtils.h"

namespace game {

void TellSlip(const std::string& file, const std::string& text) {
  const std::string slip = base::JsonSlip(text);
  base::LogError("assets/{}{}{} is no JSON object", file, slip.empty() ? "" : ":", slip);
}

void TellUnknownNames(const std::string& file, const std::vector<std::string>& names) {
  for (const std::string& name : names) {
    if (name.find('.') != name.npos) base::LogWarning("assets/{}: {} is an unknown field", file, name);
  }
}

bool AreAuthorsThere() { return !sdk::PlatformUtils::IsForStores; }

}  // namespace game
