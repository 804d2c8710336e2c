/*
 * Turns what happens in the game into named events with their properties, which Track passes to
 * MorvikAnalyticsManager. A game is a pair of calls: TrackGameStarted starts the timer and renews
 * the counters and the round id in AnalyticsStorageHelper, and TrackGameFinished stops the timer
 * and reads them again. A scene is measured in a similar way between StartScenePerformance and
 * StopScenePerformance. The running game and the current measurement are globals without a lock,
 * so these calls must not overlap on different threads.
 */
#include "sdk/analytics/AnalyticsManager.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/platform/AppEvents.h"
#include "sdk/analytics/AnalyticsEventTimer.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"
#include "sdk/analytics/ScenePerformance.h"
#include "sdk/core/LogCategory.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/StartState.h"

namespace sdk {
namespace {

// The running game. Its time stands still while the player is away.
struct Game : base::Referable {
  Game() { engine::AppEvents::Pause.Add(this, &Game::SetPause); }
  // Between games the timer has no start, so pausing and resuming the app changes nothing.
  void SetPause(bool paused) { paused ? timer.Pause() : timer.Resume(); }
  AnalyticsEventTimer timer;
  bool running = false;
};
Game& Current() {
  static Game& game = *new Game;
  return game;
}

// Null while no scene is measured.
std::unique_ptr<ScenePerformance> performance;

void Track(const char* name, Properties data, const Properties& context = {}) {
  MorvikAnalyticsManager::TrackEvent({.name = name, .data = std::move(data), .context = context});
}
}  // namespace

// A second start without a finish restarts the timer and counts another game; the first one then
// gets no game_finish.
void AnalyticsManager::TrackGameStarted(const GameStartedParameters& p) {
  Current().timer.Start();
  Current().running = true;
  AnalyticsStorageHelper& storage = AnalyticsStorageHelper::Instance();
  storage.UpdateCurrentLevel(p.level);
  // The storage changes before the event is built, so that it carries the new count and the new
  // round id. TrackGameFinished reads both without renewing them, which ties the two events of a
  // game together.
  storage.IncrementGameCount();
  storage.ResetRewardedWatchedPerGame();
  storage.CreateRoundId();
  Track("game_start",
        {{"level", p.level},
         {"game_count", storage.GetGameCount()},
         {"best_score", storage.GetGameHighestScore()},
         {"game_round_id", storage.GetGameRoundId()},
         {"ordinal", p.ordinal},
         {"loop", p.loop},
         {"level_definition_id", TextOrNone(p.levelDefinitionID)},
         {"progression", p.progression.empty() ? "main" : p.progression},
         {"level_moves", p.levelMoves},
         {"additional_moves_granted", p.additionalMovesGranted},
         {"number_of_objectives", p.numberOfObjectives},
         {"game_mode", TextOrNone(p.gameMode)},
         {"seed", TextOrNone(p.seed)}},
        p.eventContextProperties);
}

void AnalyticsManager::TrackGameFinished(const GameFinishedParameters& p) {
  // Clears the flag as it is read, so a second finish of the same game is ignored too, before it
  // can change the stored counts.
  if (!std::exchange(Current().running, false)) {
    return base::LogWarning("Game Finish was called before Game Started. Ignoring event.");
  }
  // Must come before GetDuration, which has no result until the timer has stopped.
  Current().timer.Stop();
  AnalyticsStorageHelper& storage = AnalyticsStorageHelper::Instance();
  if (p.status) storage.IncrementSuccessfulGameCount();
  storage.UpdateGameHighestScore(p.score);
  // A duration from the caller wins over the timer, even if it is 0.
  const int duration = p.gameDuration.value_or(Current().timer.GetDuration());
  GameFinished.Raise(duration, p.status);
  Track("game_finish",
        {{"level", p.level},
         {"status", p.status},
         {"score", p.score},
         {"game_length", duration},
         {"game_count", storage.GetGameCount()},
         {"game_round_id", storage.GetGameRoundId()},
         {"level_definition_id", TextOrNone(p.levelDefinitionID)},
         {"game_end_reason", p.gameEndReason.empty() ? "other" : p.gameEndReason},
         {"nb_stars", p.nbStars},
         {"moves_used", p.movesUsed},
         {"moves_left", p.movesLeft},
         {"objectives_left", p.objectivesLeft},
         {"soft_currency_used", p.softCurrencyUsed},
         {"hard_currency_used", p.hardCurrencyUsed},
         {"egps_used", p.egpsUsed},
         {"egps_rv_used", p.egpsRvUsed},
         {"rvs_used", storage.GetRewardedWatchedPerGame()},
         {"level_moves", p.levelMoves},
         {"additional_moves_granted", p.additionalMovesGranted},
         {"egp_moves", p.egpMoves},
         {"nb_in_game_boosters_used", p.nbInGameBoostersUsed}},
        p.eventContextProperties);
}

void AnalyticsManager::TrackItemTransaction(const ItemTransactionParameters& p) {
  // Indexed by the value of the item's type, so the order must match the enumerators, and a new
  // type needs a name here.
  static constexpr const char* types[] = {"soft_currency", "hard_currency", "item"};
  if (p.nbUnits < 0) {
    return base::LogError("Item transaction with negative nbUnits ({0}) is not allowed.", p.nbUnits);
  }
  // An unset cost counts as 0 here and passes; total_price then stays empty. With a cost of 20, 3
  // units give a total of 60.
  if (p.unitCost.value_or(0) < 0) {
    return base::LogError("Item transaction with negative unitCost ({0}) is not allowed.", *p.unitCost);
  }
  Track("item_transaction",
        {{"item", p.item.name},
         {"item_type", types[static_cast<int>(p.item.type)]},
         {"nb_units", p.nbUnits},
         {"unit_cost", p.unitCost},
         {"total_price", p.unitCost ? Value(*p.unitCost * p.nbUnits) : Value()},
         {"transaction_type", p.transactionType == TransactionType::In ? "in" : "out"},
         {"currency_used", TextOrNone(p.currencyUsed)},
         {"balance", p.balance},
         {"iap_local_currency", TextOrNone(p.iapLocalCurrency)},
         {"placement", TextOrNone(p.placement)},
         {"sub_placement", TextOrNone(p.subPlacement)},
         {"placement_id", TextOrNone(p.placementId)},
         {"level", TextOrNone(p.level)}},
        p.eventContextProperties);
}

void AnalyticsManager::TrackFunnel(const std::string& name, const std::string& step, const Properties& context) {
  // Keeps its own copy of the list, because the iterators below point into it.
  const std::vector<Funnel> funnels = SettingsAsset::LoadOrDefault<AnalyticsSettings>().funnels;
  const auto funnel = std::ranges::find(funnels, name, &Funnel::name);
  if (funnel == funnels.end()) {
    return CoreLog().ErrorTag("MORVIK_FUNNELS",
                              "The Funnel you are attempting to track was not set in your AnalyticsSettings");
  }
  // Finds the first match, so a step that is listed twice in a funnel is sent with its first
  // position.
  const auto found = std::ranges::find(funnel->steps, step);
  if (found == funnel->steps.end()) {
    return CoreLog().ErrorTag("MORVIK_FUNNELS",
                              "The Funnel Step you are attempting to track was not set in your AnalyticsSettings");
  }
  // Positions count from 0: with the steps a, b and c, step b is sent as 1.
  Track("funnel", {{"funnel_name", name}, {"step_name", step}, {"step_position", found - funnel->steps.begin()}},
        context);
}

void AnalyticsManager::TrackLaunch() {
  AnalyticsStorageHelper& storage = AnalyticsStorageHelper::Instance();
  storage.IncrementAppLaunchCount();
  // The first launch sends both events, app_install before app_open.
  if (storage.IsFirstAppLaunch()) {
    storage.SaveFirstAppLaunchDate();
    Track("app_install", {});
  }
  Track("app_open", {});
}

// Returns false only if the end lies before the start; then nothing is sent. Equal times are sent
// as a duration of 0.
bool AnalyticsManager::TrackLoadingTime(const std::string& step, std::int64_t start, std::int64_t end) {
  if (end < start) {
    base::LogWarning("Step duration is less than zero. Step name: {0}. Value: {1}", step, end - start);
    return false;
  }
  // Only a warning: a start of 1000 and an end of 401000 give 400000, which is still sent. Exactly
  // 300000 gives no warning.
  if (end - start > 300000) {
    base::LogWarning("Step duration is over 300000. Step name: {0}. Value: {1}", step, end - start);
  }
  Track("loading_time", {{"loading_time_id", AnalyticsSessionManager::Instance().SessionInfo().id},
                         {"loading_step", step},
                         {"step_start", start},
                         {"step_end", end},
                         {"step_duration", end - start}});
  return true;
}

void AnalyticsManager::TrackAd(const std::string& event, const std::string& placement) {
  Track(event.c_str(), {{"placement", TextOrNone(placement)}});
}

void AnalyticsManager::TrackAdRevenue(const std::string& placement, double dollars) {
  Track("ad_revenue", {{"placement", TextOrNone(placement)}, {"revenue", dollars}, {"currency", "USD"}});
}

void AnalyticsManager::StartScenePerformance(const std::string& scene) {
  // Sends the metrics of the previous scene, if it had any frames, before its measurement is
  // replaced.
  StopScenePerformance();
  performance = std::make_unique<ScenePerformance>(scene);
}

void AnalyticsManager::StopScenePerformance() {
  // Taking the pointer leaves null behind, so a second call sends nothing. The measurement itself
  // lives until this function returns.
  const auto done = std::move(performance);
  if (!done || done->Frames() == 0) return;
  PerformanceTracked.Raise(done->BadFrames(), done->TerribleFrames());
  Properties metrics = done->ToProperties();
  // Read once, when the measurement ends, so these values describe that moment and are no averages
  // over the scene.
  const DeviceFacts device = StartState::Device();
  metrics["battery_level"] = device.batteryLevel;
  metrics["thermal_state"] = device.thermalState;
  metrics["volume"] = device.volume;
  Track("performance_metrics", metrics);
}

}  // namespace sdk
