#pragma once

namespace server {

// Interfaces by which the tools of testers find a service in the service registry, while its part of the client runs.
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
