#pragma once
#include <functional>

#include "server/liveops/gifts/IGiftsClient.h"

namespace server {

class GiftsService : public IGiftsService, public std::enable_shared_from_this<GiftsService> {
 public:
  explicit GiftsService(std::shared_ptr<IGiftsClient> client);

  base::SharedTask<> ShutdownAsync() override { return base::AllOf({}); }  // nothing to release
  bool IsReady() const override { return client_->IsReady(); }
  base::FreeTask<Pending> GetPendingGiftsAsync(base::CancellationToken token = {}) override;
  // Raises OnPendingGiftsAfterAuth if there are gifts, unless another player has signed in during the call.
  base::FreeTask<> FetchPendingGiftsAfterAuthAsync(base::CancellationToken token,
                                                   std::function<bool()> isCurrentUser = {});

 private:
  const std::shared_ptr<IGiftsClient> client_;
  const base::MainThread* const main_ = base::MainThread::Current();  // the thread for raising events
};

}  // namespace server
