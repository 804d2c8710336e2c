#include "server/storage/StorageDefinitions.h"

#include <algorithm>

#include "base/Errors.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

StorageDefinitions::StorageDefinitions(const IStorageTypeRegistry& registry) {
  for (Definition& definition : registry.GetTypes()) Register(std::move(definition));
  if (keyScope_.empty()) {
    Log().Info("No synced storage types are registered; every sync completes locally without a handshake.");
  }
  std::set<std::string> userKeys;
  for (const UserObjectDefinition& definition : registry.GetUserTypes()) {
    if (!userKeys.insert(definition.Key).second) {
      throw base::InvalidOperation("User type for key " + definition.Key + " already registered");
    }
    Log().Info("Registered user type {} for key {}", definition.Type.Name(), definition.Key);
  }
}

void StorageDefinitions::Register(Definition definition) {
  if (Find(definition.Key)) throw base::InvalidOperation("Type for key " + definition.Key + " already registered");
  Log().Info("Registered type {} for key {}", definition.Type.Name(), definition.Key);
  if (!definition.LocalOnly && !Find(definition.Type)) keyScope_.push_back(definition.Key);
  definitions_.push_back(std::move(definition));
}

const StorageObjectDefinition* StorageDefinitions::Find(const std::string& key) const {
  const auto found = std::ranges::find(definitions_, key, &Definition::Key);
  return found == definitions_.end() ? nullptr : &*found;
}
const StorageObjectDefinition* StorageDefinitions::Find(StorageType type) const {
  const auto found = std::ranges::find(definitions_, type, &Definition::Type);
  return found == definitions_.end() ? nullptr : &*found;
}
const StorageObjectDefinition& StorageDefinitions::Get(StorageType type) const {
  const Definition* found = Find(type);
  if (!found) throw base::InvalidOperation("No key registered for type " + type.Name());
  return *found;
}

std::set<std::string> StorageDefinitions::KeysOfAllAccounts() const {
  std::set<std::string> keys;
  for (const Definition& definition : definitions_) {
    if (definition.LocalOnly && definition.Type.IsOfAllAccounts()) keys.insert(definition.Key);
  }
  return keys;
}

const StorageObjectDefinition* StorageDefinitions::FindSynced(const std::string& key) const {
  return std::ranges::find(keyScope_, key) == keyScope_.end() ? nullptr : Find(key);
}

}  // namespace server
