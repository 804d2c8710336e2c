/*
 * Answers the sync calls of the lava quest and the streak tournament. Each answer is built anew
 * from the shared counter of won levels, and nothing is kept between requests, so a test changes
 * the counter and the next sync shows the new progress. The handlers refer to this object, which
 * must exist as long as the server may call them.
 */
#include "tests/server/support/StandInQuests.h"

#include <algorithm>

#include "server/wire/lava_quest.pb.h"
#include "server/wire/streak_tournament.pb.h"

namespace api = nakama::api;

static void SetDay(api::TimingData& timing) {  // began three hours ago
  // A positive delta lies in the past and a negative one in the future, so 3 hours gone and 21
  // hours left make a cycle of 24 hours.
  timing.set_start_delta_seconds(3 * 3600);
  timing.set_end_delta_seconds(-21 * 3600);
}

static api::LavaQuestData Quest(int won) {
  constexpr int levels = 5;
  api::LavaQuestData data;
  data.set_started_count(1);
  data.set_state(won < levels ? api::LAVA_QUEST_RUN_STATE_RUNNING : api::LAVA_QUEST_RUN_STATE_WON);
  api::LavaQuestInfo& info = *data.mutable_info();
  SetDay(*info.mutable_current_cycle_timing());
  info.set_total_levels(levels);
  info.set_total_participants(100);
  api::LavaQuestRun& run = *data.mutable_run();
  run.set_run_id(1);
  // Steps count from 0, so five won levels set the state to won but leave the step at 4.
  run.set_current_step(std::min(won, levels - 1));
  for (const int survivors : {100, 62, 37, 18, 7}) run.add_survivors_per_step(survivors);
  (*run.mutable_prize())["coins"] = 500;
  *info.mutable_prize() = run.prize();
  return data;
}

static api::StreakTournamentData Tournament(int won, const std::string& userId) {
  api::StreakTournamentData data;
  data.set_cycle_participation_count(1);
  SetDay(*data.mutable_current_cycle_info()->mutable_timing());
  data.mutable_current_cycle_info()->set_cycle_id(1);
  api::StreakTournamentRaceData& race = *data.mutable_race();
  race.set_cycle_id(1);
  race.set_progress(20 * won);
  race.set_current_multiplier_step(won);
  for (const int factor : {1, 2, 3, 5}) race.add_streak_multipliers(factor);
  for (int num = 1; num <= 4; ++num) {
    api::StreakTournamentMilestoneClientConfig& milestone = *race.add_milestones();
    milestone.set_milestone_num(num);
    // The milestones need 50, 100, 150 and 200 points. Two won levels give 40 points and reach
    // none, three give 60 and reach the first.
    milestone.set_required_progress(50 * num);
    (*milestone.mutable_rewards())["coins"] = 25 * num;
  }
  std::vector<std::pair<int, std::string>> players = {{race.progress(), userId}, {70, "Mia"}, {45, "Leo"}};
  // Pairs compare by points first, so the highest score leads. With two won levels the caller has
  // 40 points and is third, with three 60 and second, with four 80 and first.
  std::ranges::sort(players, std::greater());
  for (const auto& [points, id] : players) {
    api::PlayerData& player = *race.add_leaderboard();
    player.set_user_id(id);
    player.set_points(points);
    // The player is already in the list at this point, so the first one gets position 1.
    player.set_position_in_ranking(race.leaderboard_size());
  }
  return data;
}

StandInQuests::StandInQuests(std::shared_ptr<StandInServer> server) {
  server->On<api::LavaQuestSyncReq, api::LavaQuestSyncResp>("nakama.api.LavaQuest/LavaQuestSync",
                                                            [this](const auto&, auto&) {
                                                              api::LavaQuestSyncResp answer;
                                                              *answer.mutable_data() = Quest(won);
                                                              // The answer is complete here, so a callback that
                                                              // changes `won` affects only later requests.
                                                              if (synced) synced();
                                                              return answer;
                                                            });
  server->On<api::StreakTournamentSyncReq, api::StreakTournamentSyncResp>(
      "nakama.api.StreakTournament/StreakTournamentSync", [this](const auto&, auto& caller) {
        api::StreakTournamentSyncResp answer;
        *answer.mutable_data() = Tournament(won, caller.userId);
        return answer;
      });
}
