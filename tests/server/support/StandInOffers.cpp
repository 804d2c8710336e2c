/*
 * Serves two kinds of offers from configs that are built anew for each request and then passed to
 * the test's edit functions. Progress is kept per pair of user and instance: runs_ for single
 * offers and positions_ for endless ones, both under mutex_. A single offer needs its state
 * requested first, since that creates the run which showing, claiming and the debug calls look up.
 * An endless offer gets its position from a sync, a debug call or MoveTo.
 */
#include "tests/server/support/StandInOffers.h"

#include "base/Time.h"
#include "server/wire/endless_offer.pb.h"
#include "server/wire/single_offer.pb.h"

namespace api = nakama::api;
static std::int64_t Now() { return base::Date::UtcNow().UnixSeconds(); }

StandInOffers::StandInOffers(std::shared_ptr<StandInServer> server) {
  AddSingleOffers(*server);
  AddEndlessOffers(*server);
}

int StandInOffers::ClaimsOf(const std::string& userId, const std::string& instanceId) const {
  const std::lock_guard lock(mutex_);
  // Looks up without creating a run, because a new run would let later claims succeed for a player
  // who never asked for the state.
  const auto found = runs_.find({userId, instanceId});
  return found != runs_.end() ? static_cast<int>(found->second.claims.size()) : 0;
}

// ---- single offers ----

api::SingleOfferServerConfig StandInOffers::ConfigOf(const std::string& instanceId) const {
  api::SingleOfferServerConfig config;
  config.set_cost_type(api::SINGLE_OFFER_COST_FREE);
  (*config.mutable_rewards())["coins"] = 100;
  config.set_timer_mode(api::SINGLE_OFFER_TIMER_MODE_RELATIVE);
  config.set_relative_duration_seconds(24 * 60 * 60);
  (*config.mutable_presentation())["title"] = "Welcome";
  // The limit and the cooldown are only sent as settings. Recording a claim counts it whatever
  // they say.
  config.set_claim_limit(3);
  config.set_cooldown_after_claim_seconds(60);
  // Runs last, so it can override each default. StateOf gets here while mutex_ is held, so edit
  // must not call ClaimsOf, PositionOf or MoveTo, which lock it again.
  if (edit) edit(instanceId, config);
  return config;
}

// Builds the answer from a run that lives in runs_, so callers hold mutex_ during the call.
api::SingleOfferRunState StandInOffers::StateOf(const std::string& instanceId, const Run& run) const {
  api::SingleOfferRunState state;
  state.set_server_time_unix(Now());
  state.set_claim_count(static_cast<int>(run.claims.size()));
  if (run.lastClaim) state.set_last_claim_unix(run.lastClaim);
  // The time limit starts when the player first sees the offer. Until then the state has no expiry
  // and isn't marked as ended, though claims are already counted.
  if (!run.shown) return state;
  state.set_first_shown_unix(run.shown);
  // The duration is read from the current config each time, so a change in edit also moves the
  // expiry of offers already shown. With the default, an offer shown at 1000 expires at 87400 and
  // counts as ended from that very second.
  state.set_expires_at_unix(run.shown + ConfigOf(instanceId).relative_duration_seconds());
  state.set_has_ended(Now() >= state.expires_at_unix());
  return state;
}

void StandInOffers::AddSingleOffers(StandInServer& server) {
  server.On<api::SingleOfferGetConfigsReq, api::SingleOfferGetConfigsResp>(
      "nakama.api.SingleOffer/SingleOfferGetConfigs", [this](const auto& request, auto&) {
        api::SingleOfferGetConfigsResp answer;
        for (const std::string& id : request.instance_ids()) (*answer.mutable_configs())[id] = ConfigOf(id);
        return answer;
      });
  server.On<api::SingleOfferGetStatesReq, api::SingleOfferGetStatesResp>(
      "nakama.api.SingleOffer/SingleOfferGetStates", [this](const auto& request, auto& caller) {
        api::SingleOfferGetStatesResp answer;
        const std::lock_guard lock(mutex_);
        // The index operator creates an empty run for a new pair of user and instance. The other
        // single offer handlers only search, and report an epic failure without a state if this
        // request hasn't come first.
        for (const std::string& id : request.instance_ids()) {
          (*answer.mutable_states())[id] = StateOf(id, runs_[{caller.userId, id}]);
        }
        return answer;
      });
  server.On<api::SingleOfferMarkShownReq, api::SingleOfferMarkShownResp>(
      "nakama.api.SingleOffer/SingleOfferMarkShown", [this](const auto& request, auto& caller) {
        api::SingleOfferMarkShownResp answer;
        const std::lock_guard lock(mutex_);
        const auto run = runs_.find({caller.userId, request.instance_id()});
        answer.set_epic_failure(run == runs_.end());
        if (run == runs_.end()) return answer;
        // Only the first call sets the time; showing the offer again doesn't extend it.
        if (!run->second.shown) run->second.shown = Now();
        *answer.mutable_state() = StateOf(request.instance_id(), run->second);
        return answer;
      });
  server.On<api::SingleOfferRecordClaimReq, api::SingleOfferRecordClaimResp>(
      "nakama.api.SingleOffer/SingleOfferRecordClaim", [this](const auto& request, auto& caller) {
        api::SingleOfferRecordClaimResp answer;
        const std::lock_guard lock(mutex_);
        const auto run = runs_.find({caller.userId, request.instance_id()});
        answer.set_epic_failure(run == runs_.end());
        if (run == runs_.end()) return answer;
        // The set of claim ids makes retries harmless: a repeated id still gets a normal answer,
        // but neither the count nor the time of the last claim changes.
        if (run->second.claims.insert(request.claim_id()).second) run->second.lastClaim = Now();
        *answer.mutable_state() = StateOf(request.instance_id(), run->second);
        return answer;
      });
  server.On<api::SingleOfferResetDebugReq, api::SingleOfferResetDebugResp>(
      "nakama.api.SingleOffer/SingleOfferResetDebug", [this](const auto& request, auto& caller) {
        api::SingleOfferResetDebugResp answer;
        const std::lock_guard lock(mutex_);
        const auto run = runs_.find({caller.userId, request.instance_id()});
        answer.set_epic_failure(run == runs_.end());
        // Empties the run but keeps its entry, so the player can be shown the offer and claim
        // again without asking for the state first.
        if (run != runs_.end()) run->second = {};
        return answer;
      });
  server.On<api::SingleOfferSetStateDebugReq, api::SingleOfferSetStateDebugResp>(
      "nakama.api.SingleOffer/SingleOfferSetStateDebug", [this](const auto& request, auto& caller) {
        api::SingleOfferSetStateDebugResp answer;
        const std::lock_guard lock(mutex_);
        const auto run = runs_.find({caller.userId, request.instance_id()});
        answer.set_epic_failure(run == runs_.end());
        if (run == runs_.end()) return answer;
        // Replaces the whole run, so earlier claims are dropped before the made-up ones are added.
        run->second = {.shown = request.first_shown_unix(), .lastClaim = request.last_claim_unix()};
        // The count is the size of the set, so each made-up claim needs its own id: a count of 2
        // adds "debug 0" and "debug 1".
        for (int i = 0; i < request.claim_count(); ++i) run->second.claims.insert("debug " + std::to_string(i));
        *answer.mutable_state() = StateOf(request.instance_id(), run->second);
        return answer;
      });
}

// ---- endless offers ----

std::string StandInOffers::PositionOf(const std::string& userId, const std::string& instanceId) const {
  const std::lock_guard lock(mutex_);
  const auto found = positions_.find({userId, instanceId});
  return found != positions_.end() ? found->second.first + " " + std::to_string(found->second.second) : "";
}

void StandInOffers::MoveTo(const std::string& userId, const std::string& instanceId, const std::string& slotId,
                           int cycle) {
  // Stores the slot and cycle as given, without comparing them with the slots of the config. Locks
  // mutex_ itself, so callers must not hold it.
  const std::lock_guard lock(mutex_);
  positions_[{userId, instanceId}] = {slotId, cycle};
}

api::EndlessOfferServerConfig StandInOffers::EndlessConfigOf(const std::string& instanceId) const {
  api::EndlessOfferServerConfig config;
  int coins = 10;
  for (const char* id : {"first", "second", "third"}) {
    api::EndlessOfferSlotServerConfig& slot = *config.add_slots();
    slot.set_slot_id(id);
    slot.set_cost_type(api::ENDLESS_OFFER_SLOT_COST_FREE);
    (*slot.mutable_rewards())["coins"] = coins;
    // Doubles the reward from slot to slot: 10, 20, then 40 coins.
    coins *= 2;
  }
  config.set_loop_return_slot_id("second");
  if (editEndless) editEndless(instanceId, config);
  return config;
}

void StandInOffers::AddEndlessOffers(StandInServer& server) {
  server.On<api::EndlessOfferGetConfigsReq, api::EndlessOfferGetConfigsResp>(
      "nakama.api.EndlessOffer/EndlessOfferGetConfigs", [this](const auto& request, auto&) {
        api::EndlessOfferGetConfigsResp answer;
        for (const std::string& id : request.instance_ids()) (*answer.mutable_configs())[id] = EndlessConfigOf(id);
        return answer;
      });
  server.On<api::EndlessOfferSyncReq, api::EndlessOfferSyncResp>(
      "nakama.api.EndlessOffer/EndlessOfferSync", [this](const auto& request, auto& caller) {
        // A sync with a slot id stores the caller's position, and one without only reads it. The
        // move comes before the lock below because MoveTo takes the same mutex.
        if (!request.current_slot_id().empty()) {
          MoveTo(caller.userId, request.instance_id(), request.current_slot_id(), request.cycle());
        }
        api::EndlessOfferSyncResp answer;
        const std::lock_guard lock(mutex_);
        const auto found = positions_.find({caller.userId, request.instance_id()});
        // A player without a position gets an answer with no data set, which differs from a
        // position in the first slot.
        if (found == positions_.end()) return answer;
        answer.mutable_data()->set_current_slot_id(found->second.first);
        answer.mutable_data()->set_cycle(found->second.second);
        return answer;
      });
  server.On<api::EndlessOfferResetDebugReq, api::EndlessOfferResetDebugResp>(
      "nakama.api.EndlessOffer/EndlessOfferResetDebug", [this](const auto& request, auto& caller) {
        api::EndlessOfferResetDebugResp answer;
        const std::lock_guard lock(mutex_);
        // Erases the entry itself, so a second reset in a row reports an epic failure, unlike the
        // reset of a single offer.
        answer.set_epic_failure(positions_.erase({caller.userId, request.instance_id()}) == 0);
        return answer;
      });
  server.On<api::EndlessOfferSetCurrentSlotDebugReq, api::EndlessOfferSetCurrentSlotDebugResp>(
      "nakama.api.EndlessOffer/EndlessOfferSetCurrentSlotDebug", [this](const auto& request, auto& caller) {
        MoveTo(caller.userId, request.instance_id(), request.current_slot_id(), request.cycle());
        api::EndlessOfferSetCurrentSlotDebugResp answer;
        // Repeats the request's values instead of reading positions_ again, so no lock is needed
        // here.
        answer.mutable_data()->set_current_slot_id(request.current_slot_id());
        answer.mutable_data()->set_cycle(request.cycle());
        return answer;
      });
}
