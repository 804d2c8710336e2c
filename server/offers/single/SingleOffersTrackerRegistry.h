/*
 * Declares the event for the start of an offer's run, the interface of those who receive it, and
 * the registry that hands it to them. A tracker implements the interface, and NotifyRunStarted
 * reaches it through the registry's base class.
 */
#pragma once
#include "server/core/tracking/TrackerRegistryBase.h"
#include "server/offers/single/SingleOfferServerConfig.h"

namespace server {

// An analytics event: the player has seen an offer for the first time.
struct SingleOfferRunStartedEvent {
  std::string OfferId, FeatureInstanceId;
  OfferTimerMode TimerMode = OfferTimerMode::Unspecified;
  // Empty if there is no end date; trackers must check before reading it.
  std::optional<base::Date> ExpiresAt;
};

class ISingleOffersEventTracker {
 public:
  virtual ~ISingleOffersEventTracker() = default;
  virtual void OnSingleOfferRunStarted(const SingleOfferRunStartedEvent& event) = 0;
};

class ISingleOffersTrackerRegistry : public ITrackerRegistry<ISingleOffersEventTracker> {};

// The base class does the dispatching; this class adds the typed notification and the place where
// warnings go.
class SingleOffersTrackerRegistry
    : public TrackerRegistryBase<ISingleOffersEventTracker, ISingleOffersTrackerRegistry> {
 public:
  void NotifyRunStarted(const SingleOfferRunStartedEvent& event) const;

 private:
  void LogWarning(const std::string& message) const override;
};

// Sends the event to analytics.
class SingleOffersKelEventTracker : public ISingleOffersEventTracker {
 public:
  void OnSingleOfferRunStarted(const SingleOfferRunStartedEvent& event) override;
};

}  // namespace server
