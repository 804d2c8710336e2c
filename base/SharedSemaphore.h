#pragma once
#include <deque>
#include <mutex>

#include "base/SharedTask.h"

namespace base {

// Lets a number of tasks in at a time; the others wait in line without holding a thread.
class SharedSemaphore {
 public:
  explicit SharedSemaphore(int places) : free_(places) {}

  SharedTask<> Enter(CancellationToken token = {});  // cancelled: the caller is not in
  bool TryEnter();                                   // only if that needs no waiting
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
