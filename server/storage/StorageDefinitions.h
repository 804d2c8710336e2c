#pragma once
#include <set>

#include "server/storage/StorageTypeRegistry.h"

namespace server {

// Finds what the registry has listed, by key and by class. It does not change.
class StorageDefinitions {
 public:
  using Definition = StorageObjectDefinition;
  explicit StorageDefinitions(const IStorageTypeRegistry& registry);  // throws when two rows have the same key

  const Definition* Find(const std::string& key) const;  // none when there is no such row
  const Definition* Find(StorageType type) const;        // the first one of the class
  const Definition& Get(StorageType type) const;         // throws when there is no such row

  std::set<std::string> KeysOfAllAccounts() const;  // see StorageObject

  // The keys that the server has, in the order of the list. Not a further one of a class: there is one live object, and
  // an older row of the other key would replace it.
  const std::vector<std::string>& KeyScope() const { return keyScope_; }
  const Definition* FindSynced(const std::string& key) const;  // none when it is no such key
  bool IsSynced(const std::string& key) const { return FindSynced(key) != nullptr; }

 private:
  void Register(Definition definition);

  std::vector<Definition> definitions_;
  std::vector<std::string> keyScope_;
};

}  // namespace server
