#pragma once
#include "server/core/INakamaServer.h"

namespace server {

std::string DescribeNotReady(const std::type_info& client);  // what to do about it
[[noreturn]] void ThrowNotReady(const std::type_info& client);

// A client that can be used now; else throws base::InvalidOperation, with what to do about it.
template <class Client>
std::shared_ptr<Client> GetReadyClient(const INakamaServer& server) {
  const auto client = server.TryGetClient<Client>();
  if (!client || !client->IsReady()) ThrowNotReady(typeid(Client));
  return client;
}

}  // namespace server
