#include "server/accounts/AccountService.h"

#include "sdk/core/Crypto.h"
#include "server/accounts/AccountLoginMethods.h"
#include "server/accounts/legacy/StickyIdDeviceMigrator.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

bool AccountService::IsReady() const { return client_->IsReady(); }

std::shared_ptr<IAccountClient> AccountService::GetClient() const {
  if (!IsReady()) ThrowNotReady(typeid(IAccountClient));
  return client_;
}

base::SharedTask<bool> AccountService::HasNoLoginAsync(base::CancellationToken token) {
  if (!IsReady()) co_return false;
  const auto reading = co_await base::Settled(GetClient()->GetAccountAsync(token));
  co_return reading.HasSucceeded() && AccountLoginMethods::ProviderCount(reading.Result()) == 0;
}

base::SharedTask<std::optional<std::string>> AccountService::LoginAsync(std::string known,
                                                                        base::CancellationToken token) {
  if (!IsReady()) co_return std::nullopt;
  const auto reading = co_await base::Settled(GetClient()->GetAccountAsync(token));
  if (!reading.HasSucceeded() || !reading.Result().User) co_return std::nullopt;
  const User user = *reading.Result().User;
  const std::string google = LoginOf(user.GoogleId), apple = LoginOf(user.AppleId);
  co_return google.empty() || (apple == known && !apple.empty()) ? apple : google;
}

std::string IAccountService::LoginOf(const std::string& googleOrAppleId) {
  constexpr std::size_t length = 16;
  if (googleOrAppleId.empty()) return "";
  return sdk::Crypto::ToHex(sdk::Crypto::Sha256(googleOrAppleId).substr(0, length));
}

base::SharedTask<DeleteAccountResult> AccountService::DeleteCurrentAccountAsync(base::CancellationToken token) {
  const std::string userId = currentUserId_ ? currentUserId_() : "";
  const DeleteAccountResult result = co_await GetClient()->DeleteAccountAsync(token);
  if (!result.Success) co_return result;
  try {
    if (accountDeleted_) accountDeleted_(userId);
  } catch (...) {  // the account is deleted, whatever fails here
    NakamaLogger::Auth().Exception(std::current_exception(), "accountDeleted callback threw");
  }
  if (StickyIdDeviceMigrator::ClearPendingUnlinkForDeletedAccount(userId)) {
    NakamaLogger::Auth().Info(
        "Account deleted: the pending legacy sticky-id unlink scoped to it was dropped (the account no longer "
        "exists).");
  }
  co_return result;
}

}  // namespace server
