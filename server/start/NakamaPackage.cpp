/*
 * Runs one package at a time through start and shutdown, with the state for this in a process-wide
 * Lifecycle behind one mutex. Initialize claims ownership, which raises a generation number, then
 * loads the settings and runs the bootstrap and the modules; if one of these steps throws, it
 * begins the same shutdown that Shutdown uses. That shutdown may go on after its caller has
 * returned, so it compares its own generation with the current one before it touches the
 * registrations or gives up ownership. A new start is refused while there is an owner or the
 * shared shutdown task has not ended.
 */
#include "server/start/NakamaPackage.h"

#include <mutex>

#include "base/Errors.h"
#include "base/MainThread.h"
#include "base/Time.h"
#include "server/accounts/AutoAuthNakamaPackage.h"
#include "server/core/NakamaQuitWork.h"
#include "server/core/NakamaServer.h"
#include "server/core/calls/GrpcChannelFactory.h"
#include "server/core/clients/QdParams.h"
#include "server/core/settings/SettingsLoadGuard.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/presence/PresenceService.h"
#include "server/profiles/PlayerProfileService.h"
#include "server/start/NakamaGrpcBootstrap.h"
#include "server/start/NakamaModuleBootstrap.h"
#include "server/storage/StorageModule.h"

namespace server {
using Services = sdk::MorvikTevlaServices;

namespace {
// State that all packages of the process share.
struct Lifecycle {
  std::mutex mutex;  // also guards the flags of each package
  std::shared_ptr<const NakamaPackage> owner;
  // Begins as a task over no tasks, which has already ended, so that the first TakeOwnership does
  // not take it for a running shutdown.
  base::SharedTask<> shutdown = base::AllOf({});
  int generation = 0;  // increased at each start
};
Lifecycle& Life() {
  // Allocated once and never deleted, so the mutex and the task stay usable for code that still
  // runs while static objects are destroyed at the program's end.
  static Lifecycle& life = *new Lifecycle;
  return life;
}

// Valid for this start of the program; main thread only.
std::optional<double> bootStart;
// Empty until RegisterPackage has loaded the settings. Settings that are null count as false, and
// that answer is kept too.
std::optional<bool> wantsAutoAuth;

// A failure does not stop the shutdown.
template <class Step>
void DisposeOwnedService(const char* name, Step step) {
  try {
    step();
  } catch (...) {
    NakamaLogger::Server().Exception(std::current_exception(),
                                     std::string(name) + " disposal failed; continuing package shutdown");
  }
}
}  // namespace

NakamaPackage::NakamaPackage(std::shared_ptr<INakamaChannelFactory> channels)
    : NakamaPackage(NakamaSettings::Load, std::move(channels)) {}
NakamaPackage::NakamaPackage(LoadSettings loadSettings, std::shared_ptr<INakamaChannelFactory> channels)
    : loadSettings_(base::Given(std::move(loadSettings), "loadSettings")),
      channels_(channels ? std::move(channels) : std::make_shared<GrpcChannelFactory>()) {}

base::SharedTask<> NakamaPackage::ShutdownCompletion() {
  // The task is copied under the lock. A caller keeps waiting for the shutdown that was the latest
  // at its call, even if another one replaces it later.
  const std::lock_guard lock(Life().mutex);
  return Life().shutdown;
}
bool NakamaPackage::IsCurrentLifecycleGeneration(int generation) {
  const std::lock_guard lock(Life().mutex);
  return generation == Life().generation;
}

// ---- start of the program ----

void NakamaPackage::OnSubsystemRegistration() {
  bootStart = base::Uptime();
  ExtraAuthenticators.clear();
  std::shared_ptr<const NakamaPackage> former;  // destroyed outside the lock
  {
    const std::lock_guard lock(Life().mutex);
    // Makes a shutdown left over from before outdated: after its wait it finds a different number
    // and leaves registrations and ownership alone.
    ++Life().generation;
    former.swap(Life().owner);
    // An ended task, so the next start does not have to wait for a shutdown that belongs to the
    // former run.
    Life().shutdown = base::AllOf({});
  }
  wantsAutoAuth.reset();
  RegisterPackage();
}

void NakamaPackage::RegisterPackage() {
  const auto registry = Services::TryGet<sdk::PackageRegistry>();
  if (!registry) return;
  // Both packages are added only if the registry lacks them, so repeated calls do not add a second
  // instance.
  if (!registry->TryGetPackage<NakamaPackage>()) registry->AddPackage(std::make_shared<NakamaPackage>());
  if (registry->TryGetPackage<AutoAuthNakamaPackage>()) return;
  if (!wantsAutoAuth) {
    const auto settings = NakamaSettings::Load();
    wantsAutoAuth = settings && settings->autoAuth;
  }
  if (*wantsAutoAuth) registry->AddPackage(std::make_shared<AutoAuthNakamaPackage>());
}

void NakamaPackage::OnAfterSceneLoad() {
  // The exchange below empties bootStart, so later scenes return here and only the first one is
  // logged. With an uptime of 12.5 at registration and 14.25 now, the log says 1750 ms.
  if (!bootStart) return;
  const auto milliseconds =
      static_cast<std::int64_t>((base::Uptime() - *std::exchange(bootStart, std::nullopt)) * 1000);
  NakamaLogger::Server().Info("Boot: start-up → first scene took {0} ms (gRPC stubs: {1})", milliseconds, "lazy");
}

// ---- life of a package ----

void NakamaPackage::TakeOwnership() {
  // The checks and the claim share one lock, so two packages cannot both find the place free.
  const std::lock_guard lock(Life().mutex);
  if (Life().owner) {
    throw base::InvalidOperation(Life().owner.get() == this
                                     ? "This NakamaPackage instance is already initializing or initialized."
                                     : "A NakamaPackage instance is already initializing or initialized.");
  }
  // Having no owner is not enough: the shutdown coroutine releases ownership before it returns,
  // and the task is completed only after that.
  if (!Life().shutdown.HasEnded()) {
    throw base::InvalidOperation(
        "Nakama shutdown is still running. Await NakamaPackage.ShutdownCompletion before reinitializing.");
  }
  // Keeps this package alive while it is the owner, even if the registry lets go of it. It
  // requires that a shared_ptr already holds the package.
  Life().owner = shared_from_this();
  isShutdownStarted_ = false;
  isInitializing_ = true;
  ownedGeneration_ = ++Life().generation;
}

void NakamaPackage::ReleaseOwnership() {
  const std::lock_guard lock(Life().mutex);
  if (Life().owner.get() == this) Life().owner = nullptr;
  isInitializing_ = isShutdownStarted_ = false;
}

void NakamaPackage::EndInitialization() {
  const std::lock_guard lock(Life().mutex);
  isInitializing_ = false;
}

void NakamaPackage::Initialize() {
  // Stays outside the try block. If it throws, nothing was claimed, and the catch block would
  // otherwise shut down a package that is running well when Initialize is called on it twice.
  TakeOwnership();
  registrar_ = std::make_shared<NakamaServiceRegistrar>(ownedGeneration_, IsCurrentLifecycleGeneration);
  try {
    NakamaLogger::Server().Info("Initializing");
    QdParamsFactory::SetMainThreadContext(base::MainThread::Current());
    const auto settings = loadSettings_();
    SettingsLoadGuard::ThrowIfNull(settings, "Morvik > Nakama", "NakamaSettings");
    for (const std::string& note : settings->ServerConfigMigrationNotes) NakamaLogger::Server().Info(note);
    const NakamaGrpcBootstrap::Needs needs{.settings = settings,
                                           .lifecycleService = Services::Get<sdk::OstraLifecycleService>(),
                                           .identityService = Services::Get<sdk::IIdentityService>(),
                                           .trustedTimeService = Services::Get<sdk::ITrustedTimeService>(),
                                           .keychainService = Services::Get<sdk::IKeychainService>(),
                                           .connectivityService = Services::Get<sdk::IConnectivityService>(),
                                           .onLogout = OnLogout};
    bootstrap_ = std::make_shared<NakamaGrpcBootstrap>(registrar_, ExtraAuthenticators, channels_);
    bootstrap_->Initialize(needs);
    NakamaModuleBootstrap::Initialize();
    EndInitialization();
  } catch (...) {
    // Must come before the shutdown, because TakeShutdown refuses while isInitializing_ is set and
    // the services registered so far would then remain.
    EndInitialization();
    BeginOwnedShutdown();
    throw;
  }
}

void NakamaPackage::Shutdown() { BeginOwnedShutdown(); }

// Null if this call may shut the package down, otherwise the reason why there is nothing to do.
const char* NakamaPackage::TakeShutdown(const base::SharedTask<>& completion) {
  // The flag and the new task are set under the same lock as the checks, so of several calls only
  // the first gets null, and the later ones cannot replace its task.
  const std::lock_guard lock(Life().mutex);
  if (Life().owner.get() != this) {
    return "NakamaPackage.Shutdown ignored because this instance does not own the current registrations.";
  }
  if (isInitializing_) return "NakamaPackage.Shutdown ignored because initialization is still running.";
  if (isShutdownStarted_) return "NakamaPackage.Shutdown ignored because teardown is already running.";
  isShutdownStarted_ = true;
  Life().shutdown = completion;
  return nullptr;
}

bool NakamaPackage::BeginOwnedShutdown() {
  // Its task is published before the work begins, so ShutdownCompletion and TakeOwnership see a
  // running shutdown from the first step on.
  const base::SharedCompletion<> completion;
  if (const char* reason = TakeShutdown(completion.Task())) {
    NakamaLogger::Server().Info(reason);  // outside the lock: a log subscriber may call ShutdownCompletion
    return false;
  }
  const base::SharedTask<> ending = ShutdownOwnedServicesAsync(ownedGeneration_);
  ending.WhenEnded([ending, completion] {
    for (const std::exception_ptr& error : ending.Failures()) {
      NakamaLogger::Server().Exception(error, "NakamaPackage shutdown failed");
    }
    // Failures are only logged. The published task still succeeds, so those who wait for it are
    // released without an exception.
    completion.TrySucceed();
  });
  return true;
}

base::FreeTask<> NakamaPackage::ShutdownOwnedServicesAsync(int generation) {
  // The local copies keep these objects alive across the wait and after bootstrap_ is cleared.
  // They are null if Initialize failed before creating them.
  const auto bootstrap = bootstrap_;
  const auto presence = bootstrap ? bootstrap->Presence() : nullptr;
  const auto profiles = bootstrap ? bootstrap->PlayerProfile() : nullptr;
  if (bootstrap) bootstrap->StopListening();
  // Must be called on the main thread, so before the first wait.
  DisposeOwnedService("StorageModule", StorageModule::BeginShutdown);
  const base::SharedTask<> leaving = presence ? presence->ShutdownAsync() : base::AllOf({});
  NakamaQuitWork::Track(leaving);
  // Must also begin before the first wait: the program may end during it, and the modules need the service registry.
  const auto modules = co_await base::Settled(NakamaModuleBootstrap::ShutdownInDependencyOrderAsync(
      bootstrap ? bootstrap->Server() : nullptr, generation, IsCurrentLifecycleGeneration, leaving));
  // Result rethrows the failure of the presence service, so that it is logged under this name and
  // the removal below still takes place.
  DisposeOwnedService("IPresenceService", [&] {
    if (leaving.HasFailed()) leaving.Result();
  });
  // If OnSubsystemRegistration ran during the wait, the number has changed and the registry may
  // already hold the services of a later start.
  if (IsCurrentLifecycleGeneration(generation)) {
    if (profiles) DisposeOwnedService("IPlayerProfileService", [&] { profiles->Dispose(); });
    if (registrar_) registrar_->RemoveOwnedRegistrations();
    bootstrap_ = nullptr;
    registrar_ = nullptr;
    ReleaseOwnership();
  }
  // Settled held back a failure of the modules until the cleanup was done. It is rethrown here for
  // the callback in BeginOwnedShutdown, which logs it.
  modules.Result();
}

base::SharedTask<> NakamaPackage::OnLogout() {
  // Looked up at each logout instead of being taken from the bootstrap, so a service that has
  // replaced the built-in one is handled as well. One without IPlayerProfileLocalData gets
  // ClearCache instead.
  const auto profiles = Services::TryGet<IPlayerProfileService>();
  if (const auto kept = std::dynamic_pointer_cast<IPlayerProfileLocalData>(profiles)) {
    kept->DropPersistedProfile();
  } else if (profiles) {
    profiles->ClearCache();
  }
  co_return;
}

}  // namespace server
