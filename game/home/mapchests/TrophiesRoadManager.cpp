/*
 * Runs the chest panel from offer to reward. Present shows it as a popup, or ShowInScene uses the
 * panel in the scene; DoChestOpening or DoEventChestOpening then fills in the offer. ClaimChest
 * and DeclineChest take the answer, and a claim reaches GiveReward directly if the chest is free,
 * or after a watched video. The flags of one offer are shared by these methods and cleared by
 * ReleaseChestPopup, so anything that needs them must run before the panel closes.
 */
#include "game/home/mapchests/TrophiesRoadManager.h"

#include <cmath>
#include <utility>

#include "base/Random.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/Table.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/home/mapchests/TrophyChestPanel.h"
#include "game/home/sagamap/SagaMapPlayerAvatar.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"
#include "game/save/CurrencyManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

RECORD_FIELDS(TrophyRoadRules, m_CoinChestReward, m_SkinClaimCoinGain)

namespace {
struct RewardsTable {
  TrophyRoadRules trophyRoad;
  static const Record& Fields();
};
RECORD_FIELDS(RewardsTable, trophyRoad)

void TrackSkin(const char* name, const char* event, const char* action, const SkinData& skin,
               sdk::Properties values = {}) {
  values["event_category"] = "METAUSAGE";
  values["event_name"] = event;
  values["SkinID"] = skin.m_ID;
  values["SkinName"] = skin.m_SkinName;
  values["Action"] = action;
  values["ActionFrom"] = "WINVIEW";
  VortelAnalyticsManager::Track(name, values);
}

// Draws from the configured range and rounds to tens: 37 becomes lrint(3.7) * 10 = 40. A range
// with fewer than two values gives no coins.
int CoinsWithSkin() {
  const std::vector<float>& range = TrophyRoadRules::Get().m_SkinClaimCoinGain;
  if (range.size() < 2) return 0;
  const float coins = Random::Shared().Between(range[0], range[1]);
  return static_cast<int>(std::lrint(coins / 10)) * 10;
}

SkinData* DrawSkin() {
  const Ref<SkinDatabase> database = SkinDatabase::Instance();
  return database ? GetRandomValue(database->GetLockedSkinDataByType(ESkinType::TROPHYROAD)) : nullptr;
}
}  // namespace

const TrophyRoadRules& TrophyRoadRules::Get() {
  // The table is read at the first call, and later calls return the same rules.
  static const TrophyRoadRules& rules = ReadTable<RewardsTable>("tables/rewards.json").trophyRoad;
  return rules;
}

// ---- showing and closing the popup ----

std::shared_ptr<PopupHandle> TrophiesRoadManager::Present(void (TrophiesRoadManager::*offer)()) {
  if (ScenePopupBindings::IsShowing(*this, popup)) return nullptr;
  // State left by an earlier offer is cleared before the new offer sets its own flags; the other
  // order would wipe them.
  const auto opened = [this, offer] {
    ReleaseChestPopup();
    (this->*offer)();
  };
  ScenePopupBindings::Show(*this, popup, opened, [this](PopupCompletion) { ReleaseChestPopup(); });
  const std::shared_ptr<PopupHandle> request = ScenePopupBindings::HandleFor(*this, popup);
  if (!request || request->IsCompleted()) return nullptr;
  const Ref<PopupManager> popups = PopupManager::Instance();
  popups->SetPriority(request, 1);  // opens before popups that only greet the player
  popups->PresentImmediately(request);
  // A request that has already ended is reported as null, so that callers don't wait for its
  // completion.
  return request->IsCompleted() ? nullptr : request;
}
std::shared_ptr<PopupHandle> TrophiesRoadManager::ShowChestPopup() {
  // The popup is used if the bindings know it or there is no panel. Otherwise the panel in the
  // scene is shown and null is returned, which ChestRoadManager tells from a failure through
  // IsShownInScene.
  if (!panel || ScenePopupBindings::Knows(*this, popup)) return Present(&TrophiesRoadManager::DoChestOpening);
  ShowInScene();
  return nullptr;
}
std::shared_ptr<PopupHandle> TrophiesRoadManager::ShowEventChestPopup(const std::function<void()>& finished) {
  const std::shared_ptr<PopupHandle> request = Present(&TrophiesRoadManager::DoEventChestOpening);
  // `finished` is attached only to a live request. On null, the caller has to clean up itself.
  if (request && finished) request->Completed.Add([finished](PopupHandle&) { finished(); });
  return request;
}

void TrophiesRoadManager::ShowInScene() {
  if (IsShownInScene()) return;
  ReleaseChestPopup();
  panel->Object().SetActive(true);
  DoChestOpening();
}
bool TrophiesRoadManager::IsShownInScene() const {
  return panel && panel->Object().IsActive() && !ScenePopupBindings::Knows(*this, popup);
}

void TrophiesRoadManager::DoChestOpening() {
  const bool hasSkin = ChestRoadManager::HasSkinToGive();
  // The exchange stands first, so a granted free chest is used up by this offer even if the
  // player's first chest would be free anyway.
  isFirstChestFree_ = std::exchange(*IsFreeChest, false) || (hasSkin && ChestRoadManager::IsFirstChest());
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  panel->ShowOffer({.hasSkin = hasSkin,
                    .coins = TrophyRoadRules::Get().m_CoinChestReward,
                    .isFree = isFirstChestFree_,
                    .canWatch = ads && ads->IsVideoReady()});
}

void TrophiesRoadManager::DoEventChestOpening() {
  isEventChest_ = true;
  // Only looks at the prize; ClaimEventChest takes it. Without a prize the offer shows no ball and
  // 0 coins.
  const std::optional<SeasonalWordHunt::Prize> prize = SeasonalWordHunt::TryGetPendingPrize();
  panel->ShowOffer(
      {.hasSkin = prize && prize->skin != 0, .coins = prize ? prize->coins : 0, .isFree = true, .isEvent = true});
}

void TrophiesRoadManager::ReleaseChestPopup() {
  // Ends the current presentation, to which the callbacks wrapped by presentation_.Only belong,
  // before its flags and pointers are cleared.
  presentation_.Next();
  ReleaseWinPresentation();
  isEventChest_ = isFirstChestFree_ = wantsChest_ = isAnswered_ = false;
  lastUnlockedSkin_ = nullptr;
  unlockSkinLater_ = nullptr;
}

void TrophiesRoadManager::ReleaseWinPresentation() { std::exchange(pointerStep, {}).Stop(); }

void TrophiesRoadManager::CloseTrophyRoadPanel() {
  // If the popup was hidden, its completion handler informs ChestRoadManager. The panel in the
  // scene has no such handler, so the lines below do this directly.
  if (ScenePopupBindings::Hide(*this, popup) || !IsShownInScene()) return;
  panel->Object().SetActive(false);
  ReleaseChestPopup();
  if (const Ref<ChestRoadManager> road = Expected<ChestRoadManager>()) road->OnChestReleased();
}

void TrophiesRoadManager::SuspendForLevelTransition() {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  if (flow && !flow->IsInLevel()) return;  // the level is only preloaded behind the map with the chest
  CloseTrophyRoadPanel();
}

// ---- the player's answer ----

void TrophiesRoadManager::ClaimChest() {
  // Set by GiveReward, ClaimEventChest and DeclineChest, so a second tap cannot claim twice. It
  // stays false while a video is pending, because the player may still return to the offer.
  if (isAnswered_) return;
  panel->HideOffer();
  if (isEventChest_) return ClaimEventChest();
  if (isFirstChestFree_) return GiveReward();
  // Remembers that the player wanted the chest. DoChestOpening leaves it set, so closing the offer
  // after a failed video does not count as declining.
  wantsChest_ = true;
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads || !ads->IsVideoReady()) return DoChestOpening();  // shows the offer again, which waits for a video
  const auto answered = [this](bool watched) {
    // An unfinished video brings the same offer back, and the chest remains unanswered.
    if (!watched) return DoChestOpening();
    sdk::MorvikTevla::TrackCustomEventWithContext(Constants::ABTests::TrophyRoad::c_TROPHY_ROAD_TRACKING_ID);
    GiveReward();
  };
  ads->ShowVideo(presentation_.Only(answered), "ChestRV");
}

void TrophiesRoadManager::DeclineChest() {
  if (std::exchange(isAnswered_, true)) return;
  // Without a video, the player had no choice. The chest stays closed on the map.
  if (wantsChest_ || !panel->IsRefusalMeant()) return CloseTrophyRoadPanel();
  // Must come before closing: OnChestReleased resets the presented level, and OnChestUsed would
  // then store nothing.
  if (const Ref<ChestRoadManager> road = Expected<ChestRoadManager>()) road->OnChestUsed(true);
  VortelAnalyticsManager::Track("NoThanksChest", {{"event_category", "UIINTERACTION"},
                                                  {"event_name", "Tap"},
                                                  {"ButtonLabel", "NoThanks"},
                                                  {"ActionFrom", "WINVIEW"}});
  CloseTrophyRoadPanel();
}

// All changes are stored in the same frame.
void TrophiesRoadManager::GiveReward() {
  if (std::exchange(isAnswered_, true)) return;
  // Marks the chest as used before the reward is shown, so closing the panel during the animation
  // does not bring it back.
  if (const Ref<ChestRoadManager> road = Expected<ChestRoadManager>()) road->OnChestUsed(false);
  SkinData* const skin = DrawSkin();
  // With no locked ball left, the chest pays the fixed coin reward. With a ball, the coins are the
  // random extra from CoinsWithSkin and may be 0.
  if (!skin) {
    const int coins = TrophyRoadRules::Get().m_CoinChestReward;
    CurrencyManager::AddCurrency(coins);
    panel->ShowCoins(coins, presentation_.Only([this] { CloseTrophyRoadPanel(); }));
    return;
  }
  const int coins = CoinsWithSkin();
  CurrencyManager::AddCurrency(coins);
  UnlockSkin(*skin, true, coins);
}

void TrophiesRoadManager::UnlockSkin(SkinData& skin, bool now, int coins) {
  // The callback keeps a reference to the skin, so the skin must outlive it. ReleaseChestPopup
  // drops a callback that has not run.
  unlockSkinLater_ = [this, &skin] {
    skin.Unlock();
    lastUnlockedSkin_ = &skin;
    TrackSkin("SkinUnlockRV", "SkinUnlocked", "SkinUnlockRV", skin);
  };
  // The exchange empties the member before the call, so the unlocking runs once. With `now` false
  // it stays stored until UnlockShowedSkinRV has its video.
  if (now) std::exchange(unlockSkinLater_, nullptr)();
  panel->ShowSkin(skin, coins);
}

void TrophiesRoadManager::UnlockShowedSkinRV() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads || !panel) return;
  const auto answered = [this](bool watched) {
    if (!watched) return;
    // If the skin was unlocked at once, nothing is stored here and the video only ends the
    // animation.
    if (const auto unlock = std::exchange(unlockSkinLater_, nullptr)) unlock();
    panel->EndChestAnimation(EGiftType::SKIN);
  };
  ads->ShowVideo(presentation_.Only(answered), "ChestDisplayedRV");
}

bool TrophiesRoadManager::HasNewSkin() const { return lastUnlockedSkin_ && lastUnlockedSkin_->isUnlocked; }

void TrophiesRoadManager::ClaimEventChest() {
  // Blocks a second claim and a late refusal, as GiveReward does for level chests.
  isAnswered_ = true;
  // This method only displays what the claim returns; it adds no coins and unlocks no ball itself.
  const std::optional<SeasonalWordHunt::Prize> prize = SeasonalWordHunt::ClaimPendingPrize();
  if (!prize) return CloseTrophyRoadPanel();
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  // Skin 0 stands for a prize without a ball. If the database is absent or does not find the ID,
  // the coins are shown alone.
  lastUnlockedSkin_ = skins && prize->skin != 0 ? skins->GetSkinDataByID(prize->skin) : nullptr;
  if (lastUnlockedSkin_) {
    panel->ShowSkin(*lastUnlockedSkin_, prize->coins);
  } else {
    panel->ShowCoins(prize->coins);
  }
}

// ---- new ball ----

void TrophiesRoadManager::EquipSkin() {
  // The rest works on this local pointer, because closing the panel clears lastUnlockedSkin_. A
  // skin that cannot be equipped leaves the panel open.
  SkinData* const skin = lastUnlockedSkin_;
  if (!EquipRewardSkin(skin)) return;
  if (const Ref<SkinManager> skins = SkinManager::Instance()) skins->skinAutoSelected = false;
  TrackSkin("SkinEquipped", "SkinEquipped", "EquipChestRV", *skin, {{"automatic_equip", "False"}});
  CloseTrophyRoadPanel();
}

bool TrophiesRoadManager::EquipRewardSkin(SkinData* skin) {
  // Refuses a skin that is still locked, for example one whose unlocking waits for a video.
  if (!skin || !skin->isUnlocked) return false;
  if (const Ref<SkinManager> skins = SkinManager::Instance()) {
    if (!skins->EquipRewardSkin(skin)) return false;
  } else if (const Ref<SkinDatabase> database = Expected<SkinDatabase>()) {  // no level has been loaded yet
    // Without a SkinManager, the choice is stored directly, together with the mark that it was not
    // automatic.
    database->Choose(*skin);
    Preferences::Set(PlayerPrefsKeys::VORTEL_SKIN_AUTO_EQUIPED, std::string("False"));
  }
  // The ball on the map is updated separately, and only if one exists.
  if (const Ref<SagaMapPlayerAvatar> ball = First<SagaMapPlayerAvatar>()) ball->UpdateSkin();
  return true;
}

}  // namespace game
