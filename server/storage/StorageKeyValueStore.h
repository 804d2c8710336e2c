#pragma once
#include <map>

#include "server/storage/StorageObject.h"

namespace server {

// Single values by name, for whoever has no object of his own. They follow the player to his other devices.
class StorageKeyValueStore : public StorageObject<StorageKeyValueStore> {
 public:
  static constexpr const char* Key = "kvstore";
  std::map<std::string, std::string> StringValues;
  std::map<std::string, int> IntValues;
  std::map<std::string, double> DoubleValues;
  std::map<std::string, bool> BoolValues;
  static const base::Record& Fields();
};

}  // namespace server
