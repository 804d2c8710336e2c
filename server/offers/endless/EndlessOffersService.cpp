#include "server/offers/endless/EndlessOffersService.h"

#include "base/Letters.h"
#include "server/offers/endless/EndlessOffersLogger.h"

namespace server {
using base::SharedTask;

EndlessOffersService::EndlessOffersService(std::shared_ptr<IEndlessOffersClient> client, OffersNeeds needs,
                                           std::shared_ptr<EndlessOffersTrackerRegistry> trackers)
    : OffersService(std::move(needs), "endless_offer", StorageType::Of<Cache>(),
                    StorageType::Of<EndlessOffersDiscardedPaidClaimsCache>()),
      client_(std::move(client)),
      reporter_(std::make_shared<EndlessOfferCursorReporter>(client_, needs_.getUserId)),
      trackers_(std::move(trackers)) {}

void EndlessOffersService::OnReady() {
  using enum EndlessOffersSnapshotSource;
  const int count = static_cast<int>(snapshot_.Offers().size());
  if (trackers_) trackers_->NotifyReady(EndlessOffersReadyEvent(isConfirmed_ ? Server : Cache, count, isConfirmed_));
}

// ---- what the device has ----

static bool CanBeRestored(const EndlessOffersCachedOfferRecord& record) {
  if (record.IsLeftOut) return false;
  if (record.State == OfferState::Expired) {
    const std::string when = record.EndUtc ? "ended at " + record.EndUtc->ToIso() : "was cached as expired";
    EndlessOffersLog().Info("Cached offer '{}' {}; not restoring it.", record.InstanceId, when);
    return false;
  }
  try {
    if (base::IsBlank(record.InstanceId)) throw base::ArgumentError("An instance id is required.", "instanceId");
    if (record.State == OfferState::Unspecified) throw base::ArgumentError("A state is required.", "state");
    record.Config.Check();
    return true;
  } catch (const base::ArgumentError& error) {
    EndlessOffersLog().Warn("Dropping unreadable cached offer '{}'; it will come back on the next synchronization. {}",
                            record.InstanceId.empty() ? "<null>" : record.InstanceId, error.what());
    return false;
  }
}

SharedTask<> EndlessOffersService::RestoreFromCacheAsync() {
  const std::int64_t generation = store_->Generation();
  const auto cache = co_await store_->LoadAsync<Cache>();
  int version = 0;
  std::string owner;
  std::vector<Record> records;
  {
    const std::lock_guard lock(cache->Content());
    version = cache->SchemaVersion;
    owner = cache->UserId;
    records = cache->Offers;
  }
  if (!CanRestore(owner, generation)) co_return;
  if (version != Cache::CurrentSchemaVersion) {
    EndlessOffersLog().Info("The offer cache was written with schema {} and this build reads {}; discarding it.",
                            version, Cache::CurrentSchemaVersion);
    co_return;
  }
  std::vector<OfferRef> offers;
  std::set<std::string> ids;
  for (Record& record : records) {
    record.State = record.StateByDates();
    if (!CanBeRestored(record) || !ids.insert(record.InstanceId).second) continue;
    offers.push_back(std::make_shared<EndlessOffer>(record, false));
  }
  if (offers.empty()) co_return;
  EndlessOffersLog().Info(
      "Restored {} offer(s) from the local cache; paid slots stay locked until a synchronization confirms them.",
      offers.size());
  Publish(std::move(offers), owner, false);
}

void EndlessOffersService::KeepOffers() {
  std::vector<Record> records;
  for (const OfferRef& offer : snapshot_.Offers()) records.push_back(offer->Record());
  store_->ChangeLater<Cache>([owner = owner_, records](Cache& cache) {
    cache.BelongTo(owner);
    cache.Describe(records);
  });
}

// With the offer itself, as it was announced: that may not have been written.
SharedTask<> EndlessOffersService::KeepPositionAsync(Record offer, EndlessOfferCursor position) {
  return store_->ChangeAsync<Cache>(store_->Generation(), [=, owner = owner_](Cache& cache) {
    cache.BelongTo(owner);
    Record* record = cache.Find(offer.InstanceId);
    if (!record) record = &cache.Offers.emplace_back(offer);
    record->Config = offer.Config;
    record->IsLeftOut = false;
    if (!record->MoveTo(position)) throw base::InvalidOperation("The offer is further already.");
    return true;
  });
}

// ---- what the server has ----

SharedTask<EndlessOffersService::Found> EndlessOffersService::ReadAsync(std::shared_ptr<IEndlessOffersClient> client,
                                                                        std::vector<OfferInstance> instances,
                                                                        base::CancellationToken token) {
  Found found;
  if (instances.empty()) co_return found;
  std::vector<std::string> ids;
  for (const OfferInstance& instance : instances) ids.push_back(instance.InstanceId);
  const auto configs = co_await client->GetConfigsAsync(ids, token).Anywhere();
  for (const OfferInstance& instance : instances) {
    const auto config = configs.Values.find(instance.InstanceId);
    if (config == configs.Values.end()) {
      found.failures[instance.InstanceId] = configs.ReasonOf(instance.InstanceId);
      continue;
    }
    const EndlessOfferCursor stored = co_await client->SyncAsync(instance.InstanceId, {}, token).Anywhere();
    found.offers.push_back({config->second.Existing(stored), instance, false, config->second});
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

// Where the player was when the server left the offer out.
std::optional<EndlessOfferCursor> EndlessOffersService::KeptPosition(const std::string& instanceId) const {
  const auto cache = store_->Loaded<Cache>();
  if (!cache) return {};
  const std::lock_guard lock(cache->Content());
  const bool isOurs = cache->UserId == needs_.getUserId() && cache->SchemaVersion == Cache::CurrentSchemaVersion;
  const Record* record = isOurs ? cache->Find(instanceId) : nullptr;
  if (!record) return {};
  return EndlessOfferCursor{record->CurrentSlotId, std::max(record->Cycle, 0)};
}

OffersSyncAllResult EndlessOffersService::Adopt(const Found& found) {
  std::vector<OfferRef> offers;
  for (const Record& record : found.offers) {
    const OfferRef earlier = snapshot_.Find(record.InstanceId);
    if (earlier && earlier->Refresh(record)) {
      offers.push_back(earlier);
    } else {
      offers.push_back(std::make_shared<EndlessOffer>(record, true));
      const auto kept = earlier ? earlier->Record().Position() : KeptPosition(record.InstanceId);
      if (kept) offers.back()->ApplyServerCursor(record.Config.Existing(*kept));
    }
    const EndlessOfferCursor& position = offers.back()->Record().Position();
    if (record.Config.IsLater(position, record.Position())) reporter_->Report(record.InstanceId, position);
  }
  const std::size_t described = offers.size();
  for (const auto& [instanceId, reason] : found.failures) {  // what was claimed of it may be known only here
    if (const OfferRef earlier = snapshot_.Find(instanceId)) offers.push_back(earlier);
  }
  Publish(std::move(offers), needs_.getUserId(), true);
  KeepOffers();
  return OffersSyncAllResult::Of(described, found.failures);
}

// ---- the player ----

void EndlessOffersService::MarkDisplayed(const std::string& offerId) {
  const OfferRef offer = snapshot_.Find(offerId);
  if (!offer || offer->HasBeenDisplayedOrSkipped()) return;
  offer->MarkDisplayed();
  KeepOffers();
}

SharedTask<sdk::Result<OfferProduct, OffersError>> EndlessOffersService::ClaimAsync(std::string offerId) {
  using enum OffersError;
  const OfferRef offer = snapshot_.Find(offerId);
  if (!offer) co_return sdk::Error(InvalidArgument, "There is no endless offer '" + offerId + "'.");
  const OfferProduct product = offer->Product();
  if (product.Price.Type != OfferPriceType::Free) co_return NotFree(offerId);
  const bool isHis = offer->State() == OfferState::Active && IsForPlayer(offer->Config().Conditions);
  if (!isHis || !claiming_.insert(offerId).second) {
    co_return sdk::Error(NotReady, "'" + offerId + "' cannot be claimed now.");
  }
  const EndlessOfferCursor claimed = offer->Record().Position(), next = offer->Config().Next(claimed);
  const std::string owner = owner_;
  const SharedTask<> keeping = KeepPositionAsync(offer->Record(), next);
  co_await base::Settled(keeping);
  claiming_.erase(offerId);
  if (owner != owner_) co_return sdk::Error(RequestFailed, std::string("The player has gone meanwhile."));
  if (keeping.Failure()) {
    EndlessOffersLog().Warn("The claim of '{}' could not be kept, so it does not count: {}", offerId,
                            base::MessageOf(keeping.Failure()));
    co_return sdk::Error(RequestFailed, keeping.Failure());
  }
  const OfferRef current = snapshot_.Find(offerId);
  if (current && current != offer) {  // the server has changed its slots meanwhile
    const EndlessOfferServerConfig& config = current->Config();
    if (config.FindIndex(claimed.CurrentSlotId) >= 0) current->ApplyServerCursor(config.Next(claimed));
    KeepOffers();
  } else if (current) {
    current->ApplyServerCursor(next);
  }
  reporter_->Report(offerId, current ? current->Record().Position() : next);
  co_return product;
}

SharedTask<> EndlessOffersService::CloseAsync() {
  const SharedTask<> draining = reporter_->DrainAsync();
  const SharedTask<> ending = OffersService::CloseAsync();
  co_await base::AllOf({draining, ending}).Anywhere();
}

}  // namespace server
