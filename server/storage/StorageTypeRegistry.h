#pragma once
#include <functional>
#include <vector>

#include "server/storage/StorageObject.h"

namespace server {
class IConflictResolver;

// Data that each user of the device has for himself.
struct UserObjectDefinition {
  const std::string Key;
  const StorageType Type;
};

// What is stored, and who has the game's say when two devices disagree. The application puts one into the service
// registry before the server client starts; the storage asks for the lists once.
class IStorageTypeRegistry {
 public:
  virtual ~IStorageTypeRegistry() = default;
  virtual std::vector<StorageObjectDefinition> GetTypes() const = 0;
  virtual std::vector<UserObjectDefinition> GetUserTypes() const = 0;
  virtual std::shared_ptr<IConflictResolver> ConflictResolver() const = 0;  // asked again for each account
};

// The same from a list. Without a resolver of the game the server's copies are taken.
class StorageTypeRegistry : public IStorageTypeRegistry {
 public:
  using MakeResolver = std::function<std::shared_ptr<IConflictResolver>()>;
  explicit StorageTypeRegistry(std::vector<StorageObjectDefinition> types, MakeResolver makeResolver = nullptr,
                               std::vector<UserObjectDefinition> userTypes = {})
      : types_(std::move(types)), userTypes_(std::move(userTypes)), makeResolver_(std::move(makeResolver)) {}

  std::vector<StorageObjectDefinition> GetTypes() const override { return types_; }
  std::vector<UserObjectDefinition> GetUserTypes() const override { return userTypes_; }
  std::shared_ptr<IConflictResolver> ConflictResolver() const override;

 private:
  const std::vector<StorageObjectDefinition> types_;
  const std::vector<UserObjectDefinition> userTypes_;
  const MakeResolver makeResolver_;
};

}  // namespace server
