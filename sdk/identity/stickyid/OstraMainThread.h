#pragma once
#include "base/MainThread.h"

namespace game {

// Where the phone may be asked for ids: on the main thread, or anywhere while none is known, as in a tool.
struct OstraMainThread {
  static bool IsCurrent() { return base::MainThread::IsCurrent() || !base::MainThread::IsKnown(); }
};

}  // namespace game
