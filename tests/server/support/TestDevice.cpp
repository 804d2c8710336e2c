#include "tests/server/support/TestDevice.h"

#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "server/accounts/GrpcAccountClient.h"
#include "server/auth/GrpcNakamaApiClient.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/auth/PreferredIdStore.h"
#include "server/auth/SessionRecoveryInterceptor.h"
#include "server/core/updates/GrpcUpdateCheckClient.h"

using namespace server;

TestInstallation::TestInstallation(std::shared_ptr<INakamaChannelFactory> channels) : channels_(std::move(channels)) {
  const char* folder = std::getenv("TEST_TMPDIR");
  engine::Files::SetPlayerFolder(std::string(folder ? folder : "/tmp/") + "device");
  engine::Preferences::DeleteAll();
  NakamaAutoAuthSuppress::Forget();
  PreferredIdStore::Forget();
  settings->maxAuthRetries = 2;
}

std::string TestInstallation::ComeFromEarlierRelease(bool isSessionGood) {
  identity->formerId = "former";
  const int usualSeconds = std::exchange(accounts.sessionSeconds, isSessionGood ? accounts.sessionSeconds : 1);
  const Session session = accounts.SignIn("former");
  accounts.sessionSeconds = usualSeconds;
  if (!isSessionGood) accounts.ForgetRefreshTokens();
  keychain->SetString("nakama.token", session.Token);
  keychain->SetString("nakama.refresh_token", session.RefreshToken);
  return session.UserId;
}

TestDevice::TestDevice() { Wire("memory"); }
TestDevice::~TestDevice() { time.WaitFor(server->ShutdownAsync()); }
void TestDevice::Launch() {
  time.WaitFor(server->ShutdownAsync());
  Wire("memory");
}

void TestInstallation::Wire(const std::string& url) {
  settings->devServer = {.host = url, .serverKey = "key"};
  server = std::make_shared<NakamaServer>(channels_ ? channels_ : standIn, std::make_shared<TestTime>(), "1.0");
  handler = std::make_shared<NakamaAuthenticationHandler>(
      NakamaAuthenticationHandler::Needs{.server = server,
                                         .settings = settings,
                                         .identityService = identity,
                                         .keychainService = keychain,
                                         .trackerRegistry = trackers,
                                         .connectivityService = network,
                                         .customAuthenticators = ownLogins});
  server->SetSessionProvider(handler);
  server->AddInterceptor(std::make_shared<SessionRecoveryInterceptor>(SessionRecoveryInterceptor::Needs{
      .sessionRecovery = handler,
      .sessionProvider = handler,
      .tryStartReplay = [weak = std::weak_ptr(handler)](
                            const auto& session,
                            const auto& start) { return weak.lock()->TryStartSessionReplay(session, start); },
      .getSentAt = [] { return std::string("0"); },
      .recoveryWaitMs = 60000,
      .beginReplayDebug = [diagnostics = handler->RecoveryDiagnostics()](
                              const auto& called) { return diagnostics->BeginReplay(called); }}));
  server->RegisterClient<IAccountClient>(std::make_shared<GrpcAccountClient>());
  server->RegisterClient<INakamaApiClient>(std::make_shared<GrpcNakamaApiClient>());
  server->RegisterClient<IUpdateCheckClient>(std::make_shared<GrpcUpdateCheckClient>());
  handler->OnAuthenticationCompleted().Add(
      "test", [this](const std::string& user, bool recovered) { known.push_back(user + (recovered ? " again" : "")); });
}
