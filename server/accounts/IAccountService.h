#pragma once
#include "base/SharedTask.h"

namespace server {

// Deletes the account of the current session, for good. Found in the service registry. The game asks INakamaApiService
// instead, which also signs out.
class IAccountService {
 public:
  virtual ~IAccountService() = default;
  virtual bool IsReady() const = 0;
  virtual base::SharedTask<> DeleteCurrentAccountAsync(base::CancellationToken token = {}) = 0;
};

}  // namespace server
