#pragma once
#include "base/MainThread.h"

namespace game {

// Whether the phone may be asked for ids: on the main thread, or on any thread if none is known, as in a tool.
struct OstraMainThread {
  static bool IsCurrent() { return base::MainThread::IsCurrent() || !base::MainThread::IsKnown(); }
};

}  // namespace game
