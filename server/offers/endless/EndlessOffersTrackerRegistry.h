/*
 * Defines the event that tells trackers the player's offers are known, and the registry that hands
 * it to them. The event is built with its values fixed, then passed by const reference through
 * NotifyReady to each tracker's callback. Trackers see only an interface that yields analytics
 * parameters, so they don't depend on the event's fields.
 */
#pragma once
#include "base/Record.h"
#include "sdk/analytics/Properties.h"
#include "server/core/tracking/TrackerRegistryBase.h"

namespace server {

enum class EndlessOffersSnapshotSource { Cache = 0, Server = 1 };
const base::EnumNames& NamesOf(EndlessOffersSnapshotSource);

// An analytics event, sent once in each run of the service: the player's offers are known now. There may be none.
class IEndlessOffersReadyEvent {
 public:
  virtual ~IEndlessOffersReadyEvent() = default;
  // A parameter added in the implementation reaches analytics without a change to the trackers.
  virtual sdk::Properties ToLiveOpsReadyParameters() const = 0;
};
struct EndlessOffersReadyEvent : IEndlessOffersReadyEvent {
  EndlessOffersReadyEvent(EndlessOffersSnapshotSource source, int offersCount, bool isSnapshotConfirmed)
      : Source(source), OffersCount(offersCount), IsSnapshotConfirmed(isSnapshotConfirmed) {}
  const EndlessOffersSnapshotSource Source;
  const int OffersCount;
  const bool IsSnapshotConfirmed;
  sdk::Properties ToLiveOpsReadyParameters() const override;
};

class IEndlessOffersEventTracker {
 public:
  virtual ~IEndlessOffersEventTracker() = default;
  virtual void OnEndlessOffersReady(const IEndlessOffersReadyEvent& event) = 0;
};

class IEndlessOffersTrackerRegistry : public ITrackerRegistry<IEndlessOffersEventTracker> {};

class EndlessOffersTrackerRegistry
    : public TrackerRegistryBase<IEndlessOffersEventTracker, IEndlessOffersTrackerRegistry> {
 public:
  void NotifyReady(const IEndlessOffersReadyEvent& event) const;

 private:
  // Overrides the base class's hook, so that its warnings land in the log of the endless offers.
  void LogWarning(const std::string& message) const override;
};

// Sends the event to analytics.
class EndlessOffersKelEventTracker : public IEndlessOffersEventTracker {
 public:
  void OnEndlessOffersReady(const IEndlessOffersReadyEvent& event) override;
};

}  // namespace server
