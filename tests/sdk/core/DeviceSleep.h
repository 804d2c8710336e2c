#pragma once
#include <atomic>

// How long the device has slept, for everybody who asks the system in these tests.
struct DeviceSleep {
  inline static std::atomic<int> seconds = 0;
};
