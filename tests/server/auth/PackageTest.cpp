// The whole client as a package of the SDK: it starts, ends, and starts again in one process.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/CompressedFileSystem.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PackageRegistry.h"
#include "sdk/core/PersistenceRoots.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/core/SettingsAsset.h"
#include "server/accounts/AutoAuthNakamaPackage.h"
#include "server/accounts/IAccountClient.h"
#include "server/accounts/InventoryService.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/INakamaApiService.h"
#include "server/core/NakamaInitEventArgs.h"
#include "server/core/calls/RefreshSignals.h"
#include "server/core/clients/GrpcUserClient.h"
#include "server/core/settings/NakamaDebuggerEnvironmentOverrides.h"
#include "server/core/settings/NakamaServerHosts.h"
#include "server/core/settings/NakamaSettings.h"
#include "server/core/settings/SettingsLoadGuard.h"
#include "server/liveops/IFeatureInstanceService.h"
#include "server/presence/PresenceService.h"
#include "server/start/NakamaGrpcBootstrap.h"
#include "server/start/NakamaModuleBootstrap.h"
#include "server/start/NakamaPackage.h"
#include "server/storage/IStorageService.h"
#include "tests/server/support/StandInLiveOps.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestDevice.h"

using namespace server;
using Services = sdk::MorvikTevlaServices;

namespace {
struct Package : testing::Test, TestDevice {
  Package() {
    NakamaPackage::OnSubsystemRegistration();  // a new start of the program
    sdk::SettingsAsset::ClearCache();
    NakamaDebuggerEnvironmentOverrides::CommitCustomFromDebugger("stand-in");
    NakamaDebuggerEnvironmentOverrides::ApplyPersistedEnvironmentEarly();
    Services::Add<sdk::OstraLifecycleService>(std::make_shared<sdk::OstraLifecycleService>());
    Services::Add<sdk::IIdentityService>(identity);
    Services::Add<sdk::ITrustedTimeService>(std::make_shared<TestTime>());
    Services::Add<sdk::IKeychainService>(keychain);
    Services::Add<sdk::IConnectivityService>(network);
  }
  ~Package() override { Services::Clear(); }
  std::shared_ptr<NakamaPackage> Start() {
    const auto package = std::make_shared<NakamaPackage>(standIn);
    package->Initialize();
    return package;
  }
  std::string SignIn() {
    AutoAuthNakamaPackage::SignIn();
    time.Pass(1);
    return Services::Get<INakamaApiService>()->UserId();
  }
};

TEST_F(Package, StartsStopsAndStartsAgain) {
  std::string user;
  EXPECT_TRUE(NakamaPackage::ShutdownCompletion().HasEnded());
  for (int life = 0; life < 2; ++life) {
    const auto package = Start();
    EXPECT_THROW(NakamaPackage(standIn).Initialize(), base::InvalidOperation);
    const std::string now = SignIn();
    EXPECT_FALSE(now.empty());
    EXPECT_TRUE(user.empty() || user == now);
    user = now;
    package->Shutdown();
    package->Shutdown();
    time.WaitFor(NakamaPackage::ShutdownCompletion());
    EXPECT_FALSE(Services::IsRegistered<INakamaApiService>() || Services::IsRegistered<INakamaServer>());
  }
  EXPECT_EQ(Asked("nakama.api.Nakama/AuthenticateDevice"), 1u);
}

TEST_F(Package, KeepsRunningWithoutAReferenceOfTheCaller) {
  const std::weak_ptr<NakamaPackage> package = Start();
  EXPECT_THROW(Start(), base::InvalidOperation);
  EXPECT_TRUE(Services::IsRegistered<IStorageService>());
  EXPECT_FALSE(SignIn().empty());
  ASSERT_FALSE(package.expired());
  package.lock()->Shutdown();
  time.WaitFor(NakamaPackage::ShutdownCompletion());
  EXPECT_TRUE(package.expired());
}

TEST_F(Package, ASuppressedAutoSignInLeavesThePlayerSignedOut) {
  NakamaAutoAuthSuppress::SetSuppressed(true);
  const auto package = Start();
  EXPECT_EQ(SignIn(), "");
  EXPECT_TRUE(standIn->WasAsked().empty());
  const auto api = Services::Get<INakamaApiService>();
  EXPECT_TRUE(time.Finish(api->InitializeAsync()).IsSuccess());  // now the player asks for it
  EXPECT_FALSE(NakamaAutoAuthSuppress::IsSuppressed());
  package->Shutdown();
  time.WaitFor(NakamaPackage::ShutdownCompletion());
}

TEST_F(Package, SignOutAndDeletionWorkWithAllModulesRunning) {
  const StandInStorage storage(standIn);
  StandInLiveOps liveOps(standIn);
  liveOps.Run("daily_rewards", "week");
  const auto package = Start();
  const std::string first = SignIn();
  const auto api = Services::Get<INakamaApiService>();
  time.Finish(Services::Get<INakamaServer>()->GetClient<IAccountClient>()->LinkGoogleAsync("anna"));
  EXPECT_TRUE(time.Finish(api->TryLogoutAsync({.ResetDeviceIdentity = true})).IsLoggedOut());
  EXPECT_TRUE(accounts.Has(first));

  const std::string second = SignIn();
  EXPECT_NE(second, first);
  EXPECT_EQ(time.Finish(api->DeleteAccountAndSignOutAsync(second)).Status, DeleteAccountAndSignOutStatus::Deleted);
  EXPECT_FALSE(accounts.Has(second));
  const std::string third = SignIn();
  EXPECT_TRUE(accounts.Has(third));
  package->Shutdown();
  time.WaitFor(NakamaPackage::ShutdownCompletion());
}

TEST_F(Package, AStoredProfileIsKeptOnlyForItsOwnerAndIfEnabled) {
  const auto files = std::make_shared<sdk::CompressedFileSystem>(keychain);
  Services::Add<sdk::CompressedFileSystem>(files);
  const std::string folder = sdk::PersistenceRoots::Primary() + "/PlayerProfile", path = folder + "/own.dat";
  files->CreateDirectory(folder);
  const auto startWith = [&](const std::string& userId, bool isWanted) {
    files->Write(path, R"({"SchemaVersion":1,"Profile":{"Id":")" + userId + R"("}})");
    const auto wanted = std::make_shared<NakamaSettingsAsset>(*NakamaSettings::Load());
    wanted->persistOwnPlayerProfile = isWanted;
    const auto package = std::make_shared<NakamaPackage>([wanted] { return wanted; }, standIn);
    package->Initialize();
    time.Pass(1);
    return package;
  };
  const auto end = [this](const std::shared_ptr<NakamaPackage>& package) {
    package->Shutdown();
    time.WaitFor(NakamaPackage::ShutdownCompletion());
  };
  auto package = startWith("somebody else", true);
  EXPECT_TRUE(files->Exists(path)) << "the profile must stay until the player is known";
  const std::string user = SignIn();
  EXPECT_FALSE(files->Exists(path));
  end(package);

  package = startWith(user, true);
  EXPECT_EQ(SignIn(), user);
  EXPECT_TRUE(files->Exists(path));
  time.Finish(Services::Get<INakamaServer>()->GetClient<IAccountClient>()->LinkGoogleAsync("anna"));
  EXPECT_TRUE(time.Finish(Services::Get<INakamaApiService>()->TryLogoutAsync({})).IsLoggedOut());
  time.Pass(1);
  EXPECT_FALSE(files->Exists(path));
  end(package);

  package = startWith(user, true);
  EXPECT_TRUE(files->Exists(path));
  time.Finish(sdk::InvokeAllAsync(Services::Get<INakamaApiService>()->OnClearLocalData()));
  time.Pass(1);
  EXPECT_FALSE(files->Exists(path));
  end(package);

  package = startWith(user, false);
  EXPECT_FALSE(files->Exists(path));
  end(package);
}

TEST_F(Package, TheTraceLogShowsEachAttemptOfARepeatedCall) {
  constexpr auto method = "nakama.api.AccountService/GetAccount";
  for (const bool isTraced : {true, false}) {
    const auto settings = std::make_shared<NakamaSettingsAsset>(*NakamaSettings::Load());
    settings->enableTraceLogs = isTraced;
    const auto package = std::make_shared<NakamaPackage>([settings] { return settings; }, standIn);
    package->Initialize();
    SignIn();
    const auto server = Services::Get<INakamaServer>();
    standIn->Reject(server->AuthToken());
    standIn->Next("nakama.api.Nakama/SessionRefresh", Fault::Slow(10));  // the call waits for the new session
    const std::size_t before = Asked(method);
    const base::LogCapture log;
    time.Finish(server->GetClient<IAccountClient>()->GetAccountAsync());
    EXPECT_EQ(Asked(method), before + 2);
    EXPECT_EQ(log.Has(std::string("Request failed: /") + method + " - Unauthenticated"), isTraced) << log.text;
    EXPECT_EQ(log.Has(std::string("Request completed: /") + method), isTraced) << log.text;
    package->Shutdown();
    time.WaitFor(NakamaPackage::ShutdownCompletion());
  }
}

TEST_F(Package, AServiceRequestedTooEarlyDoesNotBreakTheStart) {
  EXPECT_THROW(Services::Get<IFriendsPresenceService>(), base::InvalidOperation);
  EXPECT_THROW(AutoAuthNakamaPackage::SignIn(), base::InvalidOperation);
  const auto package = Start();
  EXPECT_FALSE(SignIn().empty());
  EXPECT_TRUE(Services::Get<IFriendsPresenceService>()->Friends().empty());  // presence is disabled
  EXPECT_EQ(Services::Get<IPresenceDebugService>()->Transport(), PresenceTransport::None);
  EXPECT_EQ(Asked("nakama.api.Presence/PresencePing"), 0u);
  package->Shutdown();
  time.WaitFor(NakamaPackage::ShutdownCompletion());
  EXPECT_FALSE(Services::IsRegistered<IFriendsPresenceService>() || Services::IsRegistered<IPresenceDebugService>());
}

TEST_F(Package, AFailedStartRegistersNothing) {
  Services::Remove<sdk::IKeychainService>();
  EXPECT_THROW(Start(), base::InvalidOperation);
  time.WaitFor(NakamaPackage::ShutdownCompletion());
  EXPECT_FALSE(Services::IsRegistered<INakamaServer>());
}

TEST_F(Package, APartlyFailedStartIsUndoneAndCanBeRepeated) {
  const auto own = std::make_shared<IRefreshSignalService>();
  Services::Add<IRefreshSignalService>(own);
  EXPECT_THROW(Start(), base::ArgumentError);
  time.WaitFor(NakamaPackage::ShutdownCompletion());
  EXPECT_FALSE(Services::IsRegistered<INakamaServer>());
  Services::Remove<IRefreshSignalService>();
  const auto package = Start();
  const auto users = Services::Get<INakamaServer>()->GetClient<IUserClient>();
  EXPECT_EQ(users->UserId(), "");
  EXPECT_EQ(SignIn(), users->UserId());
  package->Shutdown();
  time.WaitFor(NakamaPackage::ShutdownCompletion());
  EXPECT_EQ(users->UserId(), "");
}

TEST_F(Package, MissingSettingsAreLoggedAndALaterStartWorks) {
  const auto package = std::make_shared<NakamaPackage>([] { return nullptr; }, standIn);
  EXPECT_THROW(package->Initialize(), base::InvalidOperation);
  const auto registrar = std::make_shared<NakamaServiceRegistrar>(0, [](int) { return true; });
  EXPECT_THROW(
      NakamaGrpcBootstrap(registrar, {}, standIn).Initialize({.trustedTimeService = std::make_shared<TestTime>()}),
      base::ArgumentNullError);
  EXPECT_TRUE(
      log.Has("NakamaSettings missing! Check 'Project Settings > Morvik > Nakama' and review your build logs."));
  const std::string missing =
      SettingsLoadGuard::BuildMissingSettingsMessage("ChessSettingsAsset", "Morvik > Chess", "Chess");
  EXPECT_THAT(missing, testing::StartsWith("ChessSettings settings not found in this build (not in "));
  EXPECT_THAT(missing, testing::EndsWith(". Configure via Project Settings > Morvik > Chess before building."));
  time.WaitFor(NakamaPackage::ShutdownCompletion());
  Start()->Shutdown();
  time.WaitFor(NakamaPackage::ShutdownCompletion());
  const NakamaPackage::LoadSettings none;
  EXPECT_THROW(std::make_shared<NakamaPackage>(none), base::ArgumentNullError);
}

TEST_F(Package, TheTrustedClockGetsTheAddressOfTheChosenServer) {
  struct Clock : TestTime {
    void SetGameTimeEndpoint(const std::string& url) override {
      if (isBroken) throw std::runtime_error("no clock");
      endpoint = url;
    }
    std::string endpoint = "of an earlier start";
    bool isBroken = false;
  };
  struct Case {
    std::string host;
    bool isBroken;
    std::string endpoint, line;
  };
  const std::string ours = NakamaServerHosts::ProductionHostFor("tower");
  const std::string page = NakamaServerHosts::GameTimeEndpointFor(ours);
  const Case cases[] = {
      {ours, false, page, "TrustedTime game time endpoint: " + page},
      {"https://elsewhere:443", false, "",
       "TrustedTime game time endpoint: none, the server host is off the Morvik host convention."},
      {ours, true, "of an earlier start", "TrustedTime game time endpoint not set: "},
  };
  for (const Case& one : cases) {
    const auto clock = std::make_shared<Clock>();
    clock->isBroken = one.isBroken;
    Services::Replace<sdk::ITrustedTimeService>(clock);
    const auto settings = std::make_shared<NakamaSettingsAsset>(*NakamaSettings::Load());
    settings->activeCustomEnvironmentName.clear();
    settings->environment = NakamaEnvironment::Production;
    settings->prodServer.host = one.host;
    settings->enableFcm = true;  // a service that this client does not support
    const base::LogCapture log;
    const auto package = std::make_shared<NakamaPackage>([settings] { return settings; }, standIn);
    package->Initialize();
    EXPECT_EQ(clock->endpoint, one.endpoint);
    EXPECT_TRUE(log.Has(one.line)) << log.text;
    EXPECT_TRUE(log.Has("'Enable FCM' is on in NakamaSettings"));
    package->Shutdown();
    time.WaitFor(NakamaPackage::ShutdownCompletion());
  }
}

TEST_F(Package, ShutdownKeepsServicesReplacedByTheGame) {
  struct Own : IInventoryService {};
  const auto own = std::make_shared<Own>();
  const auto package = Start();
  Services::Replace<IInventoryService>(own);
  package->Shutdown();
  time.WaitFor(NakamaPackage::ShutdownCompletion());
  EXPECT_EQ(Services::TryGet<IInventoryService>(), own);
  EXPECT_FALSE(Services::IsRegistered<IInventoryDebugService>());
}

TEST_F(Package, IsRegisteredOnceInThePackageRegistry) {
  NakamaPackage::OnSubsystemRegistration();
  const auto registry = std::make_shared<sdk::PackageRegistry>();
  Services::Add<sdk::PackageRegistry>(registry);
  for (int i = 0; i < 2; ++i) NakamaPackage::RegisterPackage();
  EXPECT_TRUE(registry->TryGetPackage<NakamaPackage>());
  EXPECT_FALSE(registry->TryGetPackage<AutoAuthNakamaPackage>());  // not enabled in the settings

  int reads = 0;
  NakamaSettings::Pretend("", [&](NakamaSettingsAsset& settings) {
    settings.autoAuth = true;
    ++reads;
  });
  NakamaPackage::RegisterPackage();
  EXPECT_EQ(reads, 0) << "the settings must not be read again in the same start";
  NakamaPackage::OnSubsystemRegistration();
  NakamaPackage::RegisterPackage();
  NakamaSettings::Pretend("");
  EXPECT_EQ(reads, 1);
  EXPECT_TRUE(registry->TryGetPackage<AutoAuthNakamaPackage>());
}

TEST_F(Package, ALateShutdownDoesNotStopTheNextStart) {
  const auto package = Start();
  const auto endWhile = [this](std::function<bool(int)> isCurrent) {
    time.WaitFor(NakamaModuleBootstrap::ShutdownInDependencyOrderAsync(Services::Get<INakamaServer>(), 1, isCurrent));
  };
  endWhile([](int) { return false; });
  EXPECT_TRUE(Services::IsRegistered<IFeatureInstanceService>());
  endWhile([asked = 0](int) mutable { return ++asked == 1; });  // the next life begins meanwhile
  EXPECT_FALSE(Services::IsRegistered<IFeatureInstanceService>());
  EXPECT_TRUE(Services::IsRegistered<IStorageService>());
  EXPECT_FALSE(SignIn().empty());
  package->Shutdown();
  time.WaitFor(NakamaPackage::ShutdownCompletion());
  EXPECT_FALSE(Services::IsRegistered<IStorageService>());
}

TEST_F(Package, TheTestersEnvironmentAppliesFromTheNextStart) {
  using Overrides = NakamaDebuggerEnvironmentOverrides;
  Overrides::CommitFromDebugger(NakamaEnvironment::Development);
  EXPECT_EQ(NakamaSettings::Load()->activeCustomEnvironmentName, "stand-in");
  EXPECT_EQ(NakamaSettings::LoadAsOfNextStart()->environment, NakamaEnvironment::Development);
  Overrides::ApplyPersistedEnvironmentEarly();
  EXPECT_EQ(NakamaSettings::Load()->activeCustomEnvironmentName, "");
  EXPECT_EQ(NakamaSettings::Load()->environment, NakamaEnvironment::Development);
  Overrides::CommitCustomFromDebugger("of an earlier build");
  Overrides::ApplyPersistedEnvironmentEarly();
  EXPECT_EQ(NakamaSettings::Load()->environment, NakamaEnvironment::Production);
}

TEST_F(Package, AModuleThatThrowsInShutdownIsNamed) {
  const auto broken = NakamaModuleBootstrap::StartModuleShutdown(
      []() -> base::SharedTask<> { throw std::runtime_error("no"); }, "GiftsModule");
  EXPECT_EQ(base::MessageOf(broken.Failure()), "GiftsModule shutdown threw synchronously.");
  EXPECT_TRUE(NakamaModuleBootstrap::StartModuleShutdown([] { return base::SharedTask<>(); }, "x").HasSucceeded());
}

TEST_F(Package, AServerObjectThatThrowsInShutdownIsLogged) {
  struct Broken : NakamaServer {
    using NakamaServer::NakamaServer;
    base::FreeTask<> ShutdownAsync() override { throw std::runtime_error("no way out"); }
  };
  const auto ending = NakamaModuleBootstrap::ShutdownInDependencyOrderAsync(
      std::make_shared<Broken>(standIn, std::make_shared<TestTime>()), 1, [](int) { return true; });
  time.WaitFor(ending);
  EXPECT_TRUE(ending.HasSucceeded());
  EXPECT_TRUE(log.Has("INakamaServer shutdown failed; package teardown continues")) << log.text;
}
}  // namespace
