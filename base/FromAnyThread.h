#pragma once
#include <utility>

#include "base/MainThread.h"

namespace base {

// Wraps a callback for a service that may answer on any thread. The callback runs on the main thread: at once if the
// service answers there, otherwise in one of the next frames.
template <class Callback>
auto FromAnyThread(Callback callback) {
  return [callback = std::move(callback)]<class... Args>(const Args&... args) {
    if (MainThread::IsCurrent()) return callback(args...);
    MainThread::Post([callback, args...] { callback(args...); });
  };
}

}  // namespace base
