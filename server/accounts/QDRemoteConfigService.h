#pragma once
#include "server/accounts/AnnouncedDeviceLink.h"
#include "server/core/DebugServices.h"
#include "server/core/clients/GrpcQDRemoteConfigClient.h"

namespace server {

// Registered in the service registry while the server client runs.
class IQDRemoteConfigService {
 public:
  virtual ~IQDRemoteConfigService() = default;
};

// A placeholder for the server's tuning by player and device, which this game does not use. Use IRemoteConfigService
// instead.
class QDRemoteConfigService : public IQDRemoteConfigService, public IQDRemoteConfigDebugService {
 public:
  QDRemoteConfigService(const std::shared_ptr<IQDRemoteConfigClient>& client,
                        const std::shared_ptr<IAccountClient>& accountClient,
                        const std::shared_ptr<sdk::IIdentityService>& identityService,
                        const std::shared_ptr<const NakamaSettingsAsset>& settings,
                        const std::shared_ptr<IAnnouncedAccountGate>& gate,
                        const std::shared_ptr<AnnouncedDeviceLink>& deviceLink) {
    base::Given(client, "client");
    base::Given(accountClient, "accountClient");
    base::Given(identityService, "identityService");
    base::Given(settings, "settings");
    base::Given(gate, "gate");
    base::Given(deviceLink, "deviceLink");
  }
};

}  // namespace server
