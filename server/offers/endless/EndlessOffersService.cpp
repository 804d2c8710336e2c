/*
 * Runs the signed-in player's endless offers on the device. RestoreFromCacheAsync publishes the
 * stored offers as unconfirmed; SyncAfterSignInAsync then reads the server's with ReadAsync, and
 * Adopt merges and publishes them. KeepClaimAsync moves an offer on after a claim: first on the
 * disk, then to the server through reporter_, then in the published offer. Where device and server
 * differ, the later position wins. Work that has waited compares owner_ with the current user id,
 * so that one player's progress is not reported for another.
 */
#include "server/offers/endless/EndlessOffersService.h"

#include <algorithm>

#include "server/offers/common/OfferEventDispatch.h"
#include "server/offers/endless/EndlessOffersLogger.h"

namespace server {
using base::FreeTask;
using base::SharedTask;

// reporter_ copies client_ and reads needs_, so client_ must be declared before reporter_, and
// needs_ comes ready from the base class.
EndlessOffersService::EndlessOffersService(std::shared_ptr<IEndlessOffersClient> client, OffersNeeds needs,
                                           std::shared_ptr<EndlessOffersTrackerRegistry> trackers)
    : OffersService(
          std::move(needs),
          {.featureId = "endless_offer",
           .cache = StorageType::Of<Cache>(),
           .paidClaims = StorageType::Of<EndlessOfferPaidClaimPinsCache>(),
           .discardedClaims = StorageType::Of<EndlessOffersDiscardedPaidClaimsCache>(),
           .cacheFailure = "Failed to persist the Endless Offers cache. Flush status: ",
           .restoreFailure = "Restoring the Endless Offers cache failed; the first synchronization will publish the "
                             "offers instead."}),
      client_(std::move(client)),
      reporter_(std::make_shared<EndlessOfferCursorReporter>(client_, needs_.getUserId)),
      trackers_(std::move(trackers)) {}

void EndlessOffersService::RaiseOffersChanged() {
  OfferEventDispatch::InvokeSafely(OnOffersChanged, "Endless Offers OnOffersChanged subscriber threw.");
}

void EndlessOffersService::RaiseInitialized() {
  using enum EndlessOffersSnapshotSource;
  const int count = static_cast<int>(snapshot_.Offers().size());
  const EndlessOffersReadyEvent ready(isConfirmed_ ? Server : Cache, count, IsSnapshotConfirmedByServer());
  // Subscribers may remove the offers.
  OfferEventDispatch::InvokeSafely(OnInitialized, "Endless Offers OnInitialized subscriber threw.");
  if (trackers_) trackers_->NotifyReady(ready);
}

bool EndlessOffersService::IsSnapshotConfirmedByServer() const {
  // True for an empty list, so having no offers counts as confirmed.
  return std::ranges::all_of(snapshot_.Offers(), [](const OfferRef& offer) { return offer->IsConfirmedByServer(); });
}

// ---- stored offers ----

// Returns null if the offer is over or the record is invalid.
static std::shared_ptr<EndlessOffer> Restore(const EndlessOffersCachedOfferRecord& record) {
  const std::string& id = record.InstanceId.empty() ? record.OfferId : record.InstanceId;  // only for the log
  // RestoreFromCacheAsync has recomputed State from the dates, so this does not rely on the stored
  // value.
  if (record.State == OfferState::Expired) {
    if (record.EndUtc && *record.EndUtc <= OfferTime()) {
      EndlessOffersLog().Info("Cached offer '{}' ended at {}; not restoring it.", id, record.EndUtc->ToIso());
    } else {
      EndlessOffersLog().Info("Cached offer '{}' was cached as expired; not restoring it.", id);
    }
    return nullptr;
  }
  try {
    // The `false` means that the server has not confirmed the offer yet, so CanBeClaimed refuses
    // its paid slots.
    const auto offer = std::make_shared<EndlessOffer>(record, false);
    if (record.Config.FindIndex(record.CurrentSlotId) < 0) {
      EndlessOffersLog().Info(
          "Cached offer '{}' was on slot '{}', which its cached configuration no longer lists; restoring at the start "
          "of the list and preserving cycle {}.",
          id, record.CurrentSlotId, offer->CurrentCycle());
    }
    return offer;
  } catch (const base::ArgumentError& error) {
    EndlessOffersLog().Warn("Dropping unreadable cached offer '{}'; it will come back on the next synchronization. {}",
                            id.empty() ? "<null>" : id, error.what());
    return nullptr;
  }
}

SharedTask<> EndlessOffersService::DiscardCacheAsync(int version, std::string owner, std::int64_t generation) {
  EndlessOffersLog().Info("The offer cache was written with schema {} and this build reads {}; discarding it.", version,
                          Cache::CurrentSchemaVersion);
  const auto rewriting = co_await base::Settled(store_->ChangeAsync<Cache>(generation, [owner](Cache& cache) {
    cache.BelongTo(owner);
    return true;
  }));
  if (rewriting.WasCancelled() || base::As<OffersStorageInvalidatedException>(rewriting.Failure())) {
    std::rethrow_exception(rewriting.Failure());  // the player has changed: restore nothing
  }
  if (rewriting.HasFailed()) {
    // Other failures are only logged: the old offers are not restored either way, and BelongTo
    // clears them at the next KeepOffers.
    EndlessOffersLog().Warn("Failed to remove unreadable cached offers: {}", base::Describe(rewriting.Failure()));
  }
}

SharedTask<> EndlessOffersService::RestoreFromCacheAsync() {
  // Read before the wait, so that a change of player during loading can be noticed afterwards.
  const std::int64_t generation = store_->InvalidationGeneration();
  const auto cache = co_await store_->LoadAsync<Cache>();
  int version = 0;
  std::string owner;
  std::vector<Record> records;
  {
    // Copies under the lock, which must be released before the next co_await.
    const std::lock_guard lock(cache->Content());
    version = cache->SchemaVersion;
    owner = cache->UserId;
    records = cache->Offers;
  }
  // Earlier versions of the game stored no owner, and only the current player's offers.
  if (owner.empty()) owner = needs_.getUserId();
  // Comes before the version test, so that data which may not be restored is not discarded either.
  if (!CanRestore(owner, generation)) co_return;
  if (version != Cache::CurrentSchemaVersion) co_return co_await DiscardCacheAsync(version, owner, generation);
  std::vector<OfferRef> offers;
  std::vector<std::string> ids;
  for (Record& record : records) {
    record.State = record.StateByDates();
    // ids holds the restored offers, so of several records with the same id the first usable one
    // wins.
    if (record.IsLeftOut || std::ranges::find(ids, record.InstanceId) != ids.end()) continue;
    if (const OfferRef offer = Restore(record)) {
      offers.push_back(offer);
      ids.push_back(record.InstanceId);
    }
  }
  // With four records, of which one is left out and two were restored, 3 > 2 and the cache is
  // cleaned. KeepOnly still keeps those that have ended.
  if (std::ranges::count(records, false, &Record::IsLeftOut) > std::ssize(ids)) {
    store_->ChangeLater<Cache>("drop the cached offers that could not be restored",
                               [ids](Cache& stored) { stored.KeepOnly(ids); });
  }
  if (offers.empty()) co_return;
  EndlessOffersLog().Info(
      "Restored {} offer(s) from the local cache; paid slots stay locked until a synchronization confirms them.",
      offers.size());
  Publish(std::move(offers), owner, false);
}

void EndlessOffersService::KeepOffers(const std::string& what) {
  if (owner_.empty()) return;  // a subscriber of the change has removed the offers
  std::vector<Record> records;
  // Copied now, since the change runs later, when the offers may have moved on or belong to
  // another player.
  for (const OfferRef& offer : snapshot_.Offers()) records.push_back(offer->Record());
  store_->ChangeLater<Cache>(what, [owner = owner_, records](Cache& cache) {
    // Must precede Describe, which would otherwise keep another player's offers as left out.
    cache.BelongTo(owner);
    cache.Describe(records);
  });
}

// ---- the server's offers ----

// Returns why a configuration is invalid, or empty. The game's own client may not have checked it.
static std::string FaultOf(EndlessOfferServerConfig& config) {
  try {
    // Also fills in a blank LoopReturnSlotId, which is why the configuration is taken by non-const
    // reference.
    config.Check();
    return "";
  } catch (const base::ArgumentError& error) {
    return error.what();
  }
}

FreeTask<EndlessOffersService::Found> EndlessOffersService::ReadAsync(std::shared_ptr<IEndlessOffersClient> client,
                                                                      std::vector<OfferInstance> instances,
                                                                      base::CancellationToken token) {
  Found found;
  if (instances.empty()) co_return found;
  found.instanceIds = InstanceIdsOf(instances);
  auto configs = co_await client->GetConfigsAsync(found.instanceIds, token);
  for (const OfferInstance& instance : instances) {
    const auto config = configs.Values.find(instance.InstanceId);
    const bool isThere = config != configs.Values.end();
    const std::string fault = isThere ? FaultOf(config->second) : configs.ReasonOf(instance.InstanceId);
    if (!fault.empty()) {
      found.failures[instance.InstanceId] = fault;
      continue;
    }
    // The Unknown cursor reports no position of the player; the answer gives the server's.
    const auto asking =
        co_await base::Settled(client->SyncAsync(instance.InstanceId, EndlessOfferCursor::Unknown, token));
    // The server has refused the request.
    if (asking.HasFailed() && !LiveOpsRetryPolicy::IsTransient(asking.Failure())) {
      EndlessOffersLog().Warn(
          "The position of endless offer '{}' cannot be read from the server, and the stored position stays: {}",
          instance.InstanceId, base::Describe(asking.Failure()));
      found.failures[instance.InstanceId] = base::MessageOf(asking.Failure());
      continue;
    }
    // A transient failure is not listed under failures; it gets as far as asking.Result() here.
    // Existing replaces an unlisted slot by the first one.
    found.offers.push_back({config->second.Existing(asking.Result()), instance, false, config->second});
  }
  co_return found;
}

SharedTask<EndlessOffersService::SyncResult> EndlessOffersService::SyncAfterSignInAsync(base::CancellationToken token) {
  if (!co_await PrepareSyncAsync(client_->IsReady())) co_return NotSignedIn();
  const OffersSynchronizer::Read<Found> read = [client = client_](auto instances, auto stop) {
    return ReadAsync(client, std::move(instances), std::move(stop));
  };
  co_return co_await synchronizer_->SyncAsync<Found>(read, [this](const Found& found) { return Adopt(found); }, token);
}

// Returns the stored record of an offer, or empty if there is none for this player.
std::optional<EndlessOffersCachedOfferRecord> EndlessOffersService::KeptOffer(const std::string& instanceId) const {
  const auto cache = store_->Loaded<Cache>();
  if (!cache) return {};
  const std::lock_guard lock(cache->Content());
  // The cache may still hold another player's data until a change calls BelongTo.
  const bool isOurs = cache->UserId == needs_.getUserId() && cache->SchemaVersion == Cache::CurrentSchemaVersion;
  const Record* record = isOurs ? cache->Find(instanceId) : nullptr;
  // Copied while the lock is held, since the pointer leads into the cache.
  return record ? std::optional(*record) : std::nullopt;
}

void EndlessOffersService::CatchUp() {
  const std::vector<OfferRef> offers = snapshot_.Offers();  // a copy, since subscribers may replace the list
  for (const OfferRef& offer : offers) {
    if (const auto kept = KeptOffer(offer->OfferId())) offer->TakeOver(*kept);
  }
}

OffersSyncAllResult EndlessOffersService::Adopt(const Found& found) {
  const std::string userId = needs_.getUserId();
  std::vector<OfferRef> offers;
  for (const Record& record : found.offers) {
    const OfferRef earlier = snapshot_.Find(record.InstanceId);
    // An offer object that accepts the new description stays in use. Otherwise a new one replaces
    // it and takes over its record and its claims.
    if (earlier && earlier->Refresh(record)) {
      offers.push_back(earlier);
    } else {
      offers.push_back(std::make_shared<EndlessOffer>(record, true));
      // The object's record comes first, since the cache is written later and may lag behind it.
      const auto kept = earlier ? earlier->Record() : KeptOffer(record.InstanceId);
      if (kept) offers.back()->TakeOver(*kept);
      if (earlier) offers.back()->ShareClaims(*earlier);
    }
    // The server's position is noted first, then the device's is reported if it is later. With
    // slots a, b in one cycle, the server at a and the device at b, b is sent; with equal
    // positions, nothing is.
    reporter_->NoteConfirmed(record.InstanceId, record.Position());
    const EndlessOfferCursor& position = offers.back()->Record().Position();
    if (record.Config.IsLater(position, record.Position())) reporter_->Report(record.InstanceId, position);
  }
  KeepFailed(found.failures, found.instanceIds, offers);
  if (!Publish(std::move(offers), userId, true)) return {OffersSyncAllStatus::BindingsDropped};
  KeepOffers("store the offers");
  return Conclude(InstanceIdsOf(found.offers), found.failures);
}

// ---- actions of the player ----

static std::string RecordingPosition(const std::string& offerId) {  // the words for log lines
  return "record the position of cached offer '" + offerId + "'";
}

void EndlessOffersService::MarkDisplayed(const std::string& offerId) {
  const OfferRef offer = snapshot_.Find(offerId);
  // A repeated call for the same slot writes nothing.
  if (!offer || offer->HasBeenDisplayedOrSkipped()) return;
  offer->MarkDisplayedOrSkipped();
  KeepOffers(RecordingPosition(offerId));
}

bool EndlessOffersService::CanBeClaimed(const EndlessOffer& offer) const {
  // Free slots can be claimed from the cache alone, paid ones after the server's confirmation.
  const bool isLocked = offer.Product().Price.Type != OfferPriceType::Free && !offer.IsConfirmedByServer();
  return offer.State() == OfferState::Active && !isLocked;
}

// A free slot has the same claim id each time. If the game is killed during the claim and the player claims the slot
// again, it counts once.
std::string EndlessOffersService::NewClaimId(const EndlessOffer& offer) const {
  const OfferProduct& product = offer.Product();
  if (product.Price.Type != OfferPriceType::Free) return OffersService::NewClaimId(offer);
  // Player u1 with offer o7 gets u1/o7/2/s3 for slot s3 in cycle 2 and u1/o7/3/s3 one round later,
  // so the same slot counts again in a new round.
  return base::Format("{}/{}/{}/{}", owner_, offer.OfferId(), offer.CurrentCycle(), product.SlotId);
}

// Moves the player to the next slot. The position is stored on the disk first.
SharedTask<> EndlessOffersService::KeepClaimAsync(OfferPaidClaimPin claim) {
  const std::string id = claim.OfferId;
  const EndlessOfferCursor claimed = {claim.Product.SlotId, claim.Cycle};
  const OfferRef offer = snapshot_.Find(id);
  // The offer was removed in the meantime, and may come back.
  if (!offer || offer->Config().FindIndex(claimed.CurrentSlotId) < 0) {
    // The stored record moves by its own configuration. Next starts from the claimed slot, not the
    // current one, so repeating the claim leads to the same position, which MoveTo then refuses.
    // No report is made here.
    co_return store_->ChangeLater<Cache>(RecordingPosition(id), [=, owner = owner_](Cache& cache) {
      cache.BelongTo(owner);
      if (Record* record = cache.Find(id)) record->MoveTo(record->Config.Next(claimed));
    });
  }
  const EndlessOfferCursor next = offer->Config().Next(claimed);
  // With slots a, b, c, a claim of a while the offer is already at b is not applied again.
  const bool isFurther = offer->Config().IsLater(offer->Record().Position(), claimed);
  if (isFurther) co_return;  // the claim was counted already
  const auto report = [this, id, owner = owner_](const EndlessOfferCursor& position) {
    // After a sign-out, the report would be made for the next player.
    if (owner == needs_.getUserId()) reporter_->Report(id, position);
  };
  // If this write fails, the exception leaves before the report and before the offer moves on.
  const auto keeping = co_await base::Settled(KeepPositionAsync(offer->Record(), next));
  OfferStore::LogFailure(keeping, RecordingPosition(id));
  if (keeping.Failure()) std::rethrow_exception(keeping.Failure());
  // Looked up again, since a sync may have replaced or removed the offer during the wait. If it
  // was removed, the position is still reported.
  const OfferRef current = snapshot_.Find(id);
  if (!current || current == offer) {
    report(next);  // before the change, since a subscriber may end the service
    if (current) current->ApplyClaimedPosition(next);
    co_return;
  }
  const EndlessOfferServerConfig& config = current->Config();  // the server has changed the slots in the meantime
  // If the new configuration lacks the claimed slot, the offer stays where it is. KeepOffers is
  // needed, since KeepPositionAsync stored the old configuration.
  if (config.FindIndex(claimed.CurrentSlotId) >= 0) current->ApplyClaimedPosition(config.Next(claimed));
  KeepOffers(RecordingPosition(id));
  report(current->Record().Position());
}

// Stores the position together with the offer's description, which may not be written yet.
SharedTask<> EndlessOffersService::KeepPositionAsync(Record offer, EndlessOfferCursor position) {
  // The change is tied to the present generation, so it fails if the player changes before the
  // write.
  return store_->ChangeAsync<Cache>(store_->InvalidationGeneration(), [=, owner = owner_](Cache& cache) {
    cache.BelongTo(owner);
    Record* record = cache.Find(offer.InstanceId);
    if (!record) record = &cache.Offers.emplace_back(offer);
    // Set before MoveTo, which looks up and compares slots in the record's own configuration.
    record->Config = offer.Config;
    record->IsLeftOut = false;
    if (!record->MoveTo(position)) throw base::InvalidOperation("The stored position of the offer is newer.");
    return true;
  });
}

// ---- sign-out ----

std::vector<EndlessOffersCachedOfferRecord> EndlessOffersService::UnconfirmedOffers() const {
  std::vector<Record> unconfirmed;
  // reporter_ works for the signed-in player, so offers of a previous owner must not be counted.
  if (owner_.empty() || owner_ != needs_.getUserId()) return unconfirmed;
  for (const OfferRef& offer : snapshot_.Offers()) {
    const Record record = offer->Record();
    if (!reporter_->IsConfirmed(record.InstanceId, record.Position())) unconfirmed.push_back(record);
  }
  return unconfirmed;
}

bool EndlessOffersService::HasUnsyncedChanges() { return !UnconfirmedOffers().empty(); }

SharedTask<> EndlessOffersService::ReportIfLaterAsync(Record offer, base::CancellationToken token) {
  const auto asking = co_await base::Settled(client_->SyncAsync(offer.InstanceId, EndlessOfferCursor::Unknown, token));
  if (asking.Failure() || owner_ != needs_.getUserId()) co_return;  // the position stays unconfirmed
  // Existing puts a server position on an unlisted slot at the first slot, so that the two can be
  // compared.
  if (offer.Config.IsLater(offer.Position(), offer.Config.Existing(asking.Result()))) {
    reporter_->Report(offer.InstanceId, offer.Position());
  } else {
    // The server is level or ahead, so there is nothing to upload; noting the device's own
    // position takes it out of UnconfirmedOffers.
    reporter_->NoteConfirmed(offer.InstanceId, offer.Position());
  }
}

SharedTask<> EndlessOffersService::ReportUnconfirmedAsync(base::CancellationToken token) {
  std::vector<base::AnySharedTask> reports;
  // The requests are gathered before the wait, so they overlap; Settled keeps a failure from
  // skipping the wait below.
  for (const Record& offer : UnconfirmedOffers()) reports.push_back(ReportIfLaterAsync(offer, token));
  co_await base::Settled(base::AllOf(std::move(reports)));
  // ReportIfLaterAsync starts reports without waiting for them, so their end is awaited here.
  co_await reporter_->ReportedAsync();
}

FreeTask<> EndlessOffersService::UploadBeforeLogoutAsync(base::CancellationToken token) {
  return base::UnlessCancelled(ReportUnconfirmedAsync(token), token);
}

FreeTask<> EndlessOffersService::CloseAsync() {
  // Draining comes first, so the reporter accepts no more positions while the rest closes. Both
  // are started before the wait, so their times overlap instead of adding up.
  const SharedTask<> draining = reporter_->DrainAsync();
  const SharedTask<> ending = OffersService::CloseAsync();
  co_await base::AllOf({draining, ending});
}

}  // namespace server
