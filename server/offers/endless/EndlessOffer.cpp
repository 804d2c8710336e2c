#include "server/offers/endless/EndlessOffer.h"

#include <utility>

namespace server {

EndlessOffer::EndlessOffer(EndlessOffersCachedOfferRecord record, bool isConfirmedByServer)
    : record_(std::move(record)),
      products_(record_.Config.BuildProducts()),
      isConfirmedByServer_(isConfirmedByServer),
      expiryTimer_([this] { OnUpdated.Raise(*this); }) {
  static_cast<EndlessOfferCursor&>(record_) = record_.Config.Existing(record_.Position());
  ScheduleEnd();
}

void EndlessOffer::ScheduleEnd() {
  if (!record_.EndUtc || State() == OfferState::Expired) return expiryTimer_.Cancel();
  expiryTimer_.Schedule([end = *record_.EndUtc] { return end.SecondsSince(OfferTime()); });
}

OfferState EndlessOffer::State() const {
  const bool hasEnded = record_.EndUtc && OfferTime() >= *record_.EndUtc;
  if (hasEnded) return OfferState::Expired;
  const bool hasBegun = record_.StartUtc && OfferTime() >= *record_.StartUtc;
  return hasBegun && record_.State == OfferState::NotStarted ? OfferState::Active : record_.State;
}

const OfferProduct& EndlessOffer::Product() const {
  return products_.at(static_cast<std::size_t>(record_.Config.FindIndex(record_.CurrentSlotId)));
}

void EndlessOffer::ApplyServerCursor(const EndlessOfferCursor& position) {
  if (record_.MoveTo(position)) OnUpdated.Raise(*this);
}

void EndlessOffer::MarkDisplayed() {
  if (!std::exchange(record_.HasBeenDisplayedOrSkipped, true)) OnUpdated.Raise(*this);
}

bool EndlessOffer::Refresh(const EndlessOffersCachedOfferRecord& record) {
  using Fingerprint = EndlessOfferConfigFingerprint;
  if (Fingerprint::Structural(record.Config) != Fingerprint::Structural(record_.Config)) return false;
  bool hasChanged = !std::exchange(isConfirmedByServer_, true) || record.State != record_.State ||
                    Fingerprint::Presentation(record.Config) != Fingerprint::Presentation(record_.Config);
  record_.Config = record.Config;
  products_ = record_.Config.BuildProducts();
  record_.State = record.State;
  record_.StartUtc = record.StartUtc;
  record_.EndUtc = record.EndUtc;
  ScheduleEnd();
  hasChanged |= record_.MoveTo(record.Position());
  if (hasChanged) OnUpdated.Raise(*this);
  return true;
}

}  // namespace server
