#pragma once
#include <functional>
#include <string>
#include <vector>

#include "server/core/NakamaModuleApi.h"
#include "server/core/SimpleName.h"

namespace server {

// Adds the services of the server client to the service registry at a start, and removes them at the shutdown. A
// service that has replaced one of them stays registered. If the client was started again, nothing is removed.
class NakamaServiceRegistrar {
 public:
  NakamaServiceRegistrar(int generation, std::function<bool(int generation)> isCurrent)
      : generation_(generation), isCurrent_(std::move(isCurrent)) {}

  template <class Service>
  void Register(std::type_identity_t<std::shared_ptr<Service>> service) {  // throws if the service exists
    sdk::MorvikTevlaServices::Add<Service>(service);
    owned_.push_back({SimpleName(typeid(Service)), [service] { RemoveIfCurrent<Service>(service); }});
  }
  void RemoveOwnedRegistrations();  // removes the newest first

 private:
  struct OwnedServiceRegistration {
    std::string contract;
    std::function<void()> removeIfOwned;
  };
  const int generation_;
  const std::function<bool(int)> isCurrent_;
  std::vector<OwnedServiceRegistration> owned_;
};

}  // namespace server
