#include "debugger/pages/LiveFeaturesPage.h"

#include "debugger/Screen.h"
#include "debugger/pages/OffersSection.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/INakamaApiService.h"
#include "server/liveops/battlepass/BattlePassModule.h"
#include "server/liveops/dailyrewards/DailyRewardsModule.h"
#include "server/liveops/gifts/IGiftsService.h"

namespace debugger {
using Services = sdk::MorvikTevlaServices;

template <class Module>
static std::string Prepared() {
  const auto api = Services::TryGet<server::INakamaApiService>();
  const auto result = api ? Module::ResultFor(api->UserId()) : std::nullopt;
  return result ? base::NameOf(result->Status) : "not yet";
}

static std::string Amounts(const std::map<std::string, int>& amounts) {
  std::string text;
  for (const auto& [item, amount] : amounts) {
    text += (text.empty() ? "" : ", ") + std::to_string(amount) + " " + item;
  }
  return text.empty() ? "nothing" : text;
}

static void AddSeason(Screen& screen, server::IBattlePassService& season) {
  screen.Label("Season", Prepared<server::BattlePassModule>());
  const auto containers = season.Containers();
  const auto active = containers.find(season.ActiveContainerId());
  const auto data = active != containers.end() ? active->second->CurrentData() : nullptr;
  if (!data) return;
  screen.Label("Balance", Amounts(data->Balance));
  for (const auto& [id, track] : data->Tracks) {
    const std::string step = std::to_string(data->HighestSatisfiedStep(id) + 1);
    const std::string reached = step + " of " + std::to_string(track.Milestones.size());
    screen.Label(id, track.Locked ? "locked" : reached);
  }
  screen.Button("Sync the season", [] {
    if (const auto service = Services::TryGet<server::IBattlePassService>()) sdk::Forget(service->SyncAsync());
  });
}

static void AddDailyRewards(Screen& screen, server::IDailyRewardsService& rewards) {
  screen.Label("Daily rewards", Prepared<server::DailyRewardsModule>());
  for (const auto& [id, container] : rewards.Containers()) {
    const auto data = container->CurrentData();
    if (!data) continue;
    screen.Label("Streak", std::to_string(data->Streak.StreakLength));
    for (const server::DailyRewardTrack& track : data->Tracks) {
      for (const server::DailyRewardTrackGoal& goal : track.Steps) {
        screen.Label(track.TrackId + " " + std::to_string(goal.StepNum),
                     base::NameOf(goal.Status) + ", " + Amounts(goal.Rewards));
      }
    }
  }
  screen.Button("Sync the daily rewards", [] {
    if (const auto service = Services::TryGet<server::IDailyRewardsService>()) sdk::Forget(service->SyncAllAsync());
  });
}

static base::SharedTask<> AskForGifts(std::shared_ptr<std::string> answer) {
  const auto service = Services::TryGet<server::IGiftsService>();
  if (!service) co_return;
  *answer = "asking";
  const auto pending = co_await service->GetPendingGiftsAsync();  // goes on on the main thread
  *answer = pending.IsFailure() ? pending.GetError().Message() : pending.Value().empty() ? "none" : "";
  for (const server::Gift& gift : pending.Value()) *answer += gift.Message + " " + Amounts(gift.Items) + "\n";
}

void LiveFeaturesPage::SetupScreen(Screen& screen) {
  const auto season = Services::TryGet<server::IBattlePassService>();
  const auto rewards = Services::TryGet<server::IDailyRewardsService>();
  if (!season && !rewards) {
    screen.Label("The game plays without a server.");
    return;
  }
  if (season) AddSeason(screen, *season);
  screen.Separator(24);
  if (rewards) AddDailyRewards(screen, *rewards);
  screen.Separator(24);
  AddOffers(screen);
  screen.Separator(24);
  const auto gifts = std::make_shared<std::string>("not asked");
  screen.Label("Gifts", [gifts] { return *gifts; });
  screen.Button("Ask for gifts", [gifts] { sdk::Forget(AskForGifts(gifts)); });
}

}  // namespace debugger
