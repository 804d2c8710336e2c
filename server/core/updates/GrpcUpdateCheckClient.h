#pragma once
#include <string>

#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/core/updates/UpdateCheck.h"

namespace server {

// Asks whether the server still supports this version of the game. Waits ten seconds at most.
class IUpdateCheckClient : public virtual INakamaClient {
 public:
  virtual base::FreeTask<UpdateCheckResponse> UpdateCheck(MobilePlatform platform, std::string currentVersion,
                                                          base::CancellationToken token = {}) = 0;
};

class GrpcUpdateCheckClient : public IUpdateCheckClient, public GrpcNakamaClientBase {
 public:
  base::FreeTask<UpdateCheckResponse> UpdateCheck(MobilePlatform platform, std::string currentVersion,
                                                  base::CancellationToken token) override;
};

}  // namespace server
