#pragma once
#include "base/Log.h"
#include "server/accounts/AccountNeeds.h"
#include "server/core/NakamaServer.h"
#include "tests/base/support/FakeTime.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/support/StandInAccounts.h"

// Signs in to a stand-in server like the game on one device. Between launches only the keychain, the preferences and
// the server keep their data.
class TestInstallation {
 public:
  // Connects in memory, or with a factory of real channels and the address of a StandInNetwork.
  explicit TestInstallation(std::shared_ptr<server::INakamaChannelFactory> channels = nullptr);

  // Call before the first launch, to simulate an update from an earlier release: the player's account knows this device
  // by a former id, and the keychain has a session. `isSessionGood` tells whether the server still accepts it. Returns
  // the account's user id.
  std::string ComeFromEarlierRelease(bool isSessionGood = true);
  std::size_t Asked(const std::string& method) const { return standIn->WasAsked(method).size(); }

  // For operations on the player's account in this launch.
  server::AccountNeeds Needs() const {
    return {.handler = handler, .server = server, .identityService = identity, .settings = settings};
  }

  const std::shared_ptr<StandInServer> standIn = std::make_shared<StandInServer>();
  StandInAccounts accounts{standIn};
  const std::shared_ptr<server::NakamaSettingsAsset> settings = std::make_shared<server::NakamaSettingsAsset>();
  const std::shared_ptr<TestIdentity> identity = std::make_shared<TestIdentity>();
  const std::shared_ptr<TestKeychain> keychain = std::make_shared<TestKeychain>();
  const std::shared_ptr<server::NakamaTrackerRegistry> trackers = std::make_shared<server::NakamaTrackerRegistry>();
  const std::shared_ptr<TestNetwork> network = std::make_shared<TestNetwork>();
  server::NakamaAuthProviderManager::Authenticators ownLogins;  // the game's own logins; used from the next launch on
  std::shared_ptr<server::NakamaServer> server;
  std::shared_ptr<server::NakamaAuthenticationHandler> handler;
  std::vector<std::string> known;  // the sign-ins that the game was notified of: "7", or "7 again"

 protected:
  void Wire(const std::string& url);  // starts the game after the last server object was shut down

 private:
  const std::shared_ptr<server::INakamaChannelFactory> channels_;
};

// The same with a fake clock and a server in memory.
class TestDevice : private FakeTime, public TestInstallation {
 public:
  TestDevice();
  ~TestDevice();

  void Launch();  // restarts the game; the constructor has launched it once
  server::NakamaInitEventArgs Initialize() { return time.Finish(handler->InitializeAsync()); }

  FakeTime& time = *this;
  const base::LogCapture log;
};
