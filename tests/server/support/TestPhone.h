#pragma once
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/TestDevice.h"

// A device in real time, with a real connection to its stand-in server. The test's thread is the main thread.
class TestPhone : public TestInstallation {
 public:
  TestPhone();
  ~TestPhone();
  bool WaitFor(const base::AnySharedTask& task) const;  // false after two minutes
  template <class T>
  T Finish(const base::SharedTask<T>& task) const {
    if (!WaitFor(task)) throw std::runtime_error("The task does not end.");
    return task.Result();
  }

 private:
  const StandInNetwork connection_{standIn};
};
