#include "sdk/identity/IdentityService.h"

#include <utility>

#include "engine/platform/Preferences.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/Uuid.h"
#include "sdk/identity/IdentityLogger.h"

namespace game {
using engine::Preferences;
using server::IUserAuthProvider;

static constexpr const char* nonStickyKey = "identity.nonstickyid";
static constexpr const char* installationKey = "identity.installationid";
static constexpr const char* phoneKey = "identity.phone";

IdentityService::IdentityService(UserAuthProviderSelector providers, std::shared_ptr<IdentityPlugin> plugin,
                                 std::string firstStickyId)
    : providers_(std::move(providers)), stickyIds_(plugin, std::move(firstStickyId)), legacyIds_(plugin) {
  GetMorvikId();
  ForgetOtherPhone(*plugin);
}

// ---- the ids of this device ----

// A backup, or a move to a new phone, brings the installation of another one along. The server would take the two for
// one, and they would no longer see each other's progress.
void IdentityService::ForgetOtherPhone(IdentityPlugin& plugin) {
  try {
    const std::string phone = plugin.GetAndroidId(), known = Preferences::GetText(phoneKey);
    if (phone.empty() || phone == known) return;
    if (!known.empty()) ClearInstallationId();
    Preferences::Set(phoneKey, phone);
  } catch (const std::exception& error) {
    IdentityLogger::StickyId().Warn("Nobody knows whether this is still the same phone: {}", error.what());
  }
}

std::string IdentityService::GetStickyId() {
  const std::lock_guard lock(mutex_);
  if (!stickyId_.empty()) return stickyId_;
  const StickyId found = stickyIds_.GetOrCreate();
  if (found.id.empty()) {
    if (!std::exchange(isMissingLogged_, true)) {
      IdentityLogger::StickyId().Error(
          "[IdentityService] Sticky id unavailable: the backing store is not ready yet. Wait on "
          "IsStickyIdReady/GetStickyIdAsync before authenticating.");
    }
    return "";
  }
  isMissingLogged_ = false;
  if (!std::exchange(isUnpersistedLogged_, !found.isPersisted) && !found.isPersisted) {
    IdentityLogger::StickyId().Error(
        "[IdentityService] Sticky id could not be persisted; using the in-memory id for this session and retrying on "
        "every call.");
  }
  if (found.isPersisted) stickyId_ = found.id;
  return found.id;
}

bool IdentityService::IsStickyIdReady() {
  const std::lock_guard lock(mutex_);
  return !stickyId_.empty() || stickyIds_.IsReady();
}

base::SharedTask<std::string> IdentityService::GetStickyIdAsync(int timeoutSeconds, Token token) {
  constexpr std::int64_t pollMs = 100;
  const base::CancellationSource patience({token});
  patience.CancelAfter(std::int64_t{1000} * timeoutSeconds);
  for (;;) {
    const std::string id = IsStickyIdReady() ? GetStickyId() : "";
    if (!id.empty()) co_return id;
    co_await base::Delay(pollMs, patience.Token());
  }
}

std::string IdentityService::GetLegacyStickyId() {
  const std::lock_guard lock(mutex_);
  return legacyIds_.Get().id;
}

void IdentityService::ResetStickyId() {
  const std::lock_guard lock(mutex_);
  IdentityLogger::StickyId().Warn("ResetStickyId: rotating the sticky id.");
  if (!stickyIds_.Reset()) {
    IdentityLogger::StickyId().Error(
        "[IdentityService] ResetStickyId: the persisted sticky id could NOT be deleted; the previous id will be loaded "
        "again on the next call.");
  }
  legacyIds_.Reset();
  stickyId_.clear();
  isMissingLogged_ = isUnpersistedLogged_ = false;
}

std::string IdentityService::GetKept(const char* key) {
  const std::lock_guard lock(mutex_);
  std::string id = Preferences::GetText(key);
  if (id.empty()) Preferences::Set(key, id = sdk::NewUuid());
  return id;
}
std::string IdentityService::GetNonStickyId() { return GetKept(nonStickyKey); }
std::string IdentityService::GetInstallationId() { return GetKept(installationKey); }
void IdentityService::ClearInstallationId() { Preferences::Delete(installationKey); }
std::string IdentityService::GetMorvikId() { return sdk::AnalyticsUserIdHelper::GetUserId(); }

void IdentityService::ResetLocalData() {
  IdentityLogger::Auth().Warn("ResetLocalData: clearing all local identity data.");
  for (const auto& provider : providers_.GetAllProviders()) provider->ClearCache();
  ClearInstallationId();
  Preferences::Delete(nonStickyKey);
  sdk::AnalyticsUserIdHelper::Forget();
  ResetStickyId();
  Preferences::Save();
}

// ---- who is signed in ----

std::shared_ptr<IUserAuthProvider> IdentityService::GetUserAuthProvider(const std::string& providerId) {
  return providers_.GetProvider(providerId);
}

std::shared_ptr<IUserAuthProvider> IdentityService::FindOrPrimary(const std::string& providerId) const {
  if (const auto provider = providers_.GetProvider(providerId)) return provider;
  IdentityLogger::Auth().Warn("Requested provider '{}' is not available. Falling back to primary provider '{}'.",
                              providerId, Primary()->ProviderId());
  return Primary();
}

IdentityService::InfoTask IdentityService::GetUserAuthInfoAsync(std::string providerId, Token token) {
  return FindOrPrimary(providerId)->AuthenticateAsync(std::move(token));
}
IdentityService::InfoTask IdentityService::TryRestoreSessionAsync(std::string providerId, Token token) {
  return FindOrPrimary(providerId)->TryRestoreSessionAsync(std::move(token));
}

std::string IdentityService::GetUserIdOrStickyId() {
  const std::string userId = GetCachedUserId();
  return userId.empty() ? GetStickyId() : userId;
}

base::SharedTask<std::string> IdentityService::GetUserIdOrStickyIdAsync() {
  constexpr int patienceSeconds = 10;
  if (const std::string userId = GetCachedUserId(); !userId.empty()) co_return userId;
  const server::UserAuthInfoResult result = co_await Primary()->AuthenticateAsync();
  if (result.Success && result.Info && !result.Info->UserId.empty()) co_return result.Info->UserId;
  co_return co_await GetStickyIdAsync(patienceSeconds, {});
}

}  // namespace game
