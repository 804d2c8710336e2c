#include "server/auth/SessionRefresher.h"

#include "server/auth/INakamaApiClient.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/calls/RpcStatus.h"

namespace server {

base::SharedTask<SessionRef> SessionRefresher::RefreshAsync(std::string refreshToken, base::CancellationToken token) {
  if (const SessionRef renewed = sessions_->FindRenewed(refreshToken)) co_return renewed;
  if (std::exchange(refreshToken_, refreshToken) != refreshToken) {
    late_.clear();
    sending_ = {};
  }
  if (!sending_ || sending_.HasEnded()) sending_ = SendAsync(refreshToken);
  const base::SharedTask<SessionRef> sending = sending_;
  const auto waiting = co_await base::Settled(base::UnlessCancelled(sending, token));
  if (!sending.HasEnded() && sending_ == sending) {
    late_.push_back(std::exchange(sending_, {}));
  } else if (HasStatus(waiting.Failure(), StatusCode::Unauthenticated)) {  // an earlier call may have used up the token
    co_await base::Settled(base::UnlessCancelled(base::AllOf(late_), token));
    if (const SessionRef renewed = sessions_->FindRenewed(refreshToken)) co_return renewed;
  }
  co_return waiting.Result();
}

base::FreeTask<SessionRef> SessionRefresher::SendAsync(std::string refreshToken) const {
  const auto client = GetReadyClient<INakamaApiClient>(*server_);
  const auto asking = co_await base::Settled(client->SessionRefreshAsync(refreshToken));
  if (IsAccountGone(asking.Failure())) {
    throw base::RpcError(static_cast<int>(StatusCode::Unauthenticated), base::MessageOf(asking.Failure()),
                         asking.Failure());
  }
  const SessionRef session = asking.Result();
  if (!IsUsableSession(session)) co_return session;
  if (session->RefreshToken.empty()) {  // the old refresh token stays valid
    co_return std::make_shared<const Session>(session->Token, refreshToken, session->UserId);
  }
  sessions_->NoteRenewed(refreshToken, session);
  co_return session;
}

}  // namespace server
