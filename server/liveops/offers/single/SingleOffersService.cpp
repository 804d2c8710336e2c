#include "server/liveops/offers/single/SingleOffersService.h"

#include <algorithm>

#include "base/Log.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/Uuid.h"
#include "server/core/NakamaAnalyticsTracker.h"
#include "server/core/NakamaMainThread.h"
#include "server/core/NetworkFailure.h"
#include "server/liveops/LiveOpsRetry.h"
#include "server/liveops/offers/OffersLogger.h"

namespace server {
using base::SharedTask;
static constexpr auto featureId = "single_offer";

std::shared_ptr<SingleOffersService> SingleOffersService::Create(Needs needs) {
  const std::shared_ptr<SingleOffersService> service(new SingleOffersService(std::move(needs)));
  // The storage says so on any thread.
  service->store_->Invalidated.Add("SingleOffersService",
                                   [weak = std::weak_ptr(service), main = base::MainThread::Current()] {
                                     sdk::Forget(RunOn(main, [weak] {
                                       if (const auto known = weak.lock()) known->Publish({}, "");
                                     }));
                                   });
  return service;
}

SingleOffersService::SingleOffersService(Needs needs)
    : needs_(std::move(needs)), store_(OfferStore::Create(needs_.storage, StorageType::Of<Cache>())) {}

ISingleOffersService::OfferList SingleOffersService::Offers() const {
  return {snapshot_.Offers().begin(), snapshot_.Offers().end()};
}

void SingleOffersService::Publish(std::vector<Offer> offers, const std::string& owner) {
  owner_ = owner;
  isConfirmed_ = false;
  if (snapshot_.Replace(std::move(offers))) OnOffersChanged.Raise();
  if (owner.empty() || std::exchange(hasInitialized_, true)) return;
  OnInitialized.Raise();
}

void SingleOffersService::Change(std::string userId, std::function<void(Cache&)> change) {
  const auto changing = store_->ChangeAsync<Cache>(store_->Generation(), [userId, change](Cache& cache) {
    cache.BelongTo(userId);
    change(cache);
    return true;
  });
  changing.WhenEnded([changing] {
    if (changing.Failure()) OffersLog().Warn("Single Offers: {}", base::MessageOf(changing.Failure()));
  });
}

// ---- what the device has ----

SharedTask<> SingleOffersService::RestoreFromCacheAsync() {
  const std::int64_t generation = store_->Generation();
  const auto cache = co_await store_->LoadAsync<Cache>();
  const std::string user = needs_.getUserId();
  std::string owner;
  std::vector<SingleOfferRecord> records;
  Reports reports;
  {
    const std::lock_guard lock(cache->Content());
    owner = cache->UserId;
    records = cache->Offers;
    reports = cache->Reports;
  }
  if (isShutDown_ || isConfirmed_ || generation != store_->Generation() || (!user.empty() && user != owner)) co_return;
  std::vector<Offer> offers;
  for (const SingleOfferRecord& record : records) {
    if (record.EndUtc && OfferTime() >= *record.EndUtc) continue;
    try {
      record.Config.Check();
      record.Run.Check();
    } catch (const base::ArgumentError& error) {
      OffersLog().Warn("Dropping the unreadable single offer '{}': {}", record.InstanceId, error.what());
      continue;
    }
    const Offer offer = MakeOffer(record, reports);
    offer->AnchorClockAt(OfferTime());
    if (offer->State() != OfferState::Expired) offers.push_back(offer);
  }
  if (!offers.empty()) Publish(std::move(offers), owner);
}

SingleOffersService::Offer SingleOffersService::MakeOffer(const SingleOfferRecord& record,
                                                          const Reports& reports) const {
  const auto offer = std::make_shared<SingleOffer>(record.InstanceId, record.Config);
  offer->Apply(record.State, record.Run);
  for (const OfferClaimReport& report : reports) {
    if (report.InstanceId == record.InstanceId) offer->AddEarlierClaim(report.ClaimId, report.ClaimedAt);
  }
  return offer;
}

// Of this player; none as well when the device cannot be read.
SharedTask<SingleOffersService::Reports> SingleOffersService::UnsentReportsAsync(std::string userId) {
  const auto loading = store_->LoadAsync<Cache>();
  co_await base::Settled(loading);
  if (loading.Failure()) {
    OffersLog().Warn("The claims of single offers cannot be read: {}", base::MessageOf(loading.Failure()));
    co_return Reports();
  }
  const std::lock_guard lock(loading.Result()->Content());
  co_return loading.Result()->UserId == userId ? loading.Result()->Reports : Reports();
}

// ---- what the server has ----

SharedTask<SingleOffersService::SyncResult> SingleOffersService::SyncAllAsync(base::CancellationToken token) {
  needs_.instances->InvalidateListCache();
  return SyncAfterSignInAsync(std::move(token));
}

SharedTask<SingleOffersService::Found> SingleOffersService::ReadAsync(Needs needs, base::CancellationToken token) {
  const auto list = co_await needs.instances->List(token).Anywhere();
  if (list.IsFailure()) {
    if (list.GetError().Exception()) std::rethrow_exception(list.GetError().Exception());
    throw base::InvalidOperation(list.GetError().Message());
  }
  const std::vector<OfferInstance> instances = OfferInstance::Of(list.Value(), featureId);
  Found found;
  if (instances.empty()) co_return found;
  std::vector<std::string> ids;
  for (const OfferInstance& instance : instances) ids.push_back(instance.InstanceId);
  const auto configs = co_await needs.client->GetConfigsAsync(ids, token).Anywhere();
  const auto states = co_await needs.client->GetStatesAsync(ids, token).Anywhere();

  found.failures = configs.FailureReasons;
  found.failures.insert(states.FailureReasons.begin(), states.FailureReasons.end());
  for (const OfferInstance& instance : instances) {
    const std::string& id = instance.InstanceId;
    const auto config = configs.Values.find(id);
    const auto state = states.Values.find(id);
    if (config != configs.Values.end() && state != states.Values.end()) {
      found.offers.push_back({id, instance.State, instance.EndUtc, config->second, state->second});
    } else {
      found.failures.try_emplace(id, "The server has sent nothing for it.");
    }
  }
  co_return found;
}

SharedTask<SingleOffersService::SyncResult> SingleOffersService::SyncAfterSignInAsync(base::CancellationToken token) {
  using enum OffersError;
  const std::string userId = needs_.getUserId();
  if (isShutDown_ || userId.empty() || !needs_.client->IsReady()) {
    co_return sdk::Error(NotReady, std::string("Sign in before asking for the offers."));
  }
  if (owner_ != userId) Publish({}, "");
  const std::int64_t generation = store_->Generation();
  const int pass = ++lastPass_;
  co_await SendReportsAsync(token);  // first, so that the server's counts have them

  LiveOpsRetryPolicy policy{.maxAttempts = 2, .operationLabel = "Single Offers sync"};
  policy.logRetry = [](int, const std::exception_ptr& error) {
    OffersLog().Warn("Single Offers sync failed ({}). Retrying once.", base::MessageOf(error));
  };
  const std::function<SharedTask<Found>(base::CancellationToken)> read =
      [needs = needs_](base::CancellationToken stop) { return ReadAsync(needs, stop); };
  const std::function<bool(const Found&)> isFine = [](const Found&) { return true; };
  const auto found =
      co_await LiveOpsRetry::ExecuteAsync<Found, OffersError>(read, isFine, policy, Cancelled, RequestFailed, token);
  if (found.IsFailure()) co_return found.GetError();
  const Reports reports = co_await UnsentReportsAsync(userId);
  const bool isStale = generation != store_->Generation() || userId != needs_.getUserId() || pass < adoptedPass_;
  if (isShutDown_ || isStale) co_return OffersSyncAllResult{OffersSyncAllStatus::BindingsDropped};
  adoptedPass_ = pass;
  co_return Adopt(userId, found.Value(), reports);
}

OffersSyncAllResult SingleOffersService::Adopt(const std::string& userId, const Found& found, const Reports& reports) {
  std::vector<Offer> offers;
  for (const SingleOfferRecord& record : found.offers) {
    const Offer earlier = snapshot_.Find(record.InstanceId);
    if (earlier && isConfirmed_ && earlier->Config() == record.Config) {
      earlier->Apply(record.State, record.Run);
      offers.push_back(earlier);
      continue;
    }
    offers.push_back(MakeOffer(record, earlier ? Reports() : reports));
    if (earlier) offers.back()->TakeOver(*earlier);
  }
  Publish(offers, userId);
  isConfirmed_ = true;
  Change(userId, [described = found.offers](Cache& cache) { cache.Describe(described); });
  for (const Offer& offer : offers) sdk::Forget(ReportDisplayAsync(offer));
  using enum OffersSyncAllStatus;
  return {found.failures.empty() ? AllSucceeded : PartialFailure, static_cast<int>(offers.size()), found.failures};
}

// ---- displays ----

void SingleOffersService::MarkDisplayed(const std::string& offerId) {
  const Offer offer = snapshot_.Find(offerId);
  if (!offer) return;
  offer->Run().MarkDisplayed();
  sdk::Forget(ReportDisplayAsync(offer));
}

static void SendRunStarted(const SingleOffer& offer, const SingleOfferRunState& run) {
  const bool isAbsolute = offer.Config().TimerMode == OfferTimerMode::Absolute;
  sdk::Properties event = {{"offer_type", "single_offer"},
                           {"offer_id", offer.OfferId()},
                           {"feature_instance_id", offer.OfferId()},
                           {"timer_mode", isAbsolute ? "absolute" : "relative"}};
  if (run.ExpiresAt) event["expires_at"] = run.ExpiresAt->ToText();
  NakamaAnalyticsTracker::Send("qb_single_offer_run_started", KelEventContext::Build(event));
}

SharedTask<> SingleOffersService::ReportDisplayAsync(Offer offer) {
  if (!offer->Run().TryBeginDisplayReport()) co_return;
  const std::string id = offer->OfferId();
  const auto marking = needs_.client->MarkShownAsync(id);
  co_await base::Settled(marking);
  if (marking.HasSucceeded()) {
    const SingleOfferRunState run = marking.Result();
    if (offer->ApplyReportedRun(run)) SendRunStarted(*offer, run);
    if (snapshot_.Find(id) == offer) Change(owner_, [id, run](Cache& cache) { cache.KeepRun(id, run); });
    co_return;
  }
  const bool isUnknown = base::As<SingleOfferUnknownRunException>(marking.Failure());
  offer->Run().EndDisplayReport(isUnknown);
  if (isUnknown) {
    OffersLog().Info("Single offer '{}': the server no longer knows its run, so its display is not reported.", id);
  } else {
    OffersLog().Warn("Single offer '{}': display report failed, retried at the next synchronization. {}", id,
                     base::MessageOf(marking.Failure()));
  }
}

// ---- claims ----

SharedTask<sdk::Result<OfferProduct, OffersError>> SingleOffersService::ClaimAsync(std::string offerId) {
  using enum OffersError;
  const Offer offer = snapshot_.Find(offerId);
  if (!offer) co_return sdk::Error(InvalidArgument, "There is no single offer '" + offerId + "'.");
  if (offer->Product().Price.Type != OfferPriceType::Free) {
    base::NotBuilt("claims of single offers that cost money or a video");
    co_return NotSupported;
  }
  if (!offer->CanBeClaimed()) co_return sdk::Error(NotReady, "'" + offerId + "' cannot be claimed now.");

  OfferClaimReport report{offerId, sdk::NewUuid(), "", {}};
  report.ClaimedAt = offer->AddClaim(report.ClaimId);
  const auto saving = store_->ChangeAsync<Cache>(store_->Generation(), [owner = owner_, report](Cache& cache) {
    cache.BelongTo(owner);
    cache.Reports.push_back(report);
    return true;
  });
  co_await base::Settled(saving);
  if (saving.Failure()) {
    OffersLog().Warn("The claim of '{}' could not be kept, so it does not count: {}", offerId,
                     base::MessageOf(saving.Failure()));
    SettleClaim(report, {});
    co_return sdk::Error(RequestFailed, saving.Failure());
  }
  sdk::Forget(SendReportsAsync({}));
  co_return offer->Product();
}

void SingleOffersService::SettleClaim(const OfferClaimReport& report, const Run& run) {
  if (const Offer offer = snapshot_.Find(report.InstanceId)) offer->ApplyClaimReport(report.ClaimId, run);
}

SharedTask<> SingleOffersService::SendReportsAsync(base::CancellationToken token) {
  co_await sending_.Enter();
  const std::string userId = needs_.getUserId();
  const Reports reports = userId.empty() ? Reports() : co_await UnsentReportsAsync(userId);
  for (const OfferClaimReport& report : reports) {
    if (userId != needs_.getUserId() || isShutDown_ || !co_await SendReportAsync(userId, report, token)) break;
  }
  sending_.Leave();
}

// Whether the next one may follow: the server's counts are right only when it has heard of them in order.
SharedTask<bool> SingleOffersService::SendReportAsync(std::string userId, OfferClaimReport report,
                                                      base::CancellationToken token) {
  const std::int64_t generation = store_->Generation();
  const auto telling = needs_.client->RecordClaimAsync(report.InstanceId, report.ClaimId, report.ProductId, token);
  co_await base::Settled(telling);
  if (generation != store_->Generation()) co_return false;  // the player has gone
  const bool isUnknown = base::As<SingleOfferUnknownRunException>(telling.Failure());
  if (telling.Failure() && !isUnknown) {
    OffersLog().Warn("Single offer '{}': a claim is not counted yet, told again at the next synchronization. {}",
                     report.InstanceId, base::MessageOf(telling.Failure()));
    co_return !IsCancellation(telling.Failure()) && !TransientNetworkFailure::IsLikely(telling.Failure());
  }
  const Run run = isUnknown ? std::nullopt : Run(telling.Result());
  SettleClaim(report, run);
  Change(userId, [report, run](Cache& cache) { cache.Settle(report, run); });
  co_return true;
}

// ---- the end ----

SharedTask<> SingleOffersService::ShutdownAsync() {
  isShutDown_ = true;
  Publish({}, "");
  OnInitialized.RemoveAll();
  OnOffersChanged.RemoveAll();
  co_await store_->CloseAsync().Anywhere();
}

}  // namespace server
