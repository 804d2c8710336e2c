#pragma once

namespace server {

// Empty interfaces. Each is the key by which tools for testers find a service in the service registry, while the server
// client runs.
class ILegacyMigrationDebugService {
 public:
  virtual ~ILegacyMigrationDebugService() = default;
};
class ISessionRecoveryDebugService {
 public:
  virtual ~ISessionRecoveryDebugService() = default;
};
class IPlayerProfileDebugService {
 public:
  virtual ~IPlayerProfileDebugService() = default;
};
class IInventoryDebugService {
 public:
  virtual ~IInventoryDebugService() = default;
};
class IQDRemoteConfigDebugService {
 public:
  virtual ~IQDRemoteConfigDebugService() = default;
};

}  // namespace server
