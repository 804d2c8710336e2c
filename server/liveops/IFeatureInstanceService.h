#pragma once
#include "sdk/core/Result.h"
#include "server/liveops/FeatureInstance.h"

namespace server {

enum class FeatureInstanceError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3, InvalidArgument = 4 };
const base::EnumNames& NamesOf(FeatureInstanceError);

// Answers for every live feature what the server has for the player now. Found in the service registry while the server
// client runs. From any thread; never throws.
class IFeatureInstanceService {
 public:
  using ListResult = sdk::Result<FeatureInstanceListResult, FeatureInstanceError>;
  virtual ~IFeatureInstanceService() = default;
  // Asks the server once for each player and sign-in; a failed call is repeated once at once.
  virtual base::SharedTask<ListResult> List(base::CancellationToken token = {}) = 0;
  virtual void InvalidateListCache() = 0;
};

}  // namespace server
