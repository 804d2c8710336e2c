#include "server/offers/endless/EndlessOffer.h"

#include <utility>

namespace server {

EndlessOffer::EndlessOffer(EndlessOffersCachedOfferRecord record, bool isConfirmedByServer)
    : record_(std::move(record)),
      products_(record_.Config.BuildProducts()),
      isConfirmedByServer_(isConfirmedByServer),
      stateTimer_([this] { OnStateChanged(); }) {
  static_cast<EndlessOfferCursor&>(record_) = record_.Config.Existing(record_.Position());
  stateTimer_.ScheduleAt(record_.NextChange());
}

void EndlessOffer::OnStateChanged() {
  stateTimer_.ScheduleAt(record_.NextChange());
  OnUpdated.Raise(*this);
}

const OfferProduct& EndlessOffer::Product() const {
  return products_.at(static_cast<std::size_t>(record_.Config.FindIndex(record_.CurrentSlotId)));
}

void EndlessOffer::ApplyServerCursor(const EndlessOfferCursor& position) {
  if (record_.Config.FindIndex(position.CurrentSlotId) < 0) {
    throw base::ArgumentRangeError("The offer has no such slot.", "stepIndex", position.CurrentSlotId);
  }
  if (position.Cycle < 0) {
    throw base::ArgumentRangeError("A cycle cannot be negative.", "cycle", std::to_string(position.Cycle));
  }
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
  static_cast<OfferInstance&>(record_) = record;
  stateTimer_.ScheduleAt(record_.NextChange());
  hasChanged |= record_.MoveTo(record.Position());
  if (hasChanged) OnUpdated.Raise(*this);
  return true;
}

}  // namespace server
