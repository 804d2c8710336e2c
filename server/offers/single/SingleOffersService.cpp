/*
 * Keeps one player's single offers in step between the server, the device's cache and the game.
 * Stored offers can be published before the first sync; a sync then sends the owed claims, reads
 * configurations and run states, and publishes them as the new snapshot. Displays and claims
 * change the local offer first and are then reported, and a claim's report stays in the cache
 * until it is settled. The player may leave during a wait for the server, so reports remember the
 * user and the store's invalidation generation and compare both before they write a result.
 */
#include "server/offers/single/SingleOffersService.h"

#include <array>

#include "server/core/calls/RpcStatus.h"
#include "server/offers/common/OfferEventDispatch.h"

namespace server {
using base::FreeTask;
using base::SharedTask;

// The trackers may be null; ReportDisplayAsync tests them before it notifies them.
SingleOffersService::SingleOffersService(std::shared_ptr<ISingleOffersClient> client, OffersNeeds needs,
                                         std::shared_ptr<SingleOffersTrackerRegistry> trackers)
    : OffersService(
          std::move(needs),
          {.featureId = "single_offer",
           .cache = StorageType::Of<Cache>(),
           .paidClaims = StorageType::Of<SingleOfferPaidClaimPinsCache>(),
           .discardedClaims = StorageType::Of<SingleOffersDiscardedPaidClaimsCache>(),
           .cacheFailure = "Failed to persist the Single Offers cache. Flush status: ",
           .restoreFailure = "Restoring the Single Offers cache failed; the first synchronization will publish the "
                             "offers instead."}),
      client_(base::Given(std::move(client), "client")),
      trackers_(std::move(trackers)) {}

void SingleOffersService::RaiseOffersChanged() {
  OfferEventDispatch::InvokeSafely(OnOffersChanged, "Single Offers OnOffersChanged subscriber threw.");
}
void SingleOffersService::RaiseInitialized() {
  OfferEventDispatch::InvokeSafely(OnInitialized, "Single Offers OnInitialized subscriber threw.");
}

FreeTask<> SingleOffersService::CloseAsync() {
  // This is not a coroutine, so the provider is released at the call itself, before the returned
  // task is awaited.
  rewardedVideoProvider_ = nullptr;
  return OffersService::CloseAsync();
}

// ---- stored offers ----

SharedTask<> SingleOffersService::RestoreFromCacheAsync() {
  // Read before the load, so that CanRestore can notice a cache that was invalidated in the
  // meantime.
  const std::int64_t generation = store_->InvalidationGeneration();
  const auto cache = co_await store_->LoadAsync<Cache>();
  std::string owner;
  std::vector<SingleOfferRecord> records;
  Reports reports;
  {
    // Copies what is needed and lets go of the lock, so that making and publishing offers, which
    // can run subscribers, does not happen under it.
    const std::lock_guard lock(cache->Content());
    owner = cache->UserId;
    records = cache->Offers;
    reports = cache->Reports;
  }
  if (!CanRestore(owner, generation)) co_return;
  std::vector<OfferRef> offers;
  for (SingleOfferRecord& record : records) {
    // The state in the file dates from the last write, so it is worked out again from the dates.
    record.State = record.StateByDates();
    // Looks among the accepted offers only. Of two good records with the same id the first wins,
    // but if the first is damaged, the second still gets its chance.
    const bool isKnown = std::ranges::find(offers, record.InstanceId, &SingleOffer::InstanceId) != offers.end();
    if (record.State == OfferState::Expired || isKnown) continue;
    // A bad record costs only itself; the others are still restored.
    try {
      base::GivenText(record.InstanceId, "instanceId");
      record.Config.Check();
      record.Run.Check();
    } catch (const base::ArgumentError& error) {
      OffersLog().Warn("Dropping the unreadable single offer '{}': {}", record.InstanceId, error.what());
      continue;
    }
    const OfferRef offer = MakeOffer(record, reports);
    // From here on the offer follows the device until a sync replaces it, see Adopt. The switch
    // may show that it has expired, hence the second test of the state.
    offer->GoByDevice();
    if (offer->State() != OfferState::Expired) offers.push_back(offer);
  }
  // With nothing to show, no empty list is published; the first sync will deliver the offers. The
  // false sets this apart from the list of a sync, for which Adopt passes true.
  if (!offers.empty()) Publish(std::move(offers), owner, false);
}

SingleOffersService::OfferRef SingleOffersService::MakeOffer(const SingleOfferRecord& record,
                                                             const Reports& reports) const {
  const auto offer = std::make_shared<SingleOffer>(record.InstanceId, record.Config, needs_.clockSource);
  // The run comes first because it holds what the server knows; the claims it has not yet recorded
  // are added to that.
  offer->Apply(record, record.Run);
  AddEarlierClaims(*offer, reports);
  return offer;
}

void SingleOffersService::AddEarlierClaims(SingleOffer& offer, const Reports& reports) {
  for (const OfferClaimReport& report : reports) {
    if (report.InstanceId == offer.InstanceId()) offer.AddEarlierClaim(report.ClaimId, report.ClaimedAt);
  }
}

void SingleOffersService::CatchUp() {
  // Counts the owed claims in offers that are already published. While the cache is not loaded,
  // nothing is added.
  const auto cache = store_->Loaded<Cache>();
  const Reports owed = cache ? ReportsIn(*cache, owner_) : Reports();
  const std::vector<OfferRef> offers = snapshot_.Offers();  // a copy, since subscribers may replace the list
  for (const OfferRef& offer : offers) AddEarlierClaims(*offer, owed);
}

// ---- the server's offers ----

FreeTask<SingleOffersService::Found> SingleOffersService::ReadAsync(std::shared_ptr<ISingleOffersClient> client,
                                                                    std::vector<OfferInstance> instances,
                                                                    base::CancellationToken token) {
  Found found;
  // Without instances there is nothing to ask, so both calls are skipped and the result stays
  // empty.
  if (instances.empty()) co_return found;
  found.instanceIds = InstanceIdsOf(instances);
  const auto configs = co_await client->GetConfigsAsync(found.instanceIds, token);
  const auto states = co_await client->GetStatesAsync(found.instanceIds, token);

  for (const OfferInstance& instance : instances) {
    const std::string& id = instance.InstanceId;
    const auto config = configs.Values.find(id);
    const auto state = states.Values.find(id);
    // An offer needs both halves. If A has both, B only a configuration and C only a state, then A
    // is adopted, B fails with the reason from the states and C with the one from the
    // configurations. If both are missing, the configuration's reason is kept.
    if (config != configs.Values.end() && state != states.Values.end()) {
      found.offers.push_back({instance, config->second, state->second});
    } else {
      found.failures[id] = config == configs.Values.end() ? configs.ReasonOf(id) : states.ReasonOf(id);
    }
  }
  co_return found;
}

SharedTask<SingleOffersService::SyncResult> SingleOffersService::SyncAfterSignInAsync(base::CancellationToken token) {
  if (!co_await PrepareSyncAsync(client_->IsReady())) co_return NotSignedIn();
  // Reports claims first, so that the server's counts include them. Claims that are not reported in time are counted
  // locally.
  constexpr std::int64_t patienceMs = 5000;
  // The outcome is ignored: slow or failed reports can delay the sync by about five seconds, but
  // do not prevent it.
  co_await base::EndsWithin(SendReportsAsync(token), patienceMs);
  // Holds the client itself and not the service, so that the read does not depend on the service's
  // fields.
  const OffersSynchronizer::Read<Found> read = [client = client_](auto instances, auto stop) {
    return ReadAsync(client, std::move(instances), std::move(stop));
  };
  co_return co_await synchronizer_->SyncAsync<Found>(read, [this](const Found& found) { return Adopt(found); }, token);
}

OffersSyncAllResult SingleOffersService::Adopt(const Found& found) {
  const std::string userId = needs_.getUserId();
  const auto cache = store_->Loaded<Cache>();
  const Reports owed = cache ? ReportsIn(*cache, userId) : Reports();
  std::vector<OfferRef> offers;
  for (const SingleOfferRecord& record : found.offers) {
    const OfferRef earlier = snapshot_.Find(record.InstanceId);
    // With an unchanged configuration the same object stays in use, so the game's references to it
    // remain valid. An offer that ran by the device, or whose configuration has changed, gets a
    // new object.
    if (earlier && !earlier->GoesByDevice() && earlier->Config() == record.Config) {
      earlier->Apply(record, record.Run);
      offers.push_back(earlier);
      continue;
    }
    // Owed claims are added only if there was no earlier offer. Otherwise the new offer takes over
    // from the earlier one, and adding them here as well could count them twice.
    offers.push_back(MakeOffer(record, earlier ? Reports() : owed));
    if (earlier) offers.back()->TakeOver(*earlier);
  }
  KeepFailed(found.failures, found.instanceIds, offers);
  // If the list cannot be published, neither the cache is changed nor a display reported.
  if (!Publish(offers, userId, true)) return {OffersSyncAllStatus::BindingsDropped};
  // The change may run after this method has returned, so it holds copies. The cache is assigned
  // to the player before the offers are written into it.
  store_->ChangeLater<Cache>("store the single offers", [userId, found](Cache& cache) {
    cache.BelongTo(userId);
    cache.Describe(found.offers, found.failures);
  });
  // This is the retry for displays whose report has failed before. TryBeginDisplayReport turns
  // away offers that have nothing to report.
  for (const OfferRef& offer : offers) sdk::Forget(ReportDisplayAsync(offer));
  return Conclude(InstanceIdsOf(found.offers), found.failures);
}

// ---- displays ----

void SingleOffersService::MarkDisplayed(const std::string& offerId) {
  const OfferRef offer = snapshot_.Find(offerId);
  if (!offer || offer->State() != OfferState::Active) return;  // the player's time begins only with an active offer
  offer->Run().MarkDisplayed();
  sdk::Forget(ReportDisplayAsync(offer));
}

SharedTask<> SingleOffersService::ReportDisplayAsync(OfferRef offer) {
  const std::string owner = owner_;
  if (owner != needs_.getUserId()) co_return;  // otherwise the next player's time would begin
  // Both MarkDisplayed and Adopt lead here for the same offer, so the run itself decides whether a
  // report may begin. After a failure EndDisplayReport must close it, or no later one could start.
  if (!offer->Run().TryBeginDisplayReport()) co_return;
  const std::string id = offer->OfferId();
  const std::int64_t generation = store_->InvalidationGeneration();
  // The call is made inside InvokeAsync, so that an exception thrown before there is a task is
  // also caught as a failure.
  const auto marking = co_await base::Settled(sdk::InvokeAsync([this, id] { return client_->MarkShownAsync(id); }));
  offer = snapshot_.Find(id);  // a sync may have replaced the offer
  // The generation is compared besides the owner, because the cache may have been invalidated
  // while the user id is the same again.
  if (!offer || owner != owner_ || generation != store_->InvalidationGeneration()) co_return;
  if (marking.HasSucceeded()) {
    const SingleOfferRunState run = marking.Result();
    // Stored before the event, since a subscriber may sign out.
    store_->ChangeLater<Cache>("store the run of single offer '" + id + "'",
                               [owner, record = offer->RecordWith(run)](Cache& cache) {
                                 cache.BelongTo(owner);
                                 cache.KeepRun(record);
                               });
    // Trackers are told only if the offer says that this run was news to it.
    if (offer->ApplyReportedRun(run) && trackers_) {
      trackers_->NotifyRunStarted({id, offer->InstanceId(), offer->TimerMode(), run.ExpiresAt});
    }
    co_return;
  }
  // An unknown run is final, because the server will not create one later. After other errors the
  // report stays open for the next sync.
  const bool isUnknown = base::As<SingleOfferUnknownRunException>(marking.Failure());
  offer->Run().EndDisplayReport(isUnknown);
  if (isUnknown) {
    OffersLog().Info("Single offer '{}': the server no longer knows run '{}', so its display is not reported.", id,
                     offer->InstanceId());
  } else {
    OffersLog().Warn("Single offer '{}': display report failed, retried at the next synchronization. {}", id,
                     base::MessageOf(marking.Failure()));
  }
}

// ---- claims ----

// Counts the claim at once, and reports it to the server as soon as it is on the disk.
SharedTask<> SingleOffersService::KeepClaimAsync(OfferPaidClaimPin claim) {
  // The offer may have left the snapshot by the time of the claim. The report is stored all the
  // same, with the time taken from OfferTime instead of the offer's clock.
  const OfferRef offer = snapshot_.Find(claim.OfferId);
  const base::Date claimedAt = offer ? offer->Run().Clock().Now() : OfferTime();
  const OfferClaimReport report{claim.InstanceId, claim.ClaimId, claim.Product.Price.ProductId, claimedAt};
  const auto keep = [owner = owner_, report](Cache& cache) {
    cache.BelongTo(owner);
    cache.Owe(report);
    return true;
  };
  // The saving is started before the claim is counted, with the owner and the report already
  // copied. If a subscriber signs the player out during AddClaim, the claim still goes to the
  // right player.
  const SharedTask<> saving = store_->ChangeAsync<Cache>(store_->InvalidationGeneration(), keep);
  if (offer) offer->AddClaim(report.ClaimId, claimedAt);  // a subscriber may end the service or sign out
  co_await base::Settled(saving);
  // The claim was already counted above, so it is settled without a run before the error goes on
  // to the caller, who must learn that the claim was not stored.
  if (saving.Failure()) {
    SettleClaim(report, {});
    std::rethrow_exception(saving.Failure());
  }
  // Not awaited: the caller waits for the disk, not for the network.
  sdk::Forget(SendReportsAsync({}));
}

void SingleOffersService::SettleClaim(const OfferClaimReport& report, const Run& run) {
  if (const OfferRef offer = snapshot_.Find(report.InstanceId)) offer->ApplyClaimReport(report.ClaimId, run);
}

// Returns this player's reports; empty if the file cannot be read.
SharedTask<SingleOffersService::Reports> SingleOffersService::UnsentReportsAsync(std::string userId) {
  const auto loading = co_await base::Settled(store_->LoadAsync<Cache>());
  if (loading.Failure()) {
    OffersLog().Warn("The stored claims of single offers cannot be read, and are not sent now: {}",
                     base::MessageOf(loading.Failure()));
    co_return Reports();
  }
  co_return ReportsIn(*loading.Result(), userId);
}

SingleOffersService::Reports SingleOffersService::ReportsIn(const Cache& cache, const std::string& userId) {
  const std::lock_guard lock(cache.Content());
  // The cache may still hold another player's data. Their claims must not be sent in this player's
  // session.
  if (cache.UserId != userId) return {};
  Reports reports = cache.Reports;
  std::erase_if(reports, [](const OfferClaimReport& report) { return report.ClaimId.empty(); });  // a damaged entry
  return reports;
}

SharedTask<> SingleOffersService::SendReportsAsync(base::CancellationToken token) {
  const std::string userId = needs_.getUserId();
  const Reports reports = userId.empty() || isShutDown_ ? Reports() : co_await UnsentReportsAsync(userId);
  for (const OfferClaimReport& report : reports) {
    // The player and the shutdown are checked again before each report, since every send is a
    // wait. The first false ends the loop, so that a later claim does not overtake one that is
    // still to be sent.
    if (userId != needs_.getUserId() || isShutDown_ || !co_await SendReportAsync(userId, report, token)) break;
  }
}

bool SingleOffersService::HasUnsyncedChanges() {
  const auto cache = store_->Loaded<Cache>();
  // Looks only at a cache that is already loaded; before that the answer is false, even if the
  // file holds reports.
  return cache && !ReportsIn(*cache, needs_.getUserId()).empty();
}

FreeTask<> SingleOffersService::UploadBeforeLogoutAsync(base::CancellationToken token) {
  // The sending comes first, because it queues the changes that the next step waits for.
  co_await SendReportsAsync(token);
  // An empty change, to wait until the changes that removed the sent reports are written.
  co_await base::Settled(store_->ChangeAsync<Cache>(store_->InvalidationGeneration(), [](Cache&) { return false; }));
}

// Returns whether the error concerns one report only. Otherwise the next report would fail, too: there is no
// connection, the server is overloaded, or the session has ended.
static bool IsRefusal(const std::exception_ptr& error) {
  using enum StatusCode;
  const auto isFrom = [&](StatusCode code) { return HasStatus(error, code); };
  // An InvalidArgument, for example, counts as a refusal, and the loop goes on to the next claim;
  // Unavailable or a cancellation does not, and the loop stops.
  return !IsCancellation(error) &&
         std::ranges::none_of(std::array{Unavailable, DeadlineExceeded, ResourceExhausted, Unauthenticated}, isFrom);
}

// Returns whether the next report may be sent. The server's counts are right only if the reports arrive in order. A
// refused report does not delay the next ones, and is given up when the claim is a week old. The player's product does
// not depend on the report.
SharedTask<bool> SingleOffersService::SendReportAsync(std::string userId, OfferClaimReport report,
                                                      base::CancellationToken token) {
  const std::int64_t generation = store_->InvalidationGeneration();
  const auto send = [&] {
    return client_->RecordClaimAsync(report.InstanceId, report.ClaimId, report.ProductId, token);
  };
  const auto telling = co_await base::Settled(sdk::InvokeAsync(send));
  if (generation != store_->InvalidationGeneration() || userId != needs_.getUserId())
    co_return false;  // the player has left
  const std::exception_ptr error = telling.Failure();
  const bool isUnknown = base::As<SingleOfferUnknownRunException>(error);
  if (error && !isUnknown) {
    constexpr double patience = 7 * 24 * 60 * 60;  // seconds
    const bool isRefusal = IsRefusal(error);
    // Age alone is not enough to give up. A claim eight days old is dropped if the server refuses
    // it, but kept if the server cannot be reached. One that is refused after six days is tried
    // again.
    const bool isLast = isRefusal && OfferTime().SecondsSince(report.ClaimedAt) > patience;
    OffersLog().Warn("Single offer '{}': the server has not recorded claim '{}'; the claim is {}. {}",
                     report.InstanceId, report.ClaimId,
                     isLast ? "not sent again" : "sent again at the next synchronization", base::MessageOf(error));
    if (!isLast) co_return isRefusal;
  }
  // Three cases get this far: a recorded claim, an unknown run and a claim that is given up. Only
  // the first has a run; all three take the report out of the cache.
  const Run run = error ? std::nullopt : Run(telling.Result());
  const OfferRef offer = snapshot_.Find(report.InstanceId);
  // Built now and copied into the change, which then does not need the offer when it runs. If the
  // offer has left the snapshot, the report is settled without storing a run.
  const auto record = offer && run ? std::optional(offer->RecordWith(*run)) : std::nullopt;
  store_->ChangeLater<Cache>("store that the server has recorded a claim", [=](Cache& cache) {
    cache.Settle(report.ClaimId);
    if (record) cache.KeepRun(*record);
    if (isUnknown) cache.Forget(report.InstanceId);  // otherwise the next start would show the offer again
  });
  if (run) SettleClaim(report, run);  // a claim that the server will never count stays counted locally
  co_return true;
}

}  // namespace server
