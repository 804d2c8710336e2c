#include "base/SharedSemaphore.h"

namespace base {

SharedTask<> SharedSemaphore::Enter(CancellationToken token) {
  const SharedCompletion<> place;
  if (token.IsCancelled()) {
    place.TryCancel(token);
    return place.Task();
  }
  {
    const std::lock_guard lock(line_->mutex);
    if (free_ > 0) {
      --free_;
      place.TrySucceed();
      return place.Task();
    }
    line_->waiting.push_back(place);
  }
  place.CancelWith(token, [line = line_] {
    const std::lock_guard lock(line->mutex);
    std::erase_if(line->waiting, [](const SharedCompletion<>& one) { return one.Task().HasEnded(); });
  });
  return place.Task();
}

bool SharedSemaphore::TryEnter() {
  const std::lock_guard lock(line_->mutex);
  if (free_ <= 0) return false;
  --free_;
  return true;
}

void SharedSemaphore::Leave(int places) {
  const std::lock_guard lock(line_->mutex);
  for (; places > 0; --places) {
    bool taken = false;
    while (!taken && !line_->waiting.empty()) {
      taken = line_->waiting.front().TrySucceed();
      line_->waiting.pop_front();
    }
    if (!taken) ++free_;
  }
}

}  // namespace base
