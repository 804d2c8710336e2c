#pragma once
#include <deque>
#include <mutex>

#include "base/SharedTask.h"

namespace base {

// Limits how many tasks run a section at the same time. The others wait in order, without blocking a thread.
class SharedSemaphore {
 public:
  explicit SharedSemaphore(int places) : free_(places) {}

  SharedTask<> Enter(CancellationToken token = {});  // a cancelled caller has not entered and must not call Leave
  bool TryEnter();                                   // returns false instead of waiting
  void Leave(int places = 1);

 private:
  struct Line {
    std::mutex mutex;
    std::deque<SharedCompletion<>> waiting;
  };
  std::shared_ptr<Line> line_ = std::make_shared<Line>();
  int free_;
};

}  // namespace base
