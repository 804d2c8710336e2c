#pragma once
#include "base/Log.h"
#include "server/accounts/AccountNeeds.h"
#include "server/core/NakamaServer.h"
#include "tests/base/support/FakeTime.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/support/StandInAccounts.h"

// The game's way to a session on one device, with a stand-in server behind it. Only keychain, preferences and the
// server remember anything from one launch to the next.
class TestInstallation {
 public:
  // Through memory, or with the factory of real channels and the address of a StandInNetwork.
  explicit TestInstallation(std::shared_ptr<server::INakamaChannelFactory> channels = nullptr);

  // Before the first launch of today's release: the account of the player, whose id this gives, knows this device by a
  // former id, and a session of his lies in the keychain; also one that the server does not take any more.
  std::string ComeFromEarlierRelease(bool isSessionGood = true);
  std::size_t Asked(const std::string& method) const { return standIn->WasAsked(method).size(); }

  // For whatever is done with the player's account in this launch.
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
  server::NakamaAuthProviderManager::Authenticators ownLogins;  // of the game; from the next launch on
  std::shared_ptr<server::NakamaServer> server;
  std::shared_ptr<server::NakamaAuthenticationHandler> handler;
  std::vector<std::string> known;  // whom the game was told about: "7", or "7 again"

 protected:
  void Wire(const std::string& url);  // a start of the game, after the server object of the last one was shut down

 private:
  const std::shared_ptr<server::INakamaChannelFactory> channels_;
};

// The same in a time that the test rules, with a server in memory.
class TestDevice : private FakeTime, public TestInstallation {
 public:
  TestDevice();
  ~TestDevice();

  void Launch();  // as a new start of the game; the first one has happened
  server::NakamaInitEventArgs Initialize() { return time.Finish(handler->InitializeAsync()); }

  FakeTime& time = *this;
  const base::LogCapture log;
};
