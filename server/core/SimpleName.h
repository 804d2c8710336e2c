#pragma once
#include "base/Text.h"

namespace server {

// "IKeychainService" for sdk::IKeychainService: the log's name for services and clients.
inline std::string SimpleName(const std::type_info& type) {
  const std::string name = base::TypeName(type);
  return name.substr(name.rfind(':') + 1);
}

}  // namespace server
