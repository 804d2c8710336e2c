#pragma once
#include "sdk/core/Result.h"
#include "server/liveops/FeatureInstance.h"

namespace server {

enum class FeatureInstanceError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3, InvalidArgument = 4 };
const base::EnumNames& NamesOf(FeatureInstanceError);

// Lists the feature instances that the server has for the player now, for all live features. Registered in the service
// registry while the server client runs. Thread-safe; never throws.
class IFeatureInstanceService {
 public:
  using ListResult = sdk::Result<FeatureInstanceListResult, FeatureInstanceError>;
  virtual ~IFeatureInstanceService() = default;
  // Returns the cached answer of the server, or asks the server if there is none since the latest sign-in. A failed
  // request is repeated once, immediately.
  virtual base::FreeTask<ListResult> List(base::CancellationToken token = {}) = 0;
  virtual void InvalidateListCache() = 0;
};

}  // namespace server
