#include "tests/server/support/TestDevice.h"

#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "server/accounts/GrpcAccountClient.h"
#include "server/auth/GrpcNakamaApiClient.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/auth/PreferredIdStore.h"
#include "server/auth/SessionRecoveryInterceptor.h"
#include "server/core/GrpcUpdateCheckClient.h"

using namespace server;

TestDevice::TestDevice() {
  const char* folder = std::getenv("TEST_TMPDIR");
  engine::Files::SetPlayerFolder(std::string(folder ? folder : "/tmp/") + "device");
  engine::Preferences::DeleteAll();
  NakamaAutoAuthSuppress::Forget();
  PreferredIdStore::Forget();
  settings->maxAuthRetries = 2;
  Launch();
}
TestDevice::~TestDevice() { time.WaitFor(server->ShutdownAsync()); }

void TestDevice::Launch() {
  if (server) time.WaitFor(server->ShutdownAsync());
  server = std::make_shared<NakamaServer>(standIn, std::make_shared<TestTime>(), "1.0");
  handler = std::make_shared<NakamaAuthenticationHandler>(
      NakamaAuthenticationHandler::Needs{.server = server,
                                         .settings = settings,
                                         .identityService = identity,
                                         .keychainService = keychain,
                                         .trackerRegistry = std::make_shared<NakamaTrackerRegistry>(),
                                         .connectivityService = network,
                                         .environment = {.host = "memory", .serverKey = "key"}});
  server->SetSessionProvider(handler);
  server->AddInterceptor(std::make_shared<SessionRecoveryInterceptor>(SessionRecoveryInterceptor::Needs{
      .sessionRecovery = handler,
      .sessionProvider = handler,
      .tryStartReplay = [weak = std::weak_ptr(handler)](
                            const auto& session,
                            const auto& start) { return weak.lock()->TryStartSessionReplay(session, start); },
      .getSentAt = [] { return std::string("0"); },
      .recoveryWaitMs = 60000}));
  server->RegisterClient<IAccountClient>(std::make_shared<GrpcAccountClient>());
  server->RegisterClient<INakamaApiClient>(std::make_shared<GrpcNakamaApiClient>());
  server->RegisterClient<IUpdateCheckClient>(std::make_shared<GrpcUpdateCheckClient>());
  handler->OnAuthenticationCompleted.Add(
      "test", [this](const std::string& user, bool recovered) { known.push_back(user + (recovered ? " again" : "")); });
}
