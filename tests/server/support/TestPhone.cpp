#include "tests/server/support/TestPhone.h"

#include <thread>

#include "base/Time.h"
#include "server/core/GrpcChannelFactory.h"

TestPhone::TestPhone() : TestInstallation(std::make_shared<server::GrpcChannelFactory>()) {
  base::MainThread::Adopt();
  settings->authRetryBaseDelayMs = 2;
  settings->authRetryMaxDelayMs = 10;
  settings->initTimeoutMs = 20000;
  Wire(connection_.Url());
}

TestPhone::~TestPhone() {
  WaitFor(server->ShutdownAsync());
  base::MainThread::Abandon();
}

bool TestPhone::WaitFor(const base::AnySharedTask& task) const {
  for (const double end = base::Uptime() + 120; !task.HasEnded() && base::Uptime() < end;) {
    if (!base::MainThread::RunPosted()) std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  return task.HasEnded();
}
