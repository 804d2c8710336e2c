#pragma once
#include <atomic>

#include "base/SharedSlot.h"
#include "server/core/tracking/RaiseLogged.h"
#include "server/liveops/KeptMoments.h"
#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/LiveOpsRetry.h"

namespace server {

// What the handlers of all live features have in common: each answer of the server is the whole state of a container,
// the device keeps the one that was asked for last, and the game goes on with that when there is no answer. Made by the
// service with the caches loaded. `Interface` is what the game sees, `Stored` the class on the device that has
// DataByContainerId.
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
  // For whoever asked, when others have heard of this state first: with what they have made of it.
  Data Latest(const Data& told) const {
    const Data current = CurrentData();  // none when one of them has ended the service
    return current ? current : told;
  }
  // False while only the device remembers this container, and the server has not said that the player has it.
  std::atomic<bool> IsListed = true;
  // Whether calls still speak for the player for whom it was bound. The storage hears of the next one a little later.
  bool IsForThisPlayer() const { return playerId_.empty() || playerId_ == LiveOpsCaches::SignedInPlayer(); }
  // Whether the player has done something in this container that the server has not confirmed. A sign-out syncs such a
  // container first, since the device then forgets it.
  bool HasUntoldChanges() const { return toldChanges_ != changes_; }
  void FollowClock() {  // the trusted one was set
    {
      const std::lock_guard lock(cache_->Content());
      if (IsOver() || !moments_.FollowClock()) return;
    }
    caches_->template RequestCacheFlush<Stored>();
  }

 protected:
  // Without a clock nothing can be noted in moments_.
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

  // Whoever heard of an event may have signed in somebody else, who must not get what this player has won.
  bool IsNextPlayerHere() const {
    const std::string player = LiveOpsCaches::SignedInPlayer();
    return cache_->IsDeleted() || (!player.empty() && !playerId_.empty() && player != playerId_);
  }
  // For each event that follows another one.
  template <class... Args>
  void RaiseNext(const base::SharedEvent<void(Args...)>& event, const char* failure,
                 std::type_identity_t<Args>... args) const {
    if (!IsNextPlayerHere()) RaiseLogged(event, log_, failure, args...);
  }

  // ---- syncing ----

  // Why there is no use in asking the server now; none when it can be asked.
  std::optional<sdk::Error<Code>> ReasonNotToAsk(const base::CancellationToken& token, bool isOnlineReady) const {
    if (token.IsCancelled()) return sdk::Error(Code::Cancelled, std::make_exception_ptr(base::Cancelled(token)));
    if (isOnlineReady && IsForThisPlayer()) return {};
    return sdk::Error(Code::NotReady, std::string(caches_->Texts().notReady));
  }

  void CheckPlayer() const {  // before each try
    if (!IsForThisPlayer()) throw base::InvalidOperation("Another player has signed in.");
  }

  // For each call that is answered with the state; IsTooLate wants to know to which one an answer belongs.
  int NextQuestion() { return ++asked_; }

  // Call NoteChange whenever the game has changed the state, and when it begins with a state that an earlier run of the
  // program may not have sent. Read Changes before a sync collects what it sends, and pass that number to NoteTold when
  // the server has answered.
  void NoteChange() { ++changes_; }
  int Changes() const { return changes_; }
  void NoteTold(int changes) {
    int told = toldChanges_;
    while (told < changes && !toldChanges_.compare_exchange_weak(told, changes)) {
    }
  }

  // Asks again when that may help; `question` becomes the one that was answered. Without `isOfUse` the answer has a
  // Status, and Data when all is well.
  template <class Answer>
  base::SharedTask<sdk::Result<Answer, Code>> AskAsync(
      std::function<base::SharedTask<Answer>(base::CancellationToken)> ask, int& question,
      base::CancellationToken token) {
    return AskAsync<Answer>(std::move(ask), question, std::move(token), [this](const Answer& answer) {
      return answer.Status != decltype(answer.Status)::Ok || answer.Data || CurrentData();
    });
  }
  template <class Answer>
  base::SharedTask<sdk::Result<Answer, Code>> AskAsync(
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

  // What a sync ends with then: the state on the device, when there is one and nobody has given up.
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

  // ---- the state, with the lock of the cache held, which guards all that changes in a handler ----

  using Content = std::remove_const_t<typename Data::element_type>;
  bool IsOver() const { return isShutDown_ || cache_->IsDeleted(); }
  // For an answer, which then changes nothing: the container is no longer bound, or a later question was answered. May
  // be asked again, and logs it once.
  bool IsTooLate(int question) {
    if (!IsOver() && question >= answered_) {
      answered_ = question;
      return false;
    }
    if (std::exchange(ignored_, question) == question) return true;
    if (IsOver()) {
      log_.Warn("Ignoring late server snapshot for inactive container '{}'.", containerId_);
    } else {
      log_.Info("Ignoring server snapshot for container '{}': a later one was here first.", containerId_);
    }
    return true;
  }
  Data InPlaceOfLate(Content answer) const {  // for whoever asked
    const Data current = IsOver() ? Data() : CurrentData();
    return current ? current : std::make_shared<const Content>(std::move(answer));
  }
  void Set(Content data) { Set(std::make_shared<const Content>(std::move(data))); }
  void Set(Data data) {  // none: there is nothing to keep any more
    if (data) {
      cache_->DataByContainerId[containerId_] = *data;
    } else {
      cache_->DataByContainerId.erase(containerId_);
    }
    current_.Exchange(std::move(data));
  }

  void Keep(Content data) {  // without the lock: what the game has made of it
    {
      const std::lock_guard lock(cache_->Content());
      if (IsOver()) return;
      Set(std::move(data));
      NoteChange();
    }
    caches_->template RequestCacheFlush<Stored>();
  }

  // Without the lock: a step that fails keeps nobody from hearing of the new state.
  void TryOrLog(const char* failure, const std::function<void()>& step) const {
    try {
      step();
    } catch (...) {
      log_.Exception(std::current_exception(), failure);
    }
  }

  void ForgetData() {  // without the lock; nothing changes any more from then on
    const std::lock_guard lock(cache_->Content());
    isShutDown_ = true;
    current_.Exchange(nullptr);
  }

  const std::string containerId_;
  const std::shared_ptr<LiveOpsCaches> caches_;
  const std::shared_ptr<Stored> cache_;
  KeptMoments moments_;
  std::function<double(int attempt)> delayBeforeAttempt_;  // seconds; none: as for all features

 private:
  const sdk::LogCategory& log_;
  const std::string playerId_ = caches_->PlayerId();
  base::SharedSlot<const Content> current_;
  std::atomic<int> asked_ = 0;
  std::atomic<int> changes_ = 0, toldChanges_ = 0;
  int answered_ = 0;  // the latest question that has its answer; with the lock of the cache
  int ignored_ = 0;   // the one whose answer was too late last; likewise
  bool isShutDown_ = false;
};

}  // namespace server
