#pragma once
#include <atomic>
#include <memory>

#include "base/SharedEvent.h"
#include "server/core/calls/INakamaClient.h"

namespace server {

// The root of every typed client. Its calls keep it until they have ended.
class NakamaClientBase : public virtual INakamaClient, public std::enable_shared_from_this<NakamaClientBase> {
 public:
  bool IsReady() const override { return isReady_; }
  using OnIsReadyDelegate = void();
  base::SharedEvent<OnIsReadyDelegate> OnIsReadyEvent{"OnIsReadyEvent"};  // at most once

 protected:
  void MarkReady();

 private:
  std::atomic<bool> isReady_ = false;
};

}  // namespace server
