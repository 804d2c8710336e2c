#pragma once
#include <atomic>

#include "base/SharedSlot.h"
#include "server/core/tracking/RaiseLogged.h"
#include "server/liveops/KeptMoments.h"
#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/LiveOpsRetry.h"

namespace server {

// Base of the container handlers of all live features. Each answer of the server is the whole state of a container. The
// device keeps the answer to the latest request, and the game continues with it when the server does not answer.
// Created by the service when the caches are loaded. `Interface` is what the game sees; `Stored` is the class stored on
// the device, with a DataByContainerId.
template <class Interface, class Stored, class SyncResult, class Code>
class LiveOpsContainerHandler
    : public Interface,
      public std::enable_shared_from_this<LiveOpsContainerHandler<Interface, Stored, SyncResult, Code>> {
 public:
  using Cache = Stored;
  using Data = typename Interface::Data;
  using Result = sdk::Result<SyncResult, Code>;

  const std::string& ContainerId() const override { return containerId_; }
  Data CurrentData() const override { return current_.Get(); }
  // Returns the current state. Call after an event that was raised with the state `told`, since subscribers may have
  // changed the state.
  Data Latest(const Data& told) const {
    const Data current = CurrentData();  // null if a subscriber has ended the service
    return current ? current : told;
  }
  // False while only the device knows this container, and the server has not listed it for the player.
  std::atomic<bool> IsListed = true;
  // Whether the player that this container was bound for is still signed in. The storage learns of the next player a
  // little later.
  bool IsForThisPlayer() const { return playerId_.empty() || playerId_ == LiveOpsCaches::SignedInPlayer(); }
  // Whether the player has changed something in this container that the server has not confirmed. Such a container is
  // synced before a sign-out, since the device forgets it then.
  bool HasUntoldChanges() const { return toldChanges_ != changes_; }
  // Corrects the moments that KeptMoments has stored, such as that of the last sync. Call after the trusted clock was
  // set.
  void FollowClock() {
    {
      const std::lock_guard lock(cache_->Content());
      if (IsOver() || !moments_.FollowClock()) return;
    }
    caches_->template RequestCacheFlush<Stored>();
  }

 protected:
  // Without `time`, moments_ stores nothing.
  LiveOpsContainerHandler(const sdk::LogCategory& log, std::string containerId, std::shared_ptr<LiveOpsCaches> caches,
                          std::shared_ptr<sdk::ITrustedTimeService> time = nullptr)
      : containerId_(containerId.empty() ? throw base::ArgumentNullError("containerId") : std::move(containerId)),
        caches_(base::Given(std::move(caches), "caches")),
        cache_(base::Given(caches_->Get<Stored>(), "cache")),
        moments_(containerId_, std::move(time)),
        log_(log) {
    const std::lock_guard lock(cache_->Content());
    const auto found = cache_->DataByContainerId.find(containerId_);
    if (found != cache_->DataByContainerId.end()) current_.Exchange(std::make_shared<const Content>(found->second));
  }

  // Whether another player has signed in, or this player's data was deleted. Check before each event that follows
  // another event: its subscribers may have signed in another player, and that player must not get the winnings.
  bool IsNextPlayerHere() const {
    const std::string player = LiveOpsCaches::SignedInPlayer();
    return cache_->IsDeleted() || (!player.empty() && !playerId_.empty() && player != playerId_);
  }
  // Raises an event that follows another one, unless the player has changed.
  template <class... Args>
  void RaiseNext(const base::SharedEvent<void(Args...)>& event, const char* failure,
                 std::type_identity_t<Args>... args) const {
    if (!IsNextPlayerHere()) RaiseLogged(event, log_, failure, args...);
  }

  // ---- syncing ----

  // Returns the error to report if the server cannot be asked now, or empty if it can.
  std::optional<sdk::Error<Code>> ReasonNotToAsk(const base::CancellationToken& token, bool isOnlineReady) const {
    if (token.IsCancelled()) return sdk::Error(Code::Cancelled, std::make_exception_ptr(base::Cancelled(token)));
    if (isOnlineReady && IsForThisPlayer()) return {};
    return sdk::Error(Code::NotReady, std::string(caches_->Texts().notReady));
  }

  void CheckPlayer() const {  // call before each attempt
    if (!IsForThisPlayer()) throw base::InvalidOperation("Another player has signed in.");
  }

  // Returns the number of the next request. Call before each request whose answer contains the container's state, and
  // pass the number to IsTooLate when the answer has arrived.
  int NextQuestion() { return ++asked_; }

  // Call NoteChange whenever the game has changed the state, and when the handler starts with a state that an earlier
  // run of the program may not have sent. Read Changes before a sync collects what it sends, and pass that number to
  // NoteTold once the server has answered.
  void NoteChange() { ++changes_; }
  int Changes() const { return changes_; }
  void NoteTold(int changes) {
    int told = toldChanges_;
    while (told < changes && !toldChanges_.compare_exchange_weak(told, changes)) {
    }
  }

  // Sends a request, and repeats it if that may help. `question` is set to the number of the request that was answered.
  // The overload without `isOfUse` is for answers with Status and Data. It accepts an answer with the status Ok but
  // without Data only if the device has a state.
  template <class Answer>
  base::FreeTask<sdk::Result<Answer, Code>> AskAsync(
      std::function<base::SharedTask<Answer>(base::CancellationToken)> ask, int& question,
      base::CancellationToken token) {
    return AskAsync<Answer>(std::move(ask), question, std::move(token), [this](const Answer& answer) {
      return answer.Status != decltype(answer.Status)::Ok || answer.Data || CurrentData();
    });
  }
  template <class Answer>
  base::FreeTask<sdk::Result<Answer, Code>> AskAsync(
      std::function<base::SharedTask<Answer>(base::CancellationToken)> ask, int& question,
      base::CancellationToken token, std::function<bool(const Answer&)> isOfUse) {
    LiveOpsRetryPolicy policy = LiveOpsRetryPolicy::ForSync(log_, containerId_, CurrentData() != nullptr);
    policy.cancelledMessage = caches_->Texts().syncCancelled;
    if (delayBeforeAttempt_) policy.delayBeforeAttempt = delayBeforeAttempt_;
    const auto askForPlayer = [this, &question, ask = std::move(ask)](base::CancellationToken stop) {
      CheckPlayer();
      question = NextQuestion();
      return ask(std::move(stop));
    };
    return LiveOpsRetry::ExecuteAsync<Answer, Code>(askForPlayer, policy, std::move(token), std::move(isOfUse));
  }

  // The result of a sync without an answer: the state on the device, if there is one and the caller has not cancelled.
  Result WithoutAnswer(const sdk::Error<Code>& error) const {
    const Data known = CurrentData();
    if (!known || error.GetCode() == Code::Cancelled) return error;
    if (error.GetCode() == Code::NotReady) {
      log_.Warn(caches_->Texts().notReadyButKept, containerId_);
    } else {
      log_.Warn("Sync failed for container '{}', using cached data as fallback: {}", containerId_, error.Describe());
    }
    return SyncResult::FromCachedData(known);
  }

  // ---- the state; call with the cache's lock held, unless the comment says "without the lock" ----

  using Content = std::remove_const_t<typename Data::element_type>;
  bool IsOver() const { return isShutDown_ || cache_->IsDeleted(); }
  // Whether an answer must be ignored, because the container is no longer bound or a later request was answered
  // already. May be asked repeatedly for one answer, and logs it once.
  bool IsTooLate(int question) {
    if (!IsOver() && question >= answered_) {
      answered_ = question;
      return false;
    }
    if (std::exchange(ignored_, question) == question) return true;
    if (IsOver()) {
      log_.Warn("Ignoring late server snapshot for inactive container '{}'.", containerId_);
    } else {
      log_.Info("Ignoring server snapshot for container '{}': a newer snapshot was already applied.", containerId_);
    }
    return true;
  }
  Data InPlaceOfLate(Content answer) const {  // what the caller gets in place of a late answer
    const Data current = IsOver() ? Data() : CurrentData();
    return current ? current : std::make_shared<const Content>(std::move(answer));
  }
  void Set(Content data) { Set(std::make_shared<const Content>(std::move(data))); }
  void Set(Data data) {  // null removes the container's state
    if (data) {
      cache_->DataByContainerId[containerId_] = *data;
    } else {
      cache_->DataByContainerId.erase(containerId_);
    }
    current_.Exchange(std::move(data));
  }

  void Keep(Content data) {  // stores a state changed by the game; call without the lock
    {
      const std::lock_guard lock(cache_->Content());
      if (IsOver()) return;
      Set(std::move(data));
      NoteChange();
    }
    caches_->template RequestCacheFlush<Stored>();
  }

  // Runs `step` and logs its failure, so that later steps still run. Call without the lock.
  void TryOrLog(const char* failure, const std::function<void()>& step) const {
    try {
      step();
    } catch (...) {
      log_.Exception(std::current_exception(), failure);
    }
  }

  void ForgetData() {  // call without the lock; the state never changes after that
    const std::lock_guard lock(cache_->Content());
    isShutDown_ = true;
    current_.Exchange(nullptr);
  }

  const std::string containerId_;
  const std::shared_ptr<LiveOpsCaches> caches_;
  const std::shared_ptr<Stored> cache_;
  KeptMoments moments_;
  std::function<double(int attempt)> delayBeforeAttempt_;  // seconds; null: the delays common to all features

 private:
  const sdk::LogCategory& log_;
  const std::string playerId_ = caches_->PlayerId();
  base::SharedSlot<const Content> current_;
  std::atomic<int> asked_ = 0;
  std::atomic<int> changes_ = 0, toldChanges_ = 0;
  int answered_ = 0;  // the latest request that was answered; guarded by the cache's lock
  int ignored_ = 0;   // the latest request whose answer was ignored; guarded by the cache's lock
  bool isShutDown_ = false;
};

}  // namespace server
