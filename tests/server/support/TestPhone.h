#pragma once
#include "server/accounts/NakamaApiService.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/TestDevice.h"

// A phone with the game, over a real connection and in real time. The test's thread is the game's main thread.
class TestPhone : public TestInstallation {
 public:
  TestPhone();
  ~TestPhone();
  void Launch();  // restarts the game; the constructor has launched it once
  // Continues on another phone of the same player, which has no data yet. The server stays the same.
  void TakeAnother(const std::string& deviceId);

  bool WaitFor(const base::AnySharedTask& task);  // returns false if it takes minutes
  template <class T>
  T Finish(const base::SharedTask<T>& task) {
    if (!WaitFor(task)) throw std::runtime_error("The task did not end in time.");
    return task.Result();
  }
  std::shared_ptr<server::NakamaApiService> api;

 private:
  void Start();
  void ShutDown();
  const StandInNetwork connection_{standIn};
  std::vector<std::weak_ptr<server::NakamaServer>> launches_;
};
