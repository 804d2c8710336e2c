#include "spare/accounts/CloudSaveBehaviour.h"

#include "engine/scene/GameObject.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PackageRegistry.h"
#include "sdk/core/SettingsAsset.h"
#include "server/core/PackageRegistryExtensions.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/CloudStorageSettings.h"
#include "server/storage/StorageModule.h"
#include "spare/accounts/CloudSaveCheckpoints.h"

namespace game {
using server::CloudSaveFacade;

static Ref<CloudSaveBehaviour> primary;
static sdk::LogCategory& Log() { return server::CloudStorageLogger::Service(); }

std::shared_ptr<CloudSaveFacade> CloudSaveBehaviour::Facade() { return primary ? primary->facade_ : nullptr; }
bool CloudSaveBehaviour::TryGetFacade(std::shared_ptr<CloudSaveFacade>& facade) {
  facade = Facade();
  return facade != nullptr;
}
bool CloudSaveBehaviour::IsPrimary() const { return primary.Get() == this; }
void CloudSaveBehaviour::ResetStatics() {
  primary = nullptr;
  Ready = {};
}

// ---- the start ----

void CloudSaveBehaviour::OnCreated() {
  if (primary && !IsPrimary()) return Destroy();
  primary = *this;
  mainThread_.emplace(base::MainThread::Current(), [self = Ref<CloudSaveBehaviour>(*this)] { return bool(self); });
  Object().KeepBetweenScenes();
  sdk::Forget(BeginAsync(*this));
}

void CloudSaveBehaviour::OnStart() {
  if (primary || mainThread_) return;
  Log().Warn(
      "CloudSave: the OnCreated of {} does not call CloudSaveBehaviour::OnCreated; cloud save is off until the next "
      "start",
      base::TypeName(typeid(*this)));
}

SharedTask<> CloudSaveBehaviour::BeginAsync(Self self) {
  const CancellationToken lifetime = self->lifetime_.Token();
  try {
    if (const auto packages = sdk::MorvikTevlaServices::TryGet<sdk::PackageRegistry>()) {
      co_await server::PackageRegistryExtensions::WhenAllPackagesInitializedAsync(packages, lifetime);
    }
    if (!self || !self->FindServices()) co_return;
    server::CloudSaveOptions options;
    self->Configure(options);
    const auto facade = std::make_shared<CloudSaveFacade>(self->storage_, options, self->CreateLegacyReader());
    facade->DecisionTaken.Add(self.Get(), &CloudSaveBehaviour::OnDecisionTaken);
    const auto loading = co_await Settled(facade->LoadLocalAsync(lifetime));
    // The storage cancels loading if the account changes in the meantime. The next preparation loads again.
    if (loading.HasFailed()) std::rethrow_exception(loading.Failure());
    if (self) self->Publish(facade);
  } catch (const Cancelled&) {
  } catch (...) {
    Log().Warn("CloudSave: startup failed, cloud save is off this session: {}", Describe(std::current_exception()));
  }
}

void CloudSaveBehaviour::Publish(std::shared_ptr<CloudSaveFacade> facade) {
  facade_ = std::move(facade);
  const Ref<CloudSaveCheckpoints> placed = Object().Get<CloudSaveCheckpoints>();
  (placed ? *placed : Object().Add<CloudSaveCheckpoints>()).Bind(facade_);
  const Self self = *this;
  RaiseReady();
  if (!self) return;  // a subscriber of Ready has destroyed this component
  Listen();
  if (api_->IsUserAuthenticated()) mainThread_->Post([this] { PrepareSignedIn(); });
  ArmDecisionTimeout();
}

bool CloudSaveBehaviour::FindServices() {
  api_ = sdk::MorvikTevlaServices::TryGet<server::INakamaApiService>();
  if (!api_) {
    throw base::InvalidOperation(
        "Nakama did not initialize: INakamaApiService is not registered (see the earlier error)");
  }
  storage_ = server::StorageModule::TryGetApi();
  if (!storage_) {
    Log().Warn("CloudSave: the Storage module is off in Project Settings; cloud save is off this session.");
    return false;
  }
  const auto settings = sdk::SettingsAsset::Load<server::CloudStorageSettingsAsset>();
  if (settings && settings->autoSyncOnAuth) {
    Log().Warn("CloudSave: set CloudStorageSettings.AutoSyncOnAuth to false; the facade runs the first sync.");
  }
  return true;
}

void CloudSaveBehaviour::RaiseReady() {
  Ready.RaiseReporting(
      [](const std::exception_ptr& error) { Log().Warn("CloudSave: a Ready handler failed: {}", Describe(error)); });
}

// During a preparation, the end of the preparation reports the decision.
void CloudSaveBehaviour::OnDecisionTaken() {
  if (preparing_ > 0) {
    hasDecidedDuringPrepare_ = true;
  } else {
    mainThread_->Post(RaiseReady);
  }
}
void CloudSaveBehaviour::TellDecisionDuringPrepare() {
  if (preparing_ == 0 && std::exchange(hasDecidedDuringPrepare_, false)) RaiseReady();
}

// ---- changes of the account ----

std::function<void()> CloudSaveBehaviour::OnMain(void (CloudSaveBehaviour::*what)()) {
  return [mainThread = *mainThread_, this, what] { mainThread.Post([this, what] { (this->*what)(); }); };
}

static SharedTask<> Flush(std::shared_ptr<CloudSaveFacade> facade) { co_await facade->FlushNowAsync(); }

// A failed flush is logged by the logout. A destroyed component is no failure.
static FreeTask<> FlushBeforeLogout(server::NakamaMainThread mainThread, std::shared_ptr<CloudSaveFacade> facade) {
  const auto flushing = co_await Settled(mainThread.RunAsync([facade] { return Flush(facade); }));
  if (flushing.HasFailed()) std::rethrow_exception(flushing.Failure());
}

void CloudSaveBehaviour::Listen() {
  const char* name = "CloudSaveBehaviour";
  completed_ = api_->OnAuthenticationCompleted().Add(
      name, [prepare = OnMain(&CloudSaveBehaviour::PrepareSignedIn)](const std::string&, bool) { prepare(); });
  failed_ = api_->OnAuthenticationFailed().Add(
      name, [prepare = OnMain(&CloudSaveBehaviour::PrepareSignedOut)](const std::string&) { prepare(); });
  preLogout_ = api_->OnPreLogout().Add(name, [mainThread = *mainThread_, facade = facade_](const CancellationToken&) {
    return FlushBeforeLogout(mainThread, facade);
  });
  logout_ = api_->OnLogout().Add(name, [end = OnMain(&CloudSaveBehaviour::SignedOut)]() -> SharedTask<> {
    end();
    return AllOf({});
  });
  clear_ = api_->OnClearLocalData().Add(name, [reload = OnMain(&CloudSaveBehaviour::Reload)]() -> SharedTask<> {
    reload();
    return AllOf({});
  });
  ListenToStorage();
}

void CloudSaveBehaviour::ListenToStorage() {
  storage_->OnStorageInvalidated().Remove(invalidated_);
  invalidated_ = storage_->OnStorageInvalidated().Add(
      "CloudSaveBehaviour", [hold = OnMain(&CloudSaveBehaviour::HoldUntilReload)](const auto&) { hold(); });
}

void CloudSaveBehaviour::OnDestroyed() {
  if (IsPrimary()) primary = nullptr;
  lifetime_.Cancel();
  decisionTimer_.Cancel();
  if (!facade_) return;
  api_->OnAuthenticationCompleted().Remove(completed_);
  api_->OnAuthenticationFailed().Remove(failed_);
  api_->OnPreLogout().Remove(preLogout_);
  api_->OnLogout().Remove(logout_);
  api_->OnClearLocalData().Remove(clear_);
  storage_->OnStorageInvalidated().Remove(invalidated_);
}

void CloudSaveBehaviour::SignedOut() {
  isAuthenticated_ = hasDecidedDuringPrepare_ = false;
  ++session_;
  decisionTimer_.Cancel();
  retry_->Reset();
  facade_->EndSession();
}

void CloudSaveBehaviour::HoldUntilReload() {
  facade_->HoldUntilReload();
  ArmDecisionTimeout();
}

void CloudSaveBehaviour::Reload() {
  HoldUntilReload();
  PrepareSignedIn();
}

void CloudSaveBehaviour::PrepareSignedIn() { sdk::Forget(PrepareAsync(*this, true)); }
void CloudSaveBehaviour::PrepareSignedOut() { sdk::Forget(PrepareAsync(*this, false)); }

SharedTask<> CloudSaveBehaviour::PrepareAsync(Self self, bool isAuthenticated) {
  if (!self) co_return;  // a subscriber of Ready has destroyed the component
  self->isAuthenticated_ |= isAuthenticated;
  const int session = self->session_;
  ++self->preparing_;
  const auto preparing = co_await Settled(self->facade_->PrepareAsync(isAuthenticated, self->lifetime_.Token()));
  if (!self) co_return;
  --self->preparing_;
  self->ListenToStorage();  // a sign-out has dropped the subscription
  if (!preparing.WasCancelled()) self->EndPrepare(preparing, isAuthenticated, session == self->session_);
}

void CloudSaveBehaviour::EndPrepare(const SharedTask<bool>& preparing, bool isAuthenticated, bool isSameSession) {
  if (preparing.Failure()) Log().Warn("CloudSave: prepare failed: {}", MessageOf(preparing.Failure()));
  if (!isSameSession) return TellDecisionDuringPrepare();
  if (preparing.Failure()) {
    TellDecisionDuringPrepare();
  } else {
    hasDecidedDuringPrepare_ = false;
    RaiseReady();
  }
  const bool isDone = preparing.HasSucceeded() && preparing.Result() && facade_->IsDecided();
  if (isDone) retry_->Reset();
  if (isDone || !isAuthenticated) return;
  if (!facade_->IsDecided()) ArmDecisionTimeout();
  RetryLater();
}

// The timers end with this component.
void CloudSaveBehaviour::RetryLater() {
  const auto isNeeded = [this] { return isAuthenticated_ && (!facade_->IsSynced() || !facade_->IsDecided()); };
  retry_->Schedule(isNeeded, [this] { PrepareSignedIn(); }, lifetime_.Token());
}

void CloudSaveBehaviour::ArmDecisionTimeout() {
  decisionTimer_.Arm([facade = facade_] { return !facade->IsDecided(); },
                     [facade = facade_](CancellationToken token) { return facade->DecideNowAsync(std::move(token)); },
                     decisionTimeoutSeconds, lifetime_.Token());
}

// Not a Routine, which needs frames: no frame may run until the player comes back.
SharedTask<> CloudSaveBehaviour::DecideOnPause(std::shared_ptr<CloudSaveFacade> facade) {
  try {
    co_await facade->DecideNowAsync();
    if (Facade() == facade && facade->Options.FlushOnPause) co_await facade->FlushNowAsync();
  } catch (const Cancelled&) {
  } catch (...) {
    Log().Warn("CloudSave: decision on pause failed: {}", MessageOf(std::current_exception()));
  }
}

// Only needed before the decision. After it, CloudSaveCheckpoints saves on pause.
void CloudSaveBehaviour::OnPause(bool paused) {
  if (paused && facade_ && !facade_->IsDecided()) sdk::Forget(DecideOnPause(facade_));
}

}  // namespace game
