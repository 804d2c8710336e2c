#pragma once
#include <functional>
#include <vector>

#include "server/storage/StorageObject.h"

namespace server {
class IConflictResolver;

// Names a class of data that the game itself stores for each player on the device. The storage does not store such
// data. It only checks that no two definitions have the same key.
struct UserObjectDefinition {
  const std::string Key;
  const StorageType Type;
};

// Lists the stored classes, and provides the resolver for conflicts between devices. The application registers one in
// the service registry before the server client starts. The storage reads the lists once.
class IStorageTypeRegistry {
 public:
  virtual ~IStorageTypeRegistry() = default;
  virtual std::vector<StorageObjectDefinition> GetTypes() const = 0;
  virtual std::vector<UserObjectDefinition> GetUserTypes() const = 0;
  virtual std::shared_ptr<IConflictResolver> ConflictResolver() const = 0;  // called again for each account
};

// Implements the registry with given lists. Without `makeResolver` the server's copies win.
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
