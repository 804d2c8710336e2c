/*
 * Starts the cloud save and keeps it in step with the account. Begin() waits for the packages,
 * loads the local save into a facade, publishes that, raises Ready, and only then listens to the
 * account events. A sign-in or cleared local data leads to Prepare(), which raises Ready again on
 * success and plans a retry if sync or decision is still lacking. A sign-out raises the session
 * number, by which a Prepare() that is still running learns at its end that its result is out of
 * date.
 */
#include "game/accounts/spare/CloudSaveBehaviour.h"

#include "engine/scene/GameObject.h"
#include "game/accounts/spare/CloudSaveCheckpoints.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PackageRegistry.h"
#include "sdk/core/SettingsAsset.h"
#include "server/core/PackageRegistryExtensions.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/CloudStorageSettings.h"
#include "server/storage/StorageModule.h"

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

// ---- the start ----

void CloudSaveBehaviour::OnCreated() {
  // A second one leaves before it sets up anything, so it never has a facade_, and its
  // OnDestroyed() has no listeners to remove.
  if (primary && !IsPrimary()) return Destroy();
  primary = *this;
  mainThread_.emplace(base::MainThread::Current(), [self = Ref<CloudSaveBehaviour>(*this)] { return bool(self); });
  Object().KeepBetweenScenes();
  StartRoutine(Begin());
}

void CloudSaveBehaviour::OnStart() {
  if (primary) return;
  Log().Warn("CloudSave: the OnCreated of {} does not call that of CloudSaveBehaviour; cloud save is off this session",
             base::TypeName(typeid(*this)));
}

Routine CloudSaveBehaviour::Begin() {
  try {
    if (const auto packages = sdk::MorvikTevlaServices::TryGet<sdk::PackageRegistry>()) {
      // The services are looked up only after this wait, because FindServices() throws if the api
      // is not registered yet.
      co_await server::PackageRegistryExtensions::WhenAllPackagesInitializedAsync(packages, lifetime_.Token());
    }
    if (!FindServices()) co_return;
    server::CloudSaveOptions options;
    Configure(options);
    const auto facade = std::make_shared<CloudSaveFacade>(storage_, options, CreateLegacyReader());
    facade->DecisionTaken.Add(this, &CloudSaveBehaviour::OnDecisionTaken);
    co_await facade->LoadLocalAsync(lifetime_.Token());
    // Set only after the local save has been loaded. Until then, and for good if the start fails,
    // Facade() returns null.
    facade_ = facade;
  } catch (const Cancelled&) {
    co_return;
  } catch (...) {
    Log().Warn("CloudSave: startup failed, cloud save is off this session: {}", Describe(std::current_exception()));
    co_return;
  }
  const Ref<CloudSaveCheckpoints> placed = Object().Get<CloudSaveCheckpoints>();
  (placed ? *placed : Object().Add<CloudSaveCheckpoints>()).Bind(facade_);
  // This first Ready does not wait for the server: the local save is loaded, and Facade() already
  // returns it.
  RaiseReady();
  Listen();
  // A sign-in that was completed before Listen() raises no event for us any more, so the state is
  // asked for once.
  if (api_->IsUserAuthenticated()) PrepareSignedIn();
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

// Whoever prepares tells it when he has ended.
void CloudSaveBehaviour::OnDecisionTaken() {
  // A running Prepare() raises Ready itself when it succeeds. The decision is only noted here, so
  // that listeners are not called twice for it.
  if (preparing_ > 0) {
    hasDecidedDuringPrepare_ = true;
  } else {
    mainThread_->Post(RaiseReady);
  }
}
void CloudSaveBehaviour::TellDecisionDuringPrepare() {
  // With several preparations running, the last to end tells the decision. The exchange clears the
  // note, so it is told once.
  if (preparing_ == 0 && std::exchange(hasDecidedDuringPrepare_, false)) RaiseReady();
}

// ---- what happens to the account ----

std::function<void()> CloudSaveBehaviour::OnMain(void (CloudSaveBehaviour::*what)()) {
  return [mainThread = *mainThread_, this, what] { mainThread.Post([this, what] { (this->*what)(); }); };
}

// What fails is for the logout to log.
static SharedTask<> FlushBeforeLogout(std::shared_ptr<CloudSaveFacade> facade) {
  // Settled() waits for the end without throwing. A real failure is then passed on to the logout,
  // while a cancelled flush counts as a normal end.
  const auto flushing = facade->FlushNowAsync();
  co_await Settled(flushing);
  if (flushing.Failure() && !flushing.WasCancelled()) std::rethrow_exception(flushing.Failure());
}

void CloudSaveBehaviour::Listen() {
  const char* name = "CloudSaveBehaviour";
  completed_ = api_->OnAuthenticationCompleted().Add(
      name, [prepare = OnMain(&CloudSaveBehaviour::PrepareSignedIn)](const std::string&, bool) { prepare(); });
  failed_ = api_->OnAuthenticationFailed().Add(
      name, [prepare = OnMain(&CloudSaveBehaviour::PrepareSignedOut)](const std::string&) { prepare(); });
  // Unlike the other handlers, this one returns the running work, so the logout can wait for the
  // flush. It holds the facade itself and not this component.
  preLogout_ = api_->OnPreLogout().Add(name, [mainThread = *mainThread_, facade = facade_](const CancellationToken&) {
    return mainThread.RunAsync([facade] { return FlushBeforeLogout(facade); });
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
  // Removing the old registration first keeps it at one, however often this is called; Prepare()
  // calls it each time.
  storage_->OnStorageInvalidated().Remove(invalidated_);
  invalidated_ = storage_->OnStorageInvalidated().Add(
      "CloudSaveBehaviour", [hold = OnMain(&CloudSaveBehaviour::HoldUntilReload)](const auto&) { hold(); });
}

void CloudSaveBehaviour::OnDestroyed() {
  lifetime_.Cancel();
  decisionTimer_.Cancel();
  // facade_ is set before Listen() runs. Without it nothing was registered, and api_ and storage_
  // may still be null.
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
  // A Prepare() that began in session 0 now finds 1 at its end and drops its result, instead of
  // raising Ready or retrying for the former account.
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

Routine CloudSaveBehaviour::Prepare(bool isAuthenticated) {
  // A call with false does not undo an earlier sign-in; only SignedOut() clears the flag.
  isAuthenticated_ |= isAuthenticated;
  const int session = session_;
  // A count and not a flag, because preparations can overlap: when the first of two ends, 1 is
  // left, and a noted decision still waits.
  ++preparing_;
  const SharedTask<bool> preparing = facade_->PrepareAsync(isAuthenticated, lifetime_.Token());
  co_await Settled(preparing);
  // Must come before every return, also after a cancellation. Otherwise the count would stay above
  // 0, and later decisions would be noted but not told.
  --preparing_;
  ListenToStorage();  // a sign-out has dropped whoever did
  if (preparing.WasCancelled()) co_return;
  if (preparing.Failure()) Log().Warn("CloudSave: prepare failed: {}", MessageOf(preparing.Failure()));
  // The result belongs to an ended session. SignedOut() cleared the note, so a decision told here
  // was taken after the sign-out.
  if (session != session_) {
    TellDecisionDuringPrepare();
    co_return;
  }
  if (preparing.Failure()) {
    TellDecisionDuringPrepare();
  } else {
    // The Ready below also covers a decision taken meanwhile, so its note is dropped before
    // another preparation can tell it again.
    hasDecidedDuringPrepare_ = false;
    RaiseReady();
  }
  // Success alone is not enough: the result must be true and the decision taken. Otherwise a
  // signed-in player gets a retry, while an attempt without a sign-in ends here.
  const bool isDone = preparing.HasSucceeded() && preparing.Result() && facade_->IsDecided();
  if (isDone) retry_->Reset();
  if (isDone || !isAuthenticated) co_return;
  if (!facade_->IsDecided()) ArmDecisionTimeout();
  RetryLater();
}

// The timers end with this component.
void CloudSaveBehaviour::RetryLater() {
  const auto isNeeded = [this] { return isAuthenticated_ && (!facade_->IsSynced() || !facade_->IsDecided()); };
  retry_->Schedule(isNeeded, [this] { PrepareSignedIn(); }, lifetime_.Token());
}

void CloudSaveBehaviour::ArmDecisionTimeout() {
  // Both functions hold the facade and not this component. The first lets the timer see whether a
  // decision is still lacking.
  decisionTimer_.Arm([facade = facade_] { return !facade->IsDecided(); },
                     [facade = facade_](CancellationToken token) { return facade->DecideNowAsync(std::move(token)); },
                     decisionTimeoutSeconds, lifetime_.Token());
}

// Whatever was decided before, CloudSaveCheckpoints saves.
void CloudSaveBehaviour::OnPause(bool paused) {
  // facade_ is null while the start is still running or after it failed; then there is nothing to
  // decide.
  if (paused && facade_ && !facade_->IsDecided()) StartRoutine(DecideOnPause());
}

Routine CloudSaveBehaviour::DecideOnPause() {
  try {
    co_await facade_->DecideNowAsync();
    // The flush follows the decision, and is skipped if the decision throws.
    if (facade_->Options.FlushOnPause) co_await facade_->FlushNowAsync();
  } catch (...) {
    Log().Warn("CloudSave: decision on pause failed: {}", MessageOf(std::current_exception()));
  }
}

}  // namespace game
