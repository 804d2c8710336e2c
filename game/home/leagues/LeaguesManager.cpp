#include "game/home/leagues/LeaguesManager.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "game/common/config/Config.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/leaderboard/DynamicLeaderboardController.h"
#include "game/home/leaderboard/SuccessView.h"
#include "game/home/leagues/LeagueRewardPanel.h"
#include "game/home/leagues/LeagueTab.h"
#include "game/home/leagues/RankUpPanel.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"

namespace game {
using Keys = PlayerPrefsKeys;
static constexpr const char *rewardPopup = GamePopupRequests::LeagueReward,
                            *rankUpPopup = GamePopupRequests::LeagueRankUp, *parent = GamePopupRequests::WinFlow;

// ---- league and rank ----

int LeaguesManager::GetCurrentLeagueIndex() const {
  return std::clamp(debugMode ? debugLeague : Preferences::GetInt(CurrentLeagueKey), 0, LEAGUES_COUNT());
}
int LeaguesManager::CheckLeagueIndex(int index) const {
  return index >= 0 && index <= LEAGUES_COUNT() ? index : GetCurrentLeagueIndex();
}
const League &LeaguesManager::GetLeagueData(int index) const {
  return (*leagues)[static_cast<std::size_t>(CheckLeagueIndex(index))];
}
std::string LeaguesManager::GetPlayersPercentage(int index, bool suffix) const {
  const std::string percentage = std::to_string(GetLeagueData(index).usersPercentage);
  return suffix ? LocalizationManager::GetString("LEAGUE_TOP", percentage) : percentage;
}
bool LeaguesManager::IsFinalLeague() const { return GetCurrentLeagueIndex() == LEAGUES_COUNT(); }
bool LeaguesManager::IsLeaguesMaxed() { return Preferences::GetInt(LeagueMaxedKey) != 0; }

void LeaguesManager::OnCreated() { isActivated_ = Config<KWZLeagueConfig>().Enabled; }
bool LeaguesManager::featureActivated() {
  const Ref<LeaguesManager> leagues = Instance();
  return leagues ? leagues->isActivated_ : Config<KWZLeagueConfig>().Enabled;
}
bool LeaguesManager::useProfilePicture() { return featureActivated() && Config<KWZLeagueConfig>().UseProfilePicture; }
int LeaguesManager::maxNameCharacters() { return Config<KWZLeagueConfig>().MaxNameCharacters; }

bool LeaguesManager::HasRank() { return Preferences::Has(CurrentRankKey); }
int LeaguesManager::GetCurrentRank() const {
  if (debugMode) return debugRank;
  return HasRank() ? Preferences::GetInt(CurrentRankKey) : GetStartRank();
}
void LeaguesManager::SetCurrentRank(int rank) {
  LogInfo("League {}: place {}", Preferences::GetInt(CurrentLeagueKey), rank);
  Preferences::Set(CurrentRankKey, rank);
}

// ---- promotion ----

void LeaguesManager::LeagueRankUp() {
  LevelBreak::Note(LevelBreak::Screen::Promotion);
  const int completed = GetCurrentLeagueIndex();
  Preferences::Set(Keys::LEAGUE_CHEST, completed);
  Preferences::Set(Keys::LEAGUE_CHEST_COINS_ONLY, IsFinalLeague() && IsLeaguesMaxed() ? 1 : 0);
  if (IsFinalLeague()) {
    Preferences::Set(LeagueMaxedKey, 1);
    SessionNumberOne = true;
    SetCurrentRank(1);
  } else {
    BeginLeague(completed + 1);
  }
  using Names = Constants::Tracking::League;
  VortelAnalyticsManager::Track(Names::c_LEAGUE_ID, {{Names::c_LEAGUE_NAME, GetLeagueData().leagueName}});
}

void LeaguesManager::BeginLeague(int league) {
  Preferences::Set(CurrentLeagueKey, league);
  Preferences::Delete(CurrentRankKey);
  Preferences::Set(LeagueMaxedKey, 0);
  LogInfo("League {}: reached", league);
}

// Promotes a player who has reached the top of the ladder, if an update has put another league above that.
void LeaguesManager::FollowLongerLadder() {
  const int league = GetCurrentLeagueIndex();
  if (IsLeaguesMaxed() && league < LEAGUES_COUNT()) BeginLeague(league + 1);
}

bool LeaguesManager::IsChestWaiting() { return Preferences::Has(Keys::LEAGUE_CHEST); }
bool LeaguesManager::HasChestOnlyCoins() { return Preferences::GetInt(Keys::LEAGUE_CHEST_COINS_ONLY) != 0; }
void LeaguesManager::TakeChest() {
  Preferences::Delete(Keys::LEAGUE_CHEST);
  Preferences::Delete(Keys::LEAGUE_CHEST_COINS_ONLY);
}

// ---- after a promotion ----

void LeaguesManager::OnStart() {
  FollowLongerLadder();
  if (!SceneLoader::IsGameplayPrewarming()) CompleteLevelPreparation();
}

void LeaguesManager::CompleteLevelPreparation() {
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (IsChestWaiting() && scenes && !scenes->IsForScreenOnly()) ShowRewardPanel();
}

// True if a win is shown and has reached its leaderboard. The chest of an earlier win may also open before that, while
// the player has not left the win panel yet.
static bool IsAfterWin() {
  const Ref<SuccessView> win = SuccessView::Instance();
  return win && win->IsAtLeaderboard();
}

static bool IsOpen(const Ref<Component> &panel) { return panel && panel->Object().IsActiveInScene(); }

// Opens the panel in its popup, or as placed in the scene.
template <class Panel>
static void Open(LeaguesManager &leagues, const char *popup, const Ref<Panel> &panel,
                 const std::function<void(Panel &)> &fill) {
  if (!panel || ScenePopupBindings::Knows(leagues, popup)) {
    ScenePopupBindings::Show<Panel>(leagues, popup, fill, {}, parent);
    return ScenePopupBindings::WhenItFails(leagues, popup, [&leagues] { leagues.GoOn(); });
  }
  panel->Object().SetActive(true);
  fill(*panel);
}
static void Close(const LeaguesManager &leagues, const char *popup, const Ref<Component> &panel) {
  if (!ScenePopupBindings::Hide(leagues, popup) && panel) panel->Object().SetActive(false);
}

void LeaguesManager::ShowRewardPanel() {
  const int before = IsLeaguesMaxed() ? LEAGUES_COUNT() : std::max(GetCurrentLeagueIndex() - 1, 0);
  const int completed = Preferences::GetInt(Keys::LEAGUE_CHEST, before);
  const Ref<DynamicLeaderboardController> board = DynamicLeaderboardController::Instance();
  if (!IsOpen(leagueRewardPanel) && IsAfterWin() && board) {
    Graphics::HoldPicture();  // until the next screen opens
    board->Hide();
  }
  Open<LeagueRewardPanel>(*this, rewardPopup, leagueRewardPanel, [this, completed](LeagueRewardPanel &panel) {
    Graphics::Dissolve(0.2f);
    panel.UpdateLeaguesRewardPanel(GetLeagueData(completed), HasChestOnlyCoins());
  });
}

static void TickForRankUp() { HapticController::Play(HapticPreset::Medium, HapticPreset::Selection); }

bool LeaguesManager::IsRankUpPlaced() const { return rankUpPanel && !ScenePopupBindings::Knows(*this, rankUpPopup); }

void LeaguesManager::ToggleRankUpPanel(bool active) {
  if (!active && IsRankUpPlaced() && !IsLeaguesMaxed()) TickForRankUp();
  if (!active && GetCurrentLeagueIndex() == 1) {
    Graphics::HoldPicture();
    Close(*this, rankUpPopup, rankUpPanel);
    return OnAutoOpenInfo.Raise();
  }
  // Leagues may have been disabled while the chest waited.
  const bool canClimb = featureActivated() && FeatureManager::Config().WorldLeaderboard;
  if (!active || IsLeaguesMaxed() || !canClimb) return GoOn();
  if (!IsOpen(rankUpPanel)) {
    Graphics::HoldPicture();
    Close(*this, rewardPopup, leagueRewardPanel);
  }
  Open<RankUpPanel>(*this, rankUpPopup, rankUpPanel, [this](RankUpPanel &panel) {
    Graphics::Dissolve(0.2f);
    TickForRankUp();
    panel.Show(GetLeagueData(GetCurrentLeagueIndex() - 1), GetLeagueData());
  });
}

void LeaguesManager::ToggleLeaguesInfoPanel(bool active) {
  if (IsRankUpPlaced()) rankUpPanel->Object().SetActive(false);  // both cover the same area
  active ? OpenLeagueTab() : CloseLeagueTab();
}
void LeaguesManager::CloseLeagueInfoPanel() {
  CloseLeagueTab();
  if (IsChestWaiting()) ShowRewardPanel();
}

void LeaguesManager::GoOn() {
  const Ref<DynamicLeaderboardController> board = DynamicLeaderboardController::Instance();
  const bool isAfterWin = board && IsAfterWin();  // the win's popups close together
  const std::pair<const char *, Ref<Component>> panels[] = {{rewardPopup, leagueRewardPanel},
                                                            {rankUpPopup, rankUpPanel}};
  for (const auto &[popup, panel] : panels) {
    if (!isAfterWin || !ScenePopupBindings::Knows(*this, popup)) Close(*this, popup, panel);
  }
  if (!isAfterWin) ScenePopupBindings::Hide(*this, LeagueTab::popup);
  if (board) board->OnNextClicked();  // after a win, SuccessView then leaves the leaderboard
}

}  // namespace game
