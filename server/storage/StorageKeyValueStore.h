#pragma once
#include <map>

#include "server/storage/StorageObject.h"

namespace server {

// Single values by name. A game that wants a store of its own derives from this as it would from StorageObject, and
// lists the four maps as fields.
template <class T>
class BaseStorageKeyValueStore : public StorageObject<T> {
 public:
  std::map<std::string, std::string> StringValues;
  std::map<std::string, int> IntValues;
  std::map<std::string, double> DoubleValues;
  std::map<std::string, bool> BoolValues;
};

// For whoever has no object of his own. They follow the player to his other devices; when two of these have changed
// something, the whole store of the server stays.
class StorageKeyValueStore : public BaseStorageKeyValueStore<StorageKeyValueStore> {
 public:
  static constexpr const char* Key = "kvstore";
  static const base::Record& Fields();
};

}  // namespace server
