#pragma once
#include <memory>
#include <vector>

#include "sdk/core/ConnectivityService.h"
#include "sdk/core/IKeychainService.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/OstraLifecycleService.h"
#include "sdk/identity/IIdentityService.h"
#include "server/core/INakamaApiService.h"
#include "server/core/calls/INakamaChannelFactory.h"
#include "server/core/settings/NakamaSettingsAsset.h"
#include "server/start/NakamaServiceRegistrar.h"

namespace server {
class INakamaAuthenticator;
class IPlayerProfileClient;
class NakamaServer;
class PlayerProfileService;
class PresenceService;

// Creates the objects of the server client: the server object, the clients of its services, NakamaAuthenticationHandler
// and the services for the game. NakamaPackage creates a new bootstrap at each start, and owns it. Main thread only.
class NakamaGrpcBootstrap : public std::enable_shared_from_this<NakamaGrpcBootstrap> {
 public:
  struct Needs {
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<sdk::OstraLifecycleService> lifecycleService = {};
    std::shared_ptr<sdk::IIdentityService> identityService = {};
    std::shared_ptr<sdk::ITrustedTimeService> trustedTimeService = {};
    std::shared_ptr<sdk::IKeychainService> keychainService = {};
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};
    std::function<INakamaApiEvents::OnLogoutDelegate> onLogout = {};
  };
  NakamaGrpcBootstrap(std::shared_ptr<NakamaServiceRegistrar> registrar,
                      std::vector<std::shared_ptr<INakamaAuthenticator>> extraAuthenticators,
                      std::shared_ptr<INakamaChannelFactory> channels);
  void Initialize(const Needs& needs);  // throws on failure; the package then destroys what was created
  void StopListening();                 // unsubscribes from sign-outs and from OnClearLocalData
  // Deletes the copy of the player's profile on this device. Called by the API service's event of the same name.
  base::SharedTask<> OnClearLocalData();

  // Null before Initialize, or if Initialize has failed before creating the object.
  const std::shared_ptr<NakamaServer>& Server() const { return server_; }
  const std::shared_ptr<INakamaApiService>& ApiService() const { return apiService_; }
  const std::shared_ptr<PlayerProfileService>& PlayerProfile() const { return playerProfileService_; }
  const std::shared_ptr<PresenceService>& Presence() const { return presenceService_; }

 private:
  struct Context;  // everything that one Initialize creates
  Context CreateContext(const Needs& needs) const;
  static std::shared_ptr<PlayerProfileService> CreatePlayerProfileService(
      const Needs& needs, const std::shared_ptr<IPlayerProfileClient>& client);
  static void ApplyGameTimeEndpoint(const Needs& needs);
  void AddInterceptors(const Needs& needs, const Context& context) const;
  static void RegisterClients(const Context& context);
  void RegisterServices(const Needs& needs, const Context& context);

  const std::shared_ptr<NakamaServiceRegistrar> registrar_;
  const std::vector<std::shared_ptr<INakamaAuthenticator>> extraAuthenticators_;
  const std::shared_ptr<INakamaChannelFactory> channels_;
  std::shared_ptr<NakamaServer> server_;
  std::shared_ptr<INakamaApiService> apiService_;
  std::shared_ptr<PlayerProfileService> playerProfileService_;
  std::shared_ptr<PresenceService> presenceService_;
  std::uint64_t onLogout_ = 0;
};

}  // namespace server
