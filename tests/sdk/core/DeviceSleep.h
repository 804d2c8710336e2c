#pragma once
#include <atomic>

// How long the device has slept, for all code in these tests that asks the system.
struct DeviceSleep {
  inline static std::atomic<int> seconds = 0;
};
