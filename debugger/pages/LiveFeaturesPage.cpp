#include "debugger/pages/LiveFeaturesPage.h"

#include "debugger/Screen.h"
#include "debugger/pages/OffersSection.h"
#include "debugger/pages/Prepared.h"
#include "debugger/pages/SyncButton.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/liveops/battlepass/BattlePassModule.h"
#include "server/liveops/dailyrewards/DailyRewardsModule.h"
#include "server/liveops/gifts/IGiftsService.h"
#include "server/liveops/lavaquest/LavaQuestModule.h"
#include "server/liveops/streaktournament/StreakTournamentImpressionPayloadBuilder.h"
#include "server/liveops/streaktournament/StreakTournamentModule.h"
#include "server/offers/remoteconfig/RemoteConfigModule.h"

namespace debugger {
using Services = sdk::MorvikTevlaServices;

static std::string Amounts(const std::map<std::string, int>& amounts) {
  std::string text;
  for (const auto& [item, amount] : amounts) {
    text += (text.empty() ? "" : ", ") + std::to_string(amount) + " " + item;
  }
  return text.empty() ? "nothing" : text;
}

static void AddSeason(Screen& screen, const std::shared_ptr<server::IBattlePassService>& season) {
  screen.Label("Season", Prepared<server::BattlePassModule>());
  const auto containers = season->Containers();
  const auto active = containers.find(season->ActiveContainerId());
  const auto data = active != containers.end() ? active->second->CurrentData() : nullptr;
  if (!data) return;
  screen.Label("Balance", Amounts(data->Balance));
  for (const auto& [id, track] : data->Tracks) {
    const std::string step = std::to_string(data->HighestSatisfiedStep(id) + 1);
    const std::string reached = step + " of " + std::to_string(track.Milestones.size());
    screen.Label(id, track.Locked ? "locked" : reached);
  }
  AddSyncButton(screen, "Sync the season", [season] { return season->SyncAsync(); });
}

static void AddDailyRewards(Screen& screen, const std::shared_ptr<server::IDailyRewardsService>& rewards) {
  screen.Label("Daily rewards", Prepared<server::DailyRewardsModule>());
  for (const auto& [id, container] : rewards->Containers()) {
    const auto data = container->CurrentData();
    if (!data) continue;
    screen.Label("Streak", data->Streak ? std::to_string(data->Streak->StreakLength) : "none");
    for (const server::DailyRewardTrack& track : data->Tracks) {
      for (const server::DailyRewardTrackGoal& goal : track.Steps) {
        screen.Label(track.TrackId + " " + std::to_string(goal.StepNum),
                     base::NameOf(goal.Status) + ", " + Amounts(goal.Rewards));
      }
    }
  }
  AddSyncButton(screen, "Sync the daily rewards", [rewards] { return rewards->SyncAllAsync(); });
}

static void AddQuest(Screen& screen, const std::shared_ptr<server::ILavaQuestService>& quest) {
  screen.Label("Lava quest", Prepared<server::LavaQuestModule>());
  for (const auto& [id, container] : quest->Containers()) {
    const auto data = container->CurrentData();
    if (!data || !data->Run) continue;
    const server::LavaQuestRun& run = *data->Run;
    const std::string levels = data->Info ? " of " + std::to_string(data->Info->TotalLevels) : "";
    screen.Label("Run " + std::to_string(run.RunId), base::NameOf(run.State));
    screen.Label("Step", std::to_string(run.CurrentStep + 1) + levels);
    screen.Label("Survivors", std::to_string(run.CurrentSurvivors));
    screen.Label("Prize", Amounts(run.Prize));
  }
  AddSyncButton(screen, "Sync the lava quest", [quest] { return quest->SyncAllAsync(); });
}

static void AddTournament(Screen& screen, const std::shared_ptr<server::IStreakTournamentService>& tournament) {
  screen.Label("Streak tournament", Prepared<server::StreakTournamentModule>());
  for (const auto& [id, container] : tournament->Containers()) {
    const auto data = container->CurrentData();
    if (!data || !data->Race) continue;
    const server::StreakTournamentRaceData& race = *data->Race;
    screen.Label("Race " + std::to_string(race.CycleId), base::NameOf(data->Status));
    const int factor =
        server::StreakTournamentImpressionPayloadBuilder::GetMultiplierValue(&race, race.CurrentMultiplierStep);
    screen.Label("Points", std::to_string(race.Progress) + ", next points times " + std::to_string(factor));
    for (const server::StreakTournamentMilestone& milestone : race.Milestones) {
      const bool isReached = milestone.RequiredProgress <= race.Progress;
      screen.Label("At " + std::to_string(milestone.RequiredProgress) + (isReached ? ", reached" : ""),
                   Amounts(milestone.Rewards));
    }
    for (const server::PlayerData& player : race.Leaderboard) {
      screen.Label(std::to_string(player.PositionInRanking) + ". " +
                       TextBlock::Plain(player.DisplayName.empty() ? player.Id.substr(0, 8) : player.DisplayName),
                   std::to_string(player.Points));
    }
  }
  AddSyncButton(screen, "Sync the tournament", [tournament] { return tournament->SyncAllAsync(); });
}

static void AddSettings(Screen& screen, const std::shared_ptr<server::IRemoteConfigService>& settings) {
  const auto configs = settings->Configs();
  screen.Label("Settings", std::to_string(configs->size()));
  for (const auto& [key, config] : *configs) {
    screen.Label(key, [settings, key] {  // the server may change it at any time
      const auto now = settings->Configs();
      return now->contains(key) ? now->at(key).Json.substr(0, 60) : "none";
    });
  }
  AddSyncButton(screen, "Refresh the settings", [settings] { return settings->RefreshAsync(); });
}

static base::SharedTask<> AskForGifts(std::shared_ptr<std::string> answer) {
  const auto service = Services::TryGet<server::IGiftsService>();
  if (!service) co_return;
  *answer = "asking";
  const auto pending = co_await service->GetPendingGiftsAsync();  // continues on the main thread
  *answer = pending.IsFailure() ? pending.GetError().Message() : pending.Value().empty() ? "none" : "";
  for (const server::Gift& gift : pending.Value()) {
    *answer += (answer->empty() ? "" : "\n") + gift.Message + " " + Amounts(gift.Items);
  }
}

void LiveFeaturesPage::SetupScreen(Screen& screen) {
  const auto season = Services::TryGet<server::IBattlePassService>();
  const auto rewards = Services::TryGet<server::IDailyRewardsService>();
  const auto quest = server::LavaQuestModule::TryGetApi();
  const auto tournament = server::StreakTournamentModule::TryGetApi();
  const auto settings = server::RemoteConfigModule::TryGetApi();
  if (!season && !rewards && !quest && !tournament && !settings) {
    screen.Label("The game plays without a server.");
    return;
  }
  if (season) AddSeason(screen, season);
  screen.Separator(24);
  if (rewards) AddDailyRewards(screen, rewards);
  screen.Separator(24);
  if (quest) AddQuest(screen, quest);
  screen.Separator(24);
  if (tournament) AddTournament(screen, tournament);
  screen.Separator(24);
  AddOffers(screen);
  screen.Separator(24);
  const auto gifts = std::make_shared<std::string>("not asked");
  screen.Label("Gifts", [gifts] { return *gifts; });
  screen.Button("Ask for gifts", [gifts] { sdk::Forget(AskForGifts(gifts)); });
  screen.Separator(24);
  if (settings) AddSettings(screen, settings);
}

}  // namespace debugger
