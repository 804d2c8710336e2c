#pragma once

namespace server {

// By these the tools of testers find the API service in the service registry, while its part of the work is there.
class ILegacyMigrationDebugService {
 public:
  virtual ~ILegacyMigrationDebugService() = default;
};
class ISessionRecoveryDebugService {
 public:
  virtual ~ISessionRecoveryDebugService() = default;
};

}  // namespace server
