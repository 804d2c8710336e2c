#include "server/liveops/LiveOpsModuleLife.h"

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/INakamaApiService.h"
#include "server/core/session/AnnouncedSessionScope.h"

namespace server {
using Services = sdk::MorvikTevlaServices;

LiveOpsModuleLife::LiveOpsModuleLife(const sdk::LogCategory& log, PostAuthInitCoordinator::RunSequence prepare,
                                     std::function<bool(StorageClearReason)> storageCleared, const char* announcement)
    : log_(log),
      storageCleared_(std::move(storageCleared)),
      announcement_(announcement),
      coordinator_(std::make_shared<PostAuthInitCoordinator>(std::move(prepare), AnnouncedSessionScope::TryGet,
                                                             [&log](const std::string& text) { log.Warn(text); })) {}

LiveOpsModuleLife::~LiveOpsModuleLife() { coordinator_->Reset(); }

void LiveOpsModuleLife::Listen(bool autoInitializeOnAuth) {
  const auto api = Services::TryGet<INakamaApiService>();
  if (!api) {
    if (!autoInitializeOnAuth) return;
    log_.Warn(
        "Auto Initialize On Auth is enabled but INakamaApiService is not registered; skipping post-authentication "
        "subscription.");
    return;
  }
  coordinator_->SetAutoInitializeOnAuth(autoInitializeOnAuth);
  api->OnPostAuthentication().Add<&LiveOpsModuleLife::OnPostAuthentication>(shared_from_this());
  StorageClearedSignal::Cleared().Add<&LiveOpsModuleLife::OnStorageCleared>(shared_from_this());
}

void LiveOpsModuleLife::Stop() {
  if (const auto api = Services::TryGet<INakamaApiService>()) {
    api->OnPostAuthentication().Remove<&LiveOpsModuleLife::OnPostAuthentication>(this);
  }
  StorageClearedSignal::Cleared().Remove<&LiveOpsModuleLife::OnStorageCleared>(this);
  coordinator_->Reset();
}

base::SharedTask<> LiveOpsModuleLife::OnPostAuthentication(std::string userId, bool, base::CancellationToken session) {
  if (coordinator_->OnSignIn(userId, session)) sdk::Forget(PrepareInBackground(userId, session));
  co_return;
}

base::FreeTask<> LiveOpsModuleLife::PrepareInBackground(std::string userId, base::CancellationToken session) {
  log_.Info(announcement_, userId);
  const auto preparing = co_await base::Settled(coordinator_->RunOrJoinAsync(userId, session));
  if (preparing.HasSucceeded()) co_return;
  if (preparing.WasCancelled() && session.IsCancelled()) {
    log_.Info("Post-auth sync abandoned: user {} is no longer the authenticated account.", userId);
  } else {
    log_.Warn("Post-auth sync failed: {}", base::Describe(preparing.Failure()));
  }
}

void LiveOpsModuleLife::OnStorageCleared(StorageClearReason reason) {
  if (!storageCleared_(reason) || reason != StorageClearReason::LocalDataReset) return;
  if (const auto api = Services::TryGet<INakamaApiService>()) {
    sdk::Forget(coordinator_->OnLocalDataResetAsync(api->UserId()));
  }
}

base::SharedTask<> LiveOpsModuleLife::InitializeAfterAuthenticationAsync(std::string userId,
                                                                         base::CancellationToken token) {
  return coordinator_->RunOrJoinAsync(std::move(userId), std::move(token));
}

std::optional<PostAuthInitResult> LiveOpsModuleLife::ResultFor(const std::string& userId) const {
  return coordinator_->ResultFor(userId);
}

std::function<bool()> LiveOpsModuleLife::IsCurrentUser(std::string userId) {
  return [userId = std::move(userId)] {
    const auto api = Services::TryGet<INakamaApiService>();
    return !api || api->UserId() == userId;
  };
}

}  // namespace server
