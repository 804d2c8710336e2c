#pragma once
#include <optional>
#include <vector>

#include "server/storage/StorageObject.h"

namespace server {

// The list of everything that is stored. The application makes it and puts it into the service registry before the
// server client starts; it does not change afterwards. Throws when two rows have the same key.
class StorageTypeRegistry {
 public:
  using Definition = StorageObjectDefinition;
  explicit StorageTypeRegistry(std::vector<Definition> definitions);

  const std::vector<Definition>& GetTypes() const { return definitions_; }
  const Definition* Find(const std::string& key) const;  // none when there is no such row
  const Definition* Find(StorageType type) const;
  const Definition& Get(StorageType type) const;  // throws when there is no such row

  // The keys that the server has, in the order of the list.
  const std::vector<std::string>& KeyScope() const { return keyScope_; }
  bool IsSynced(const std::string& key) const;

 private:
  std::vector<Definition> definitions_;
  std::vector<std::string> keyScope_;
};

}  // namespace server
