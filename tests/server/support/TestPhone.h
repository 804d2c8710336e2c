#pragma once
#include <chrono>
#include <memory>
#include <thread>

#include "base/Time.h"
#include "server/core/GrpcChannelFactory.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/TestDevice.h"

// One device over a real connection, in real time, with several threads at once.
class TestPhone : public TestInstallation {
 public:
  TestPhone() : TestInstallation(std::make_shared<server::GrpcChannelFactory>()) {
    base::MainThread::Adopt();
    settings->authRetryBaseDelayMs = 2;
    settings->authRetryMaxDelayMs = 10;
    settings->initTimeoutMs = 20000;
    Wire(connection_.Url());
  }
  ~TestPhone() {
    WaitFor(server->ShutdownAsync());
    base::MainThread::Abandon();
  }
  void Launch() {  // as a new start of the game; the first one has happened
    WaitFor(server->ShutdownAsync());
    Wire(connection_.Url());
  }
  bool WaitFor(const base::AnySharedTask& task) {  // as the game's main thread
    for (const double end = base::Uptime() + 120; !task.HasEnded() && base::Uptime() < end;) {
      if (!base::MainThread::RunPosted()) std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return task.HasEnded();
  }
  template <class T>
  T Finish(const base::SharedTask<T>& task) {  // throws what the task throws
    if (!WaitFor(task)) throw std::runtime_error("The task has not ended.");
    return task.Result();
  }

 private:
  const StandInNetwork connection_{standIn};
};
