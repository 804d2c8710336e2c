#pragma once
#include "base/Text.h"

namespace server {

// Returns "IKeychainService" for sdk::IKeychainService. The log names services and clients this way.
inline std::string SimpleName(const std::type_info& type) {
  const std::string name = base::TypeName(type);
  return name.substr(name.rfind(':') + 1);
}

}  // namespace server
