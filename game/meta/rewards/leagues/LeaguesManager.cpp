/*
 * Keeps the player's place on the ladder in the preferences and leads him through what follows a
 * completed league. LeagueRankUp stores the new place and a waiting chest, ShowRewardPanel opens
 * that chest, ToggleRankUpPanel presents the new league, and GoOn hands over to the leaderboard or
 * closes the popups. Since the chest is stored too, one that was not taken is offered again by
 * CompleteLevelPreparation. When a popup cannot be shown, the flow goes on without it.
 */
#include "game/meta/rewards/leagues/LeaguesManager.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "game/flow/SceneLoader.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/kits/Constants.h"
#include "game/kits/HapticController.h"
#include "game/meta/rewards/leagues/DynamicLeaderboardController.h"
#include "game/meta/rewards/leagues/LeagueRewardPanel.h"
#include "game/meta/rewards/leagues/RankUpPanel.h"
#include "game/ui/popups/ScenePopupBindings.h"

namespace game {
static constexpr const char *currentRank = "Morvik_Leagues_CurrentRank", *leagueMaxed = "Morvik_Leagues_Maxed",
                            *chestLeague = "Morvik_Leagues_Chest",  // of which league; none when there is no chest
                                *chestCoinsOnly = "Morvik_Leagues_ChestCoinsOnly";
static constexpr const char *rewardPopup = "league-reward", *rankUpPopup = "league-rank-up", *parent = "win-flow";

// ---- where the player is ----

int LeaguesManager::GetCurrentLeagueIndex() const {
  // A stored index beyond the ladder falls back to its end: 7 with five leagues gives 4. The
  // ladder must not be empty, or clamp has no valid range.
  return std::clamp(Preferences::GetInt(CurrentLeagueKey), 0, static_cast<int>(leagues->size()) - 1);
}
const League &LeaguesManager::GetLeagueData(int index) const {
  // An index outside the ladder stands for the current league.
  const bool isThere = index >= 0 && index < static_cast<int>(leagues->size());
  return (*leagues)[static_cast<std::size_t>(isThere ? index : GetCurrentLeagueIndex())];
}
bool LeaguesManager::IsFinalLeague() const { return GetCurrentLeagueIndex() + 1 == static_cast<int>(leagues->size()); }
bool LeaguesManager::IsLeaguesMaxed() { return Preferences::GetInt(leagueMaxed) != 0; }

int LeaguesManager::GetCurrentRank() const {
  return Preferences::Has(currentRank) ? Preferences::GetInt(currentRank) : GetStartRank();
}
void LeaguesManager::SetCurrentRank(int rank) { Preferences::Set(currentRank, rank); }

// ---- up ----

void LeaguesManager::LeagueRankUp() {
  const int completed = GetCurrentLeagueIndex();
  Preferences::Set(chestLeague, completed);
  // Worked out before leagueMaxed is set below: the first time the last league is completed this
  // stores 0, and from the second time on 1.
  Preferences::Set(chestCoinsOnly, IsFinalLeague() && IsLeaguesMaxed() ? 1 : 0);
  if (IsFinalLeague()) {
    Preferences::Set(leagueMaxed, 1);
    SessionNumberOne = true;
    SetCurrentRank(1);
  } else {
    Preferences::Set(CurrentLeagueKey, completed + 1);
    // Without a stored rank, GetCurrentRank gives the start rank, which is where he begins in the
    // new league.
    Preferences::Delete(currentRank);
  }
  const Ref<VortelAnalyticsManager> analytics = VortelAnalyticsManager::Instance();
  // Progress is stored by now, so without analytics only the event is lost.
  if (!analytics) return;
  using Names = Constants::Tracking::League;
  analytics->ClearAnalyticsDictionary();
  analytics->AddNewEvent(Names::c_LEAGUE_NAME, GetLeagueData().leagueName);
  analytics->SendCustomEvent(Names::c_LEAGUE_ID);
}

bool LeaguesManager::IsChestWaiting() { return Preferences::Has(chestLeague); }
bool LeaguesManager::HasChestOnlyCoins() { return Preferences::GetInt(chestCoinsOnly) != 0; }
void LeaguesManager::TakeChest() {
  Preferences::Delete(chestLeague);
  Preferences::Delete(chestCoinsOnly);
}

// ---- what follows ----

void LeaguesManager::OnStart() {
  if (!SceneLoader::IsGameplayPrewarming()) CompleteLevelPreparation();
}

void LeaguesManager::CompleteLevelPreparation() {
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (IsChestWaiting() && scenes && !scenes->IsForScreenOnly()) ShowRewardPanel();
}

bool LeaguesManager::IsAfterWin() const { return ScenePopupBindings::IsShowing(*this, parent); }

// One popup closes, and the next one opens in its place: the picture stays until then.
void LeaguesManager::Leave(const char *popup) {
  Graphics::HoldPicture();
  ScenePopupBindings::Hide(*this, popup);
}

void LeaguesManager::ShowRewardPanel() {
  if (!leagueRewardPanel && IsAfterWin()) Leave(DynamicLeaderboardController::popup);
  const auto opened = [this](LeagueRewardPanel &panel) {
    Graphics::Dissolve(0.2f);
    // LeagueRankUp may have moved the current league on, so the chest's own one is used. Both
    // values are read when the panel opens, so TakeChest must not come earlier.
    panel.UpdateLeaguesRewardPanel(GetLeagueData(Preferences::GetInt(chestLeague)), HasChestOnlyCoins());
  };
  if (!ScenePopupBindings::Show<LeagueRewardPanel>(*this, rewardPopup, opened, {}, parent)) GoOn();
}

void LeaguesManager::ToggleRankUpPanel(bool active) {
  // Index 1 after a win means the first promotion. LeagueTab then shows the ladder and calls
  // OnNextClicked itself, so GoOn must not run as well.
  if (!active && GetCurrentLeagueIndex() == 1 && IsAfterWin()) {
    Leave(rankUpPopup);
    return OnAutoOpenInfo.Raise();
  }
  // With the ladder completed there is no higher league to present.
  if (!active || IsLeaguesMaxed()) return GoOn();
  if (!rankUpPanel) Leave(rewardPopup);
  const auto opened = [this](RankUpPanel &panel) {
    Graphics::Dissolve(0.2f);
    HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
    panel.Show(GetLeagueData(GetCurrentLeagueIndex() - 1), GetLeagueData());
  };
  if (!ScenePopupBindings::Show<RankUpPanel>(*this, rankUpPopup, opened, {}, parent)) GoOn();
}

void LeaguesManager::GoOn() {
  // Outside the win flow no next step is waiting, so closing the popups is enough.
  if (!IsAfterWin()) {
    for (const char *popup : {rewardPopup, rankUpPopup}) ScenePopupBindings::Hide(*this, popup);
    return;
  }
  if (const auto board = DynamicLeaderboardController::Instance()) board->OnNextClicked();
}

}  // namespace game
