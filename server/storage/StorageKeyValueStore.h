#pragma once
#include <map>

#include "server/storage/StorageObject.h"

namespace server {

// Stores single values by name. A game can derive a store of its own from this class, like from StorageObject. Its
// Fields() must list the four maps.
template <class T>
class BaseStorageKeyValueStore : public StorageObject<T> {
 public:
  std::map<std::string, std::string> StringValues;
  std::map<std::string, int> IntValues;
  std::map<std::string, double> DoubleValues;
  std::map<std::string, bool> BoolValues;
};

// A ready-made store for code without a storage object of its own. Synchronized between the player's devices. If two
// devices have changed it, the server's whole store wins.
class StorageKeyValueStore : public BaseStorageKeyValueStore<StorageKeyValueStore> {
 public:
  static constexpr const char* Key = "kvstore";
  static const base::Record& Fields();
};

}  // namespace server
