/*
 * Sends the session message in a loop and pauses between attempts while the failures look
 * transient. Success or a changed player ends it with true, the last failed attempt with false,
 * and other errors are thrown on.
 */
#include "server/auth/SessionInitSender.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/BackOff.h"
#include "server/auth/AuthFailure.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

int SessionInitSender::GetDelayMs(int attempt) { return static_cast<int>(sdk::BackOff::PauseMs(attempt, 8)); }

base::FreeTask<bool> SessionInitSender::SendAsync(std::shared_ptr<INakamaApiClient> client, std::string userId,
                                                  std::function<std::string()> currentUserId, Delay delay) {
  base::Given(client.get(), "client");
  constexpr int attempts = 4;
  for (int attempt = 1;; ++attempt) {
    const auto sending = co_await base::Settled(sdk::InvokeAsync([client] { return client->OnSessionInitAsync(); }));
    const std::exception_ptr error = sending.Failure();
    if (!error) co_return true;
    if (!AuthNetworkFailureClassifier::IsLikelyTransientNetworkFailure(error)) std::rethrow_exception(error);
    const std::string text = AuthNetworkFailureClassifier::Summarize(error);
    // Tested before the pause, so four attempts have only three pauses and the last failure is
    // reported without a wait.
    if (attempt == attempts) {
      NakamaLogger::Auth().Warn("OnSessionInit failed after {} attempts: {}", attempt, text);
      co_return false;
    }
    NakamaLogger::Auth().Warn("OnSessionInit transient failure (attempt {}/{}): {}", attempt, attempts, text);
    co_await delay(GetDelayMs(attempt));
    // The player is compared after the pause, because the account can change during it. The first
    // attempt is sent without this check.
    if (currentUserId() == userId) continue;
    NakamaLogger::Auth().Info("OnSessionInit retry dropped: the account changed or logged out.");
    co_return true;
  }
}

}  // namespace server
