#include "game/accounts/spare/CloudSaveBehaviour.h"

#include <algorithm>

#include "base/Task.h"
#include "engine/scene/GameObject.h"
#include "game/accounts/spare/CloudSaveCheckpoints.h"
#include "game/kits/KeepFirst.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PackageRegistry.h"
#include "server/storage/StorageModule.h"

namespace game {
using server::CloudSaveFacade;

static Ref<CloudSaveBehaviour> primary;

std::shared_ptr<CloudSaveFacade> CloudSaveBehaviour::Facade() { return primary ? primary->facade_ : nullptr; }

void CloudSaveBehaviour::OnCreated() {
  if (!KeepFirst(primary, *this)) return;
  Object().KeepBetweenScenes();
  StartRoutine(Begin());
}

Routine CloudSaveBehaviour::Begin() {
  using Services = sdk::MorvikTevlaServices;
  const auto areReady = std::make_shared<bool>(false);
  if (const auto packages = Services::TryGet<sdk::PackageRegistry>()) {
    packages->WhenAllPackagesInitialized([areReady] { *areReady = true; });
    co_await Until([areReady] { return *areReady; });
  }
  api_ = Services::TryGet<server::INakamaApiService>();
  storage_ = server::StorageModule::TryGetApi();
  if (!api_ || !storage_) {
    LogWarning("CloudSave: the storage is off; so is the cloud save");
    co_return;
  }
  server::CloudSaveOptions options;
  Configure(options);
  const auto facade = std::make_shared<CloudSaveFacade>(storage_, options, CreateLegacyReader());
  facade->DecisionTaken.Add(this, [this] {
    if (preparing_ == 0) Ready.Raise();
  });
  co_await facade->LoadLocalAsync(lifetime_.Token());
  facade_ = facade;
  Object().Add<CloudSaveCheckpoints>().Bind(facade);
  Ready.Raise();
  Listen();
  if (api_->IsUserAuthenticated()) StartRoutine(Prepare(true));
  timeout_ = StartRoutine(DecideAfterTimeout());
}

// ---- what happens to the account ----

void CloudSaveBehaviour::OnMain(void (CloudSaveBehaviour::*what)()) {
  MainThread::Post([self = Ref<CloudSaveBehaviour>(*this), what] {
    if (self) (*self.*what)();
  });
}

static SharedTask<> FlushBeforeLogout(std::shared_ptr<CloudSaveFacade> facade) {
  co_await base::OnMainThread();
  co_await Settled(facade->FlushNowAsync());
}

void CloudSaveBehaviour::Listen() {
  const char* name = "CloudSaveBehaviour";
  completed_ = api_->OnAuthenticationCompleted().Add(name, [this](const std::string&, bool) { PrepareSignedIn(); });
  failed_ = api_->OnAuthenticationFailed().Add(name, [this](const std::string&) { StartRoutine(Prepare(false)); });
  preLogout_ = api_->OnPreLogout().Add(
      name, [facade = facade_](const CancellationToken&) -> SharedTask<> { return FlushBeforeLogout(facade); });
  logout_ = api_->OnLogout().Add(name, [this]() -> SharedTask<> {
    OnMain(&CloudSaveBehaviour::SignedOut);
    return AllOf({});
  });
  clear_ = api_->OnClearLocalData().Add(name, [this]() -> SharedTask<> {
    OnMain(&CloudSaveBehaviour::HoldUntilReload);
    OnMain(&CloudSaveBehaviour::PrepareSignedIn);
    return AllOf({});
  });
  ListenToStorage();
}

void CloudSaveBehaviour::ListenToStorage() {
  storage_->OnStorageInvalidated().Remove(invalidated_);
  invalidated_ = storage_->OnStorageInvalidated().Add(
      "CloudSaveBehaviour", [this](const auto&) { OnMain(&CloudSaveBehaviour::HoldUntilReload); });
}

void CloudSaveBehaviour::OnDestroyed() {
  lifetime_.Cancel();
  if (!facade_) return;
  api_->OnAuthenticationCompleted().Remove(completed_);
  api_->OnAuthenticationFailed().Remove(failed_);
  api_->OnPreLogout().Remove(preLogout_);
  api_->OnLogout().Remove(logout_);
  api_->OnClearLocalData().Remove(clear_);
  storage_->OnStorageInvalidated().Remove(invalidated_);
}

void CloudSaveBehaviour::SignedOut() {
  isAuthenticated_ = false;
  retrySeconds_ = 0;
  ++session_;
  timeout_.Stop();
  facade_->EndSession();
}

void CloudSaveBehaviour::HoldUntilReload() {
  facade_->HoldUntilReload();
  timeout_.Stop();
  timeout_ = StartRoutine(DecideAfterTimeout());
}

Routine CloudSaveBehaviour::Prepare(bool isAuthenticated) {
  isAuthenticated_ |= isAuthenticated;
  const int session = session_;
  ++preparing_;
  const SharedTask<bool> preparing = facade_->PrepareAsync(isAuthenticated, lifetime_.Token());
  co_await Settled(preparing);
  --preparing_;
  ListenToStorage();  // a sign-out has dropped whoever did
  if (preparing.Failure()) LogWarning("CloudSave: prepare failed: {}", MessageOf(preparing.Failure()));
  if (session != session_) co_return;
  Ready.Raise();
  const bool isSynced = preparing.HasSucceeded() && preparing.Result();
  if (isSynced) retrySeconds_ = 0;
  if (!isAuthenticated || (isSynced && facade_->IsDecided())) co_return;
  if (!facade_->IsDecided() && !timeout_.IsRunning()) timeout_ = StartRoutine(DecideAfterTimeout());
  if (!retry_.IsRunning()) retry_ = StartRoutine(RetryLater());
}

Routine CloudSaveBehaviour::RetryLater() {
  retrySeconds_ = std::clamp(retrySeconds_ * 2, 15, 300);
  co_await RealSeconds(retrySeconds_);
  retry_ = {};
  if (isAuthenticated_ && (!facade_->IsSynced() || !facade_->IsDecided())) StartRoutine(Prepare(true));
}

Routine CloudSaveBehaviour::DecideAfterTimeout() {
  co_await RealSeconds(decisionTimeoutSeconds);
  if (!facade_->IsDecided()) co_await facade_->DecideNowAsync(lifetime_.Token());
}

// The decision may be what the player waits for when he leaves; whatever was decided before, CloudSaveCheckpoints
// saves.
void CloudSaveBehaviour::OnPause(bool paused) {
  if (paused && facade_ && !facade_->IsDecided()) StartRoutine(DecideOnPause());
}

Routine CloudSaveBehaviour::DecideOnPause() {
  co_await facade_->DecideNowAsync();
  if (facade_->Options.FlushOnPause) sdk::Forget(facade_->FlushNowAsync());
}

}  // namespace game
