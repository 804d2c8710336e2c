#pragma once
#include "server/accounts/NakamaApiService.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/TestDevice.h"

// A phone with the game, over a real connection and in real time. The test's thread is the game's main thread.
class TestPhone : public TestInstallation {
 public:
  TestPhone();
  ~TestPhone();
  void Launch();  // as a new start of the game; the first one has happened
  // Another phone of the same player: it knows nothing yet. The server stays.
  void TakeAnother(const std::string& deviceId);

  bool WaitFor(const base::AnySharedTask& task);  // false when it takes minutes
  template <class T>
  T Finish(const base::SharedTask<T>& task) {
    if (!WaitFor(task)) throw std::runtime_error("This takes too long.");
    return task.Result();
  }
  std::shared_ptr<server::NakamaApiService> api;

 private:
  void Start();
  void ShutDown();
  const StandInNetwork connection_{standIn};
  std::vector<std::weak_ptr<server::NakamaServer>> launches_;
};
