#pragma once
#include "base/Log.h"
#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/core/NakamaServer.h"
#include "tests/server/support/FakeTime.h"
#include "tests/server/support/StandInAccounts.h"
#include "tests/server/support/TestIdentity.h"

// One device with the game on it, and a server in memory: the real way to a session, in a time that the test rules.
// Only keychain, preferences and the server remember anything from one launch to the next.
class TestDevice {
 public:
  TestDevice();
  ~TestDevice();

  void Launch();  // as a new start of the game; the first one has happened
  server::NakamaInitEventArgs Initialize() { return time.Finish(handler->InitializeAsync()); }
  std::size_t Asked(const std::string& method) const { return standIn->WasAsked(method).size(); }

  FakeTime time;
  const std::shared_ptr<StandInServer> standIn = std::make_shared<StandInServer>();
  StandInAccounts accounts{standIn};
  const std::shared_ptr<server::NakamaSettingsAsset> settings = std::make_shared<server::NakamaSettingsAsset>();
  const std::shared_ptr<TestIdentity> identity = std::make_shared<TestIdentity>();
  const std::shared_ptr<TestKeychain> keychain = std::make_shared<TestKeychain>();
  const std::shared_ptr<TestNetwork> network = std::make_shared<TestNetwork>();
  std::shared_ptr<server::NakamaServer> server;
  std::shared_ptr<server::NakamaAuthenticationHandler> handler;
  std::vector<std::string> known;  // whom the game was told about: "7", or "7 again"
  const base::LogCapture log;
};
