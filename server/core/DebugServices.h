#pragma once

namespace server {

// By these the tools of testers find in the service registry the API service, while its part of the work is there, and
// the profiles.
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

}  // namespace server
