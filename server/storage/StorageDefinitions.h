#pragma once
#include <set>

#include "server/storage/StorageTypeRegistry.h"

namespace server {

// Looks up the registry's definitions by key and by class. Immutable.
class StorageDefinitions {
 public:
  using Definition = StorageObjectDefinition;
  explicit StorageDefinitions(const IStorageTypeRegistry& registry);  // throws if a key is defined twice

  const Definition* Find(const std::string& key) const;  // null if there is none
  const Definition* Find(StorageType type) const;        // the first definition of the class, or null
  const Definition& Get(StorageType type) const;         // throws if there is none

  std::set<std::string> KeysOfAllAccounts() const;  // see StorageObject::IsOfAllAccounts

  // The keys that are synchronized, in the order of the registry. Each class has only one object in memory: if it is
  // defined with several keys, only the first key can be synchronized.
  const std::vector<std::string>& KeyScope() const { return keyScope_; }
  const Definition* FindSynced(const std::string& key) const;  // null if the key is not synchronized
  bool IsSynced(const std::string& key) const { return FindSynced(key) != nullptr; }

 private:
  void Register(Definition definition);

  std::vector<Definition> definitions_;
  std::vector<std::string> keyScope_;
};

}  // namespace server
