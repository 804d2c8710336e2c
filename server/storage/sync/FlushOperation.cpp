#include "server/storage/sync/FlushOperation.h"

namespace server {

std::string Joined(const std::vector<std::string>& keys) {
  std::string all;
  for (const std::string& key : keys) all += (all.empty() ? "" : ", ") + key;
  return all;
}

}  // namespace server
