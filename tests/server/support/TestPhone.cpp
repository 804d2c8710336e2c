#include "tests/server/support/TestPhone.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/platform/Preferences.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/auth/PreferredIdStore.h"
#include "server/core/calls/GrpcChannelFactory.h"
#include "server/core/clients/QdParams.h"

using namespace server;

TestPhone::TestPhone() : TestInstallation(std::make_shared<GrpcChannelFactory>()) {
  base::MainThread::Adopt();
  QdParamsFactory::SetMainThreadContext(base::MainThread::Current());
  settings->authRetryBaseDelayMs = 2;
  settings->authRetryMaxDelayMs = 10;
  settings->initTimeoutMs = 20000;
  Start();
}
TestPhone::~TestPhone() {
  ShutDown();
  api = nullptr;
  handler = nullptr;
  server = nullptr;
  // Running work still owns the server object, and may need this thread.
  const auto hasEnded = [&] { return std::ranges::all_of(launches_, [](const auto& one) { return one.expired(); }); };
  for (const double end = base::Uptime() + 20; !hasEnded() && base::Uptime() < end;) {
    if (!base::MainThread::RunPosted()) std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  EXPECT_TRUE(hasEnded());
  QdParamsFactory::SetMainThreadContext(nullptr);
  base::MainThread::Abandon();
}

void TestPhone::ShutDown() {
  WaitFor(base::Delay(5));  // otherwise cut calls would be repeated for seconds
  WaitFor(server->ShutdownAsync());
}

void TestPhone::Start() {
  Wire(connection_.Url());
  launches_.push_back(server);
  api = std::make_shared<NakamaApiService>(Needs());
}

void TestPhone::Launch() {
  ShutDown();
  Start();
}

void TestPhone::TakeAnother(const std::string& deviceId) {
  ShutDown();
  engine::Preferences::DeleteAll();
  NakamaAutoAuthSuppress::Forget();
  PreferredIdStore::Forget();
  keychain->Forget();
  identity->deviceId = identity->formerId = deviceId;
  Start();
}

bool TestPhone::WaitFor(const base::AnySharedTask& task) {
  for (const double end = base::Uptime() + 120; !task.HasEnded() && base::Uptime() < end;) {
    if (!base::MainThread::RunPosted()) std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  return task.HasEnded();
}
