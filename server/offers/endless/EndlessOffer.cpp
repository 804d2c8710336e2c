/*
 * Keeps one offer's record, the products and fingerprints derived from it, and a timer for its
 * next state change. The constructor checks the record; later changes come from the server, from
 * the player's claim or from an earlier offer. Server positions that arrive during a claim wait in
 * serverCursor_ until OnClaimEnded applies them. RaiseUpdated announces changes and notes the
 * announced state, with which the next Refresh compares.
 */
#include "server/offers/endless/EndlessOffer.h"

#include <algorithm>
#include <utility>

#include "base/Letters.h"
#include "base/Text.h"
#include "server/offers/common/OfferEventDispatch.h"

namespace server {
using Fingerprint = EndlessOfferConfigFingerprint;

static void CheckProducts(const std::vector<OfferSlotServerConfig>& slots) {
  if (slots.empty()) throw base::ArgumentError("At least one offer product is required.", "products");
  const auto missing = std::ranges::find(slots, OfferSlotServerConfig());  // a null in the file
  if (missing == slots.end()) return;
  throw base::ArgumentError(base::Format("Offer product at index {} cannot be null.", missing - slots.begin()),
                            "products");
}

// Runs before the other members are initialized, so products_ and the fingerprints are built from
// a record that has passed. The position goes through Config.Existing last, once the configuration
// has been checked.
static EndlessOffersCachedOfferRecord Checked(EndlessOffersCachedOfferRecord record) {
  if (base::IsBlank(record.InstanceId)) throw base::ArgumentError("An offer id is required.", "offerId");
  CheckProducts(record.Config.Slots);
  if (record.State < OfferState::NotStarted || record.State > OfferState::Expired) {
    throw base::ArgumentRangeError("The offer's state is unknown.", "state", base::NameOf(record.State));
  }
  record.Config.CheckKnownType();
  if (record.Config.OfferType != OfferType::Endless) {
    throw base::ArgumentError("Endless offers must use the Endless offer type.", "type");
  }
  if (record.StartUtc == base::Date() && record.EndUtc == base::Date()) {  // neither date was filled in
    throw base::ArgumentError("A provided Feature Instance timing must be valid.", "timing");
  }
  record.Config.Check();
  record.OfferId = record.InstanceId;
  static_cast<EndlessOfferCursor&>(record) = record.Config.Existing(record.Position());
  return record;
}

EndlessOffer::EndlessOffer(EndlessOffersCachedOfferRecord record, bool isConfirmedByServer)
    : record_(Checked(std::move(record))),
      products_(record_.Config.BuildProducts()),
      structuralFingerprint_(Fingerprint::Structural(record_.Config)),
      presentationFingerprint_(Fingerprint::Presentation(record_.Config)),
      isConfirmedByServer_(isConfirmedByServer),
      told_(record_.StateNow()),
      stateTimer_([this] { OnStateChanged(); }) {
  stateTimer_.ScheduleAt(record_.NextChange());
}

void EndlessOffer::RaiseUpdated() {
  const auto kept = weak_from_this().lock();  // keeps this alive: a subscriber may end the service
  told_ = State();
  OfferEventDispatch::InvokeSafely(OnUpdated, "Offers OnUpdated subscriber threw.", *this);
}

void EndlessOffer::OnStateChanged() {
  // Scheduled before the event: a subscriber may dispose of the offer, and the timer must not be
  // set again after that.
  stateTimer_.ScheduleAt(record_.NextChange());
  RaiseUpdated();
}

const OfferProduct& EndlessOffer::Product() const {
  // For an unknown slot FindIndex is negative, which the cast turns into a huge index, so at()
  // throws instead of reading outside products_.
  return products_.at(static_cast<std::size_t>(record_.Config.FindIndex(record_.CurrentSlotId)));
}

void EndlessOffer::CheckPosition(const EndlessOfferCursor& position) const {
  if (record_.Config.FindIndex(position.CurrentSlotId) < 0) {
    throw base::ArgumentRangeError("The offer has no slot with this id.", "stepIndex", position.CurrentSlotId);
  }
  if (position.Cycle < 0) {
    throw base::ArgumentRangeError("A cycle cannot be negative.", "cycle", std::to_string(position.Cycle));
  }
}

void EndlessOffer::ApplyServerCursor(const EndlessOfferCursor& position) {
  CheckPosition(position);
  if (!IsClaimInFlight()) {
    if (record_.MoveTo(position)) RaiseUpdated();
  } else if (!serverCursor_ || record_.Config.IsLater(position, *serverCursor_)) {
    serverCursor_ = position;
  }
}

void EndlessOffer::OnClaimEnded() {
  // Empties serverCursor_ first, because ApplyServerCursor stores the position there again if
  // another claim is running. Existing is applied anew, since Refresh may have replaced the
  // configuration while the position waited.
  if (const auto position = std::exchange(serverCursor_, std::nullopt)) {
    ApplyServerCursor(record_.Config.Existing(*position));
  }
}

void EndlessOffer::ApplyClaimedPosition(const EndlessOfferCursor& position) {
  CheckPosition(position);
  if (record_.MoveTo(position)) RaiseUpdated();
}

void EndlessOffer::TakeOver(const EndlessOffersCachedOfferRecord& earlier) {
  ApplyClaimedPosition(record_.Config.Existing(earlier.Position()));
  // The mark belongs to the slot, not to the offer, so it is carried over only if the slots match
  // and this offer is not past the earlier position.
  const bool hasNotMoved = Fingerprint::Structural(earlier.Config) == structuralFingerprint_ &&
                           !record_.Config.IsLater(record_.Position(), earlier.Position());
  if (earlier.HasBeenDisplayedOrSkipped && hasNotMoved) MarkDisplayedOrSkipped();
}

void EndlessOffer::MarkDisplayedOrSkipped() {
  if (!std::exchange(record_.HasBeenDisplayedOrSkipped, true)) RaiseUpdated();
}

bool EndlessOffer::Refresh(const EndlessOffersCachedOfferRecord& record) {
  if (Fingerprint::Structural(record.Config) != structuralFingerprint_) return false;
  const std::string presentation = Fingerprint::Presentation(record.Config);
  // The exchange stands first because || stops at the first true operand: placed later, it could
  // be skipped and the offer would stay unconfirmed.
  const bool hasChanged = !std::exchange(isConfirmedByServer_, true) || record.StateNow() != told_ ||
                          presentation != presentationFingerprint_;
  presentationFingerprint_ = presentation;
  record_.Config = record.Config;
  products_ = record_.Config.BuildProducts();
  // Copies the instance part alone. The cursor is left to ApplyServerCursor, which holds it back
  // during a claim.
  static_cast<OfferInstance&>(record_) = record;
  stateTimer_.ScheduleAt(record_.NextChange());
  const EndlessOfferCursor before = record_.Position();
  ApplyServerCursor(record_.Config.Existing(record.Position()));
  const bool hasMoved = record_.Config.IsLater(record_.Position(), before);
  // A move has already raised OnUpdated in ApplyServerCursor; raising it here too would announce
  // one refresh twice.
  if (hasChanged && !hasMoved) RaiseUpdated();
  return true;
}

}  // namespace server
