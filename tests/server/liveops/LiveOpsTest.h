#pragma once
#include <gtest/gtest.h>

#include <functional>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "server/accounts/UnsyncedChangesBeforeLogout.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/liveops/FeatureInstanceModule.h"
#include "server/liveops/PostAuthInitCoordinator.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/TestClient.h"

// Runs the module of one live feature for each test, with the stand-in server. Derived fixtures prepare the server's
// answers in their constructor; the module starts after that.
template <class Module>
struct LiveOpsTest : testing::Test {
  LiveOpsTest() { engine::Files::SetPlayerFolder(testing::TempDir() + "liveops"); }  // needed by the preferences
  void SetUp() override { Start(); }
  void TearDown() override {
    Stop();
    server::NakamaAnalyticsTracker::ResetForDomain();
  }
  void Start() {
    client.StartFeatureInstances();
    Module::Initialize();
    client.Connect();
    time.Pass(0);
  }
  void Stop() {
    time.WaitFor(Module::Shutdown());
    time.WaitFor(server::FeatureInstanceModule::Shutdown());
    time.WaitFor(client.server->ShutdownAsync());
  }
  // Restarts the game with only this object stored, and no player signed in.
  void Restart(server::StorageType type, const std::string& written) {
    Stop();
    client.player->Forget();
    client.storage->Invalidate();
    client.storage->Put(type, written);
    Start();
  }
  // Signs in, and returns the feature's status after `seconds`.
  server::PostAuthInitStatus SignIn(const std::string& userId, double seconds = 30) {
    time.Finish(client.player->SignIn(userId));
    time.Pass(seconds);
    const auto result = Module::ResultFor(userId);
    return result ? result->Status : server::PostAuthInitStatus::NotStarted;
  }
  // Uploads like a sign-out. Returns false if the server still lacks some changes.
  bool TellBeforeLogout() {
    time.Finish(server::UnsyncedChangesBeforeLogout::UploadAsync(5000, {}));
    return !server::UnsyncedChangesBeforeLogout::HasUnsyncedChanges();
  }
  // Calls `listener` for each analytics event from now on.
  void Hear(std::function<void(const std::string& name, const sdk::Properties& event)> listener) {
    server::NakamaAnalyticsTracker::ResetForDomain();
    server::NakamaAnalyticsTracker::SetSender([listener](const std::string& name, const sdk::Properties& event,
                                                         const std::string&) { listener(name, event); },
                                              [](const std::string&) {});
  }

  base::LogCapture log;
  FakeTime time;
  TestClient client;
};
