#pragma once
#include "base/MainThread.h"

namespace sdk {

// Tells whether the phone may be asked for ids on the current thread. Only the main thread may ask. In a program
// without a main thread that base::MainThread knows, such as a tool, every thread may.
struct OstraMainThread {
  static bool IsCurrent() { return base::MainThread::IsCurrent() || !base::MainThread::IsKnown(); }
};

}  // namespace sdk
