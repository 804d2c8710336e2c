#include "sdk/core/CorePackage.h"

#include "engine/platform/Preferences.h"
#include "sdk/core/AndroidKeychainService.h"
#include "sdk/core/Blackboard.h"
#include "sdk/core/CompressedFileSystem.h"
#include "sdk/core/ConnectivityService.h"
#include "sdk/core/CoreSettings.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/FileKeychainService.h"
#include "sdk/core/LocaleService.h"
#include "sdk/core/LogCategory.h"
#include "sdk/core/MainThreadRunner.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PersistenceRoots.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/core/TrustedTimeService.h"

namespace sdk {
using engine::Preferences;
using Services = MorvikTevlaServices;

void CorePackage::Bootstrap() {
  const auto registry = Services::Get<PackageRegistry>();  // may exist already
  if (registry->TryGetPackage<CorePackage>()) return;
  const auto settings = SettingsAsset::LoadOrDefault<CoreSettings>();
  Services::Add<CoreSettings>(std::make_shared<CoreSettings>(settings));
  const auto diagnostics = std::make_shared<DiagnosticsService>(settings);
  if (!PlatformUtils::IsForStores) diagnostics->Verbosity = settings.logVerbosityDevelopment;
  Services::Add<DiagnosticsService>(diagnostics);
  diagnostics->StartCaptureOstraLogs();
  diagnostics->StartListeningForApplicationLogs();
  registry->AddPackage(std::make_shared<CorePackage>());
}

void CorePackage::InitializePackages() { Services::Get<PackageRegistry>()->Initialize(); }

void CorePackage::ShutdownPackages() {
  if (!Services::IsRegistered<PackageRegistry>()) return;
  Services::Get<PackageRegistry>()->Shutdown();
  Services::DisposeAll();
  Blackboard::Flush();  // values set during the shutdown
}

// The keychain's file has a second copy, since it contains the key without which no encrypted file can be read.
static std::shared_ptr<FileKeychainService> OpenKeychainFile() {
  return std::make_shared<FileKeychainService>(
      std::make_shared<CompressedFileSystem>(nullptr, PersistenceRoots::Primary(), PersistenceRoots::Shadow()));
}

// Returns the phone's own keychain. Until it is ready for the first time, a file takes its place. When it is ready, the
// values of the file move to it. From that moment on, the game waits for the phone's keychain: the file has neither the
// player's session nor the key of the encrypted files, and data written with another key would be lost. After
// `patience` starts without the phone's keychain, the file is used again.
static std::shared_ptr<IKeychainService> OpenKeychain() {
  constexpr auto patienceKey = "keychain.patience";
  constexpr int patience = 10;  // starts
  if (!KeychainPlugin::Create) return OpenKeychainFile();
  const auto phone = std::make_shared<AndroidKeychainService>();
  if (phone->IsReady()) {
    const auto file = OpenKeychainFile();
    if (file->MoveTo(*phone)) {
      Preferences::Set(patienceKey, patience);
      return phone;
    }
    phone->Dispose();
    return file;
  }
  if (const int left = Preferences::GetInt(patienceKey); left > 0) {
    Preferences::Set(patienceKey, left - 1);
    CoreLog().Warn("The phone's keychain is not ready yet. Encrypted files cannot be read before.");
    return phone;
  }
  phone->Dispose();
  return OpenKeychainFile();
}

void CorePackage::Initialize() {
  Blackboard::Bootstrap();
  const auto settings = SettingsAsset::LoadOrDefault<CoreSettings>();
  const auto lifecycle = std::make_shared<OstraLifecycleService>();
  lifecycle->OnApplicationQuitEvent.Add([] { ShutdownPackages(); });
  Services::Add<OstraLifecycleService>(lifecycle);
  const auto budget = std::chrono::milliseconds(std::max(settings.mainThreadFrameBudgetMs, 0));
  Services::Add<MainThreadRunner>(std::make_shared<MainThreadRunner>(lifecycle, budget));

  const auto asset = SettingsAsset::Load<CoreSettings>();
  std::unique_ptr<IConnectivityProvider> provider;
  if (asset && !asset->enableConnectivityService) {
    provider = std::make_unique<ApplicationReachabilityProvider>(lifecycle, asset->pollingIntervalMs);
  }
  const auto connectivity = std::make_shared<ConnectivityService>(lifecycle, std::move(provider));
  Services::Add<IConnectivityService>(connectivity);

  Services::Add<ITrustedTimeService>(std::make_shared<TrustedTimeService>(
      lifecycle, connectivity, std::make_shared<OstraTrustedTimeProvider>(),
      TrustedTimeService::Sources{settings.timeHeaderUrls, settings.timeServerUrl, MayAskForTime}));
  Services::Add<LocaleService>(std::make_shared<LocaleService>(*lifecycle));

  // Without settings, existing copies are kept.
  if (asset) PersistenceRoots::Configure(asset->enablePersistenceShadowCopy);
  const std::shared_ptr<IKeychainService> keychain = OpenKeychain();
  Services::Add<IKeychainService>(keychain);
  Services::Add<CompressedFileSystem>(
      std::make_shared<CompressedFileSystem>(keychain, PersistenceRoots::Primary(), PersistenceRoots::Shadow()));
}

}  // namespace sdk
