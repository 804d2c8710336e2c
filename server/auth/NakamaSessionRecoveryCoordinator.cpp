/*
 * Holds the current session and keeps the token store in step with it while sign-ins, sign-outs
 * and recoveries compete. Callers join one recovery flight, which remembers the generation and the
 * token it started with; Replace raises the generation, so the result of an outdated flight can be
 * refused. Refresh tokens that were already used lead to the session that came from renewing them.
 * Replace, Store, Forget and Renewed take no lock themselves and rely on the caller holding the
 * mutex.
 */
#include "server/auth/NakamaSessionRecoveryCoordinator.h"

#include "sdk/core/AsyncExtensions.h"

namespace server {

std::string NakamaSessionRecoveryCoordinator::UserId() const {
  const SessionRef session = session_.Get();
  return session ? session->UserId : "";
}
std::string NakamaSessionRecoveryCoordinator::AuthToken() const {
  const SessionRef session = session_.Get();
  return session ? session->Token : "";
}
std::string NakamaSessionRecoveryCoordinator::RefreshToken() const {
  const SessionRef session = session_.Get();
  return session ? session->RefreshToken : "";
}
bool NakamaSessionRecoveryCoordinator::IsAmbientUser(const std::string& userId) const {
  const SessionRef session = session_.Get();
  return session && session->UserId == userId;
}

// ---- changes ----

void NakamaSessionRecoveryCoordinator::Replace(SessionRef session, SessionRef announcementOwner) {
  announcementOwner_ = std::move(announcementOwner);
  session_.Exchange(std::move(session));
  // Drops a pending wipe, which would otherwise delete the tokens of a session just installed.
  mustClearStore_ = false;
  ++recoveryGeneration_;
}

// Tries again later if the keychain is full or refuses: the next launch signs in the stored player.
void NakamaSessionRecoveryCoordinator::Store() {
  const SessionRef current = session_.Get();
  bool isStored = true;
  if (mustClearStore_) {
    isStored = tokenStore_.Clear();
    mustClearStore_ = !isStored;
  } else if (const SessionRef renewed = Renewed(current ? current->RefreshToken : tokenStore_.ReadRefreshToken())) {
    // The renewed session goes first, because the refresh token of the current session, or the one
    // in the store, has already been used.
    isStored = current ? tokenStore_.Save(renewed->Token, renewed->RefreshToken) : tokenStore_.Renew(*renewed);
  } else if (current) {
    isStored = tokenStore_.Save(current->Token, current->RefreshToken);
  }
  if (!isStored && !std::exchange(willStoreLater_, true)) sdk::Forget(StoreLaterAsync(weak_from_this()));
}
base::FreeTask<> NakamaSessionRecoveryCoordinator::StoreLaterAsync(
    std::weak_ptr<NakamaSessionRecoveryCoordinator> weak) {
  constexpr std::int64_t pauseMs = 60000;
  co_await base::Delay(pauseMs);
  const auto self = weak.lock();
  if (!self) co_return;
  const std::lock_guard lock(self->mutex_);
  self->willStoreLater_ = false;
  // DropRefreshToken leaves a session without a refresh token after discarding the stored tokens;
  // such a session is not written back.
  if (!self->CurrentSession() || !self->RefreshToken().empty()) self->Store();
}

void NakamaSessionRecoveryCoordinator::Install(const SessionRef& session, bool ownsAnnouncement) {
  const std::lock_guard lock(mutex_);
  const SessionRef renewed = Renewed(session->RefreshToken);
  // The token may have been renewed before this session is installed; the renewed session is taken
  // instead, but only for the same user.
  const SessionRef& latest = renewed && renewed->UserId == session->UserId ? renewed : session;
  Replace(latest, ownsAnnouncement ? latest : nullptr);
  flight_ = nullptr;
  diagnostics_->MarkDetached();
  Store();
}

void NakamaSessionRecoveryCoordinator::Forget() {
  Replace(nullptr, nullptr);
  flight_ = nullptr;
  diagnostics_->Clear();
}

void NakamaSessionRecoveryCoordinator::Clear() {
  const std::lock_guard lock(mutex_);
  Forget();
  // Set after Forget, since Replace resets it.
  mustClearStore_ = true;
  Store();
}

bool NakamaSessionRecoveryCoordinator::ClearProvisionalMigrationSession(const SessionRef& expected) {
  const std::lock_guard lock(mutex_);
  // Compares the objects, not their contents. Unlike Clear, a match leaves the token store as it
  // is.
  if (CurrentSession() != expected) return false;
  Forget();
  return true;
}

NakamaSessionRecoveryCoordinator::Claim NakamaSessionRecoveryCoordinator::ClaimAnnouncement(
    const SessionRef& expected) {
  const std::lock_guard lock(mutex_);
  const SessionRef current = session_.Get();
  // True if the claim on a session other than the expected one is already held; otherwise the
  // claim passes to the caller.
  const bool isOwned = current && current != expected && current == announcementOwner_;
  if (!isOwned) announcementOwner_ = current;
  return {current, isOwned};
}

// ---- refresh tokens ----

void NakamaSessionRecoveryCoordinator::NoteRenewed(const std::string& usedRefreshToken, const SessionRef& session) {
  const std::lock_guard lock(mutex_);
  // If A was renewed to B and B to C, both A and B lead to the session with C. A token outside
  // this chain starts a new set.
  if (!renewed_ || renewed_->RefreshToken != usedRefreshToken) usedRefreshTokens_.clear();
  usedRefreshTokens_.insert(usedRefreshToken);
  usedRefreshTokens_.erase(session->RefreshToken);  // the server may return the same token again
  renewed_ = session;
  Store();
}

SessionRef NakamaSessionRecoveryCoordinator::FindRenewed(const std::string& usedRefreshToken) const {
  const std::lock_guard lock(mutex_);
  return Renewed(usedRefreshToken);
}
SessionRef NakamaSessionRecoveryCoordinator::Renewed(const std::string& usedRefreshToken) const {
  return usedRefreshTokens_.contains(usedRefreshToken) ? renewed_ : nullptr;
}

// ---- recovery ----

NakamaSessionRecoveryCoordinator::Flight NakamaSessionRecoveryCoordinator::JoinOrStartFlight(bool& isNew) {
  const std::lock_guard lock(mutex_);
  isNew = !flight_ || flight_->Completion.Task().HasEnded();
  if (isNew) {
    flight_ = std::make_shared<SessionRecoveryFlight>(recoveryGeneration_, AuthToken(), diagnostics_->StartRecovery());
  }
  return flight_;
}

void NakamaSessionRecoveryCoordinator::Detach(const Flight& flight) {
  const std::lock_guard lock(mutex_);
  // A late call for an older flight must not remove a newer one.
  if (flight_ == flight) flight_ = nullptr;
}

bool NakamaSessionRecoveryCoordinator::IsRecoveryCurrent(const SessionRecoveryFlight& flight) const {
  const std::lock_guard lock(mutex_);
  return flight.Generation == recoveryGeneration_;
}

SessionRef NakamaSessionRecoveryCoordinator::SupersededSession(const SessionRecoveryFlight& flight) const {
  const SessionRef current = session_.Get();
  // DropRefreshToken keeps the token in its copy, so that change does not count as a new session.
  return current && !current->Token.empty() && current->Token != flight.TokenAtStart ? current : nullptr;
}

// An empty optional means that the result was refused, an empty string that there was no session
// before.
std::optional<std::string> NakamaSessionRecoveryCoordinator::InstallRecovered(const SessionRecoveryFlight& flight,
                                                                              const SessionRef& session,
                                                                              const std::string& usedRefreshToken) {
  const std::lock_guard lock(mutex_);
  const std::string previousUserId = UserId();
  // Lets a result through although the generation has moved, say from 4 to 5, if the session now
  // installed belongs to the same user and holds the very refresh token that this flight used.
  const bool isItsSuccessor =
      !usedRefreshToken.empty() && RefreshToken() == usedRefreshToken && previousUserId == session->UserId;
  if (flight.Generation != recoveryGeneration_ && !isItsSuccessor) return std::nullopt;
  Replace(session, previousUserId != session->UserId ? session : nullptr);
  Store();
  return previousUserId;
}

bool NakamaSessionRecoveryCoordinator::DropRefreshToken(const SessionRecoveryFlight& flight) {
  const std::lock_guard lock(mutex_);
  if (flight.Generation != recoveryGeneration_) return false;
  tokenStore_.DiscardTokensKeepOwner();
  const SessionRef before = session_.Get();
  if (!before) return true;
  // Sessions are constant and shared, so a copy without the refresh token takes the place of the
  // old one. The generation stays, which keeps the flight current, and the claim has to move along
  // because it is compared by pointer.
  const SessionRef copy = std::make_shared<const Session>(before->Token, "", before->UserId);
  if (announcementOwner_ == before) announcementOwner_ = copy;
  session_.Exchange(copy);
  return true;
}

// ---- blocks ----

std::shared_ptr<void> NakamaSessionRecoveryCoordinator::BlockRecoveryDeviceAuthFallback() {
  return Hold(recoveryDeviceAuthBlockCount_);
}
std::shared_ptr<void> NakamaSessionRecoveryCoordinator::BlockDeviceAuthForPlatformAccountSwitch() {
  return Hold(platformAccountSwitchBlockCount_);
}
std::shared_ptr<void> NakamaSessionRecoveryCoordinator::Hold(std::atomic<int>& count) {
  ++count;
  // The deleter lowers the count when the last copy of the pointer is gone, and the captured self
  // keeps the coordinator alive until then.
  return {&count, [self = shared_from_this()](std::atomic<int>* held) { --*held; }};
}

}  // namespace server
