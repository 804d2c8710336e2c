#include "server/storage/StorageTypeRegistry.h"

#include <algorithm>

#include "base/Errors.h"

namespace server {

StorageTypeRegistry::StorageTypeRegistry(std::vector<Definition> definitions) {
  for (Definition& definition : definitions) {
    if (Find(definition.Key)) throw base::InvalidOperation("Type for key " + definition.Key + " already registered");
    if (!definition.LocalOnly) keyScope_.push_back(definition.Key);
    definitions_.push_back(std::move(definition));
  }
}

const StorageObjectDefinition* StorageTypeRegistry::Find(const std::string& key) const {
  const auto found = std::ranges::find(definitions_, key, &Definition::Key);
  return found == definitions_.end() ? nullptr : &*found;
}
const StorageObjectDefinition* StorageTypeRegistry::Find(StorageType type) const {
  const auto found = std::ranges::find(definitions_, type, &Definition::Type);
  return found == definitions_.end() ? nullptr : &*found;
}
const StorageObjectDefinition& StorageTypeRegistry::Get(StorageType type) const {
  const Definition* found = Find(type);
  if (!found) throw base::InvalidOperation("No key registered for type " + type.Name());
  return *found;
}

bool StorageTypeRegistry::IsSynced(const std::string& key) const {
  const Definition* found = Find(key);
  return found && !found->LocalOnly;
}

}  // namespace server
