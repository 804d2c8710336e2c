/*
 * Picks the one chest or prize that may be shown next, blocks the map for it and hands it to
 * TrophiesRoadManager. Timers and closed popups lead to ShowChest, which sets presentingLevel_;
 * after that OnChestUsed stores the answer and OnChestReleased frees the map, in this order. The
 * highest opened level and the waiting level are kept in Preferences, while the put-off and closed
 * levels last only as long as this object. The prize of a word hunt takes a shorter path with its
 * own flag, and neither path starts while the other is presenting.
 */
#include "game/home/mapchests/ChestRoadManager.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/mapchests/ChestPositions.h"
#include "game/home/mapchests/TrophiesRoadManager.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {
constexpr const char* FIRST_COIN_CHEST = PlayerPrefsKeys::SAGAMAP_FIRST_COIN_CHEST;
constexpr const char* DECLINED_CHEST = PlayerPrefsKeys::SAGAMAP_DECLINED_CHEST;
// The first level whose chest was offered, and neither taken nor declined yet. All later chests wait behind this one.
constexpr const char* WAITING_CHEST = "SagaMapWaitingChest";

static int HighestOpened() { return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_OPENNED_CHEST, 0); }

static int NewestLevel() { return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0); }

// A stored level counts only while it is above the highest opened one, so an entry that was
// answered meanwhile reads as -1.
static int WaitingLevel() {
  const int level = Preferences::GetInt(WAITING_CHEST, -1);
  return level > HighestOpened() ? level : -1;
}

// ---- content of chests ----

bool ChestRoadManager::HasSkinToGive() {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  return skins && !skins->GetLockedSkinDataByType(ESkinType::TROPHYROAD).empty();
}
bool ChestRoadManager::IsFirstChest() { return HighestOpened() == 0; }
bool ChestRoadManager::IsFree(int levelIndex) {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  if (!flow || !flow->sagaMapView || !IsFirstChest() || !HasSkinToGive()) return false;
  // With spacing 5 and newest level 12, the search starts at max(8, 5) = 8. For the chest at 14 it
  // meets the chest at 9 and returns false; for the chest at 9 it finds none and returns true.
  const int spacing = flow->sagaMapView->levelCountBetweenChest;
  // If the player can still open an earlier chest, that chest is the free one.
  for (int level = std::max(NewestLevel() - spacing + 1, spacing); level < levelIndex; ++level) {
    if (ChestPositions::IsChestPosition(level, spacing)) return false;
  }
  return true;
}
bool ChestRoadManager::IsDeclinedChest(int levelIndex) { return Preferences::GetInt(DECLINED_CHEST, -1) == levelIndex; }
bool ChestRoadManager::IsCoinChest(int levelIndex, bool claimed) {
  // From the first coin chest on, all chests keep their coins, even if new balls are added later.
  // Before that level, a claimed chest must have held a ball, and an unclaimed one depends on
  // whether a ball is left.
  const int first = Preferences::GetInt(FIRST_COIN_CHEST, -1);
  if (first >= 0 && levelIndex >= first) return true;
  return !claimed && !HasSkinToGive();
}

// ---- on the map ----

void ChestRoadManager::OnStart() {
  if (clickBlocker) clickBlocker->SetActive(false);
  // A chest left over from an earlier run is treated as just closed, so IsPutOff holds it back
  // until it is free or a video is ready.
  closedLevel_ = WaitingLevel();
  const Ref<SceneLoader> flow = Expected<SceneLoader>();
  if (!flow) return;
  flow->OnSagaMapActiveChanged.Add(this, &ChestRoadManager::OnSagaMapActiveChanged);
  flow->sagaMapShowed.Add(this, [this] {
    if (DueLevel() < 0) TryShowEventChest();  // if a chest waits, the prize follows it
  });
  if (const auto world = Expected<IWorldMap>()) {
    world->OnAnimationComplete.Add(
        this, [this] { waiting_ = CallAfter(this, RealSeconds(0.5), [this] { TryShowAtHome(); }); });
  }
}

// Called while the ball moves to the newest level. If a chest waits, blocks the map until the chest is shown.
void ChestRoadManager::OnSagaMapActiveChanged(bool active) {
  constexpr double longestWay = 3, shortWay = 1;
  // A timer from the previous visit must not fire into this one.
  waiting_.Stop();
  putOffLevel_ = -1;
  if (IsPresenting()) return;
  // Must run before DueLevel is read below, because it can put the due chest off.
  if (active) PutOffAfterLongBreak();
  const int due = active ? DueLevel() : -1;
  BlockMap(due >= 0);
  if (due >= 0) {  // at the newest level, the landing ball opens the chest itself
    // For the newest level the timer is only a fallback, three seconds long. If the ball has
    // opened the chest by then, ShowChest returns early because a chest is being presented.
    waiting_ = CallAfter(this, RealSeconds(due == NewestLevel() ? longestWay : shortWay), [this] {
      TryShowPendingChest();
      TryShowEventChest();
    });
  } else if (active) {  // after the program start, popups are ready a little later than the map
    waiting_ = CallAfter(this, RealSeconds(1), [this] { TryShowEventChest(); });
  }
}

// If LevelBreak has no room, the due chest is stored as waiting, so it is not lost when the newest
// level moves on. Setting putOffLevel_ makes DueLevel return -1 for the rest of this visit.
void ChestRoadManager::PutOffAfterLongBreak() {
  const int due = DueLevel(), waited = WaitingLevel() == due ? 1 : 0;
  if (due < 0 || LevelBreak::HasRoomFor(LevelBreak::Screen::Chest, waited)) return;
  Preferences::Set(WAITING_CHEST, due);
  putOffLevel_ = due;
}

// A level is held back for one of two reasons: it was put off explicitly, or it was the last one
// closed and nothing could open it now. The second reason ends by itself when a video becomes
// ready.
bool ChestRoadManager::IsPutOff(int level) const {
  if (level == putOffLevel_) return true;
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  return level == closedLevel_ && !IsFree(level) && !(ads && ads->IsVideoReady());
}

// True for levels with chests on the map. Later levels fill countries, which have their own gifts.
static bool IsOnMap(int level) {
  return !IWorldMap::IsReached() || level < Config<VortelWorldMapConfig>().worldMapUnlockLevel;
}

// The first chest that is not answered yet, for example after a broken video, or the chest of the newest level.
int ChestRoadManager::DueLevel() {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  if (!flow || !flow->sagaMapView || !TrophiesRoadManager::Instance()) return -1;
  const SagaMapView& map = *flow->sagaMapView;
  // A waiting chest goes before the newest one: with spacing 5, newest level 9 and level 4
  // waiting, the result is 4. Level 9 gets its turn when OnChestUsed has moved the waiting level
  // on.
  const int newest = NewestLevel(), waiting = WaitingLevel(), spacing = map.levelCountBetweenChest;
  const bool hasChest = ChestPositions::IsChestPosition(newest, spacing);
  const bool isNew = ChestPositions::ShouldShowChest(newest, true, hasChest, spacing, map.ChestPreviewRange());
  const int level = waiting >= 0 ? waiting : isNew ? newest : -1;
  const Ref<ChestRoadManager> road = Instance();
  // Without an instance of this manager nothing can be put off, so the other checks decide alone.
  if (level < 0 || !IsOnMap(level) || HighestOpened() >= level || (road && road->IsPutOff(level))) return -1;
  return level;
}

bool ChestRoadManager::IsAnyDue() { return DueLevel() >= 0 || SeasonalWordHunt::HasPendingPrize(); }

void ChestRoadManager::TryShowPendingChest() {
  if (const int level = DueLevel(); level >= 0) ShowChest(level);
  // ShowChest can return without showing anything. The map was blocked in advance by
  // OnSagaMapActiveChanged and would stay blocked without this.
  if (!IsPresenting()) BlockMap(false);
}

void ChestRoadManager::TryShowAtHome() {
  // If this shows a chest, the call below does nothing, because IsPresenting is then true.
  if (DueLevel() >= 0 && IsPlayerAtHome() && LevelBreak::HasRoomFor(LevelBreak::Screen::Chest)) ShowChest(DueLevel());
  TryShowEventChest();
}

// ---- a level's chest ----

void ChestRoadManager::ShowChest(int levelIndex) {
  const Ref<TrophiesRoadManager> road = TrophiesRoadManager::Instance();
  // A caller may name a later level; the earlier waiting chest still comes first.
  if (const int waiting = WaitingLevel(); waiting >= 0) levelIndex = std::min(levelIndex, waiting);
  if (!road || !IsOnMap(levelIndex)) return;
  if (IsPresenting() || IsPutOff(levelIndex) || HighestOpened() >= levelIndex) return;
  // Set before the popup is requested: OnChestUsed and OnChestReleased ignore calls while this is
  // -1.
  presentingLevel_ = levelIndex;
  // Stored before the player answers, so a chest that is interrupted comes back later.
  Preferences::Set(WAITING_CHEST, levelIndex);
  // Written once, at the first chest offered with no ball left. IsCoinChest uses it as the border
  // between ball chests and coin chests.
  if (!HasSkinToGive() && Preferences::GetInt(FIRST_COIN_CHEST, -1) < 0) Preferences::Set(FIRST_COIN_CHEST, levelIndex);
  BlockMap(true);
  const std::shared_ptr<PopupHandle> request = road->ShowChestPopup();
  if (!request) {
    // A null request has two meanings. If the panel is shown in the scene, its closing calls
    // OnChestReleased later; otherwise nothing was shown and the map must be freed now.
    if (!road->IsShownInScene()) OnChestReleased();
    return;
  }
  LevelBreak::Note(LevelBreak::Screen::Chest);
  request->Completed.Add(this, [this](PopupHandle& ended) {
    // Must come first: until presentingLevel_ is reset, the next chest or prize would be refused.
    // Only a popup that ended as Closed leads on to another one.
    OnChestReleased();
    if (ended.Completion != PopupCompletion::Closed) return;
    if (IsPlayerAtHome()) TryShowPendingChest();
    TryShowEventChest();
  });
}

void ChestRoadManager::OnChestUsed(bool declined) {
  if (presentingLevel_ < 0) return;
  // The stored level only rises. A declined chest raises it too, so DECLINED_CHEST is needed to
  // tell it from an opened one.
  if (HighestOpened() < presentingLevel_) {
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_OPENNED_CHEST, presentingLevel_);
  }
  if (declined) Preferences::Set(DECLINED_CHEST, presentingLevel_);
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  // With spacing 5, answering level 4 at newest level 12 makes level 9 wait; at newest level 7
  // nothing waits. Without a map view, the result is the answered level itself, which WaitingLevel
  // ignores.
  const int next = presentingLevel_ + (flow && flow->sagaMapView ? flow->sagaMapView->levelCountBetweenChest : 0);
  Preferences::Set(WAITING_CHEST, next <= NewestLevel() ? next : -1);
}

void ChestRoadManager::OnChestReleased() {
  // Makes a second call harmless, as the first one resets presentingLevel_.
  if (presentingLevel_ < 0) return;
  closedLevel_ = std::exchange(presentingLevel_, -1);
  const bool isOpened = HighestOpened() >= closedLevel_ && !IsDeclinedChest(closedLevel_);
  // After an opened chest, the next waiting one may follow at once. After a closed or declined
  // chest, the waiting one is put off, so the player is not asked again immediately.
  putOffLevel_ = isOpened ? -1 : WaitingLevel();
  BlockMap(false);
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  if (flow && flow->sagaMapView) flow->sagaMapView->RefreshLevelObjects(false);
  TellOtherNews();
}

// Announces the second mode if it is new. After an opened chest, the navigation bar may put this off.
void ChestRoadManager::TellOtherNews() {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  if (bar && flow && !flow->IsAway() && NavBarManager::IsMasterNew()) bar->ShowMasterButton();
}

void ChestRoadManager::OnChromeRewarded() {
  TrophiesRoadManager::IsFreeChest = true;
  // Both reasons of IsPutOff are cleared, so a chest that was closed before can be shown again now
  // that it is free.
  putOffLevel_ = closedLevel_ = -1;
  TryShowPendingChest();
}

// ---- the word hunt's prize ----

bool ChestRoadManager::IsPlayerAtHome() {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  const auto world = IWorldMap::Instance();
  return flow && !flow->IsAway() && (!IWorldMap::IsReached() || !world || world->IsHomeVisible());
}

// The last word may be completed in a level: the prize waits until the player is at home.
void ChestRoadManager::TryShowEventChest() {
  const Ref<TrophiesRoadManager> road = TrophiesRoadManager::Instance();
  if (!road || IsPresenting() || !SeasonalWordHunt::HasPendingPrize() || !IsPlayerAtHome()) return;
  // Set before the popup is requested, so that OnEventChestReleased has a flag to clear on success
  // and on failure alike.
  presentingEventChest_ = true;
  LevelBreak::Note(LevelBreak::Screen::Chest);
  BlockMap(true);
  // The popup can outlive this manager, so the callback checks the reference before it uses it.
  const auto finished = [self = Ref<ChestRoadManager>(*this)] {
    if (self) self->OnEventChestReleased();
  };
  if (!road->ShowEventChestPopup(finished)) OnEventChestReleased();
}

void ChestRoadManager::OnEventChestReleased() {
  // Only the first call for a prize frees the map; further calls find the flag already cleared.
  if (!std::exchange(presentingEventChest_, false)) return;
  BlockMap(false);
  TellOtherNews();
}

void ChestRoadManager::SetPlayButtonVisibility(bool shown) {
  if (playButton) playButton->SetActive(shown);
  if (clickBlocker) clickBlocker->SetActive(!shown);
}

void ChestRoadManager::BlockMap(bool blocked) {
  SetPlayButtonVisibility(!blocked);
  if (blocked) {
    NavBarManager::BlockNavBarVisibility(this);
  } else {
    NavBarManager::UnblockNavBarVisibility(this, true);
  }
}

}  // namespace game
