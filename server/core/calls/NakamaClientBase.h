#pragma once
#include <atomic>
#include <memory>

#include "base/SharedEvent.h"
#include "server/core/calls/INakamaClient.h"

namespace server {

// The base class of all typed clients. A running call keeps its client alive.
class NakamaClientBase : public virtual INakamaClient, public std::enable_shared_from_this<NakamaClientBase> {
 public:
  bool IsReady() const override { return isReady_; }
  using OnIsReadyDelegate = void();
  base::SharedEvent<OnIsReadyDelegate> OnIsReadyEvent{"OnIsReadyEvent"};  // raised at most once

 protected:
  void MarkReady();

 private:
  std::atomic<bool> isReady_ = false;
};

}  // namespace server
