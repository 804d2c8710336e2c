#pragma once
#include "server/core/INakamaServer.h"

namespace server {

std::string DescribeNotReady(const std::type_info& client);  // explains what to do
[[noreturn]] void ThrowNotReady(const std::type_info& client);

// Returns a client that is ready. Otherwise throws base::InvalidOperation, which explains what to do.
template <class Client>
std::shared_ptr<Client> GetReadyClient(const INakamaServer& server) {
  const auto client = server.TryGetClient<Client>();
  if (!client || !client->IsReady()) ThrowNotReady(typeid(Client));
  return client;
}

}  // namespace server
