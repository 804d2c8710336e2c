/*
 * Controls the ball shop while it is open and the delay between videos for balls. The first
 * opening fills the pages with cells from SkinDatabase, and later openings refresh them until
 * ReleaseShopUI declares them gone. A selection passes through ChangeSkinSelection, and closing
 * the shop hands the selected ball to SetBetterSkin and stores how it was chosen. Lookups by page
 * need the shop's cells, while the static lookups use the database alone. The delay is measured in
 * UTC from a stored time, and OnFrame has it reported about once a second.
 */
#include "game/home/ballshop/SkinManager.h"

#include <algorithm>
#include <cmath>

#include "base/Time.h"
#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/ballshop/Skin.h"
#include "game/home/ballshop/SkinParent.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/UI.h"
#include "game/run/missions/SingularMissionProgressView.h"
#include "game/run/tower/colorSchemen.h"
#include "game/save/PrefsDates.h"

namespace game {

void SkinManager::OnStart() {
  BallDresser::OnStart();
  if (const Ref<CasualUIManager> shop = Expected<CasualUIManager>()) {
    shop->OnSkinShopStatusChanged.Add(this, &SkinManager::OnSkinShopStatusChanged);
  }
  // A missing entry counts as false, because anything but the exact text "True" does.
  skinAutoSelected = Preferences::GetText(PlayerPrefsKeys::VORTEL_SKIN_AUTO_EQUIPED) == "True";
  CheckClickedRVTimer();
}

// ---- opening and closing ----

static void TellHud(bool isOpen) {
  if (const auto hud = First<GameplayHudController>()) hud->SetSkinShopOpen(isOpen);
}

// Called by the shop itself, and again by its event.
void SkinManager::OnSkinShopStatusChanged(bool open) {
  // The second call finds the state already set and does nothing. Otherwise each opening and
  // closing would be handled and tracked twice.
  if (isShopOpen_ == open) return;
  open ? OnSkinPanelOpen() : OnSkinPanelClosed(true);
}

void SkinManager::OnSkinPanelOpen() {
  isShopOpen_ = true;
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  // Cells are created once and then updated, as a second creation would add every ball again. If
  // the database is missing, the flag stays false and the next opening tries again.
  if (skinContainerInitialized_) {
    UpdateAllSkinDatas();
  } else if (skins) {
    for (const ESkinType type :
         {ESkinType::CURRENCY_NEW, ESkinType::CURRENCY, ESkinType::TROPHYROAD, ESkinType::ACHIEVEMENT}) {
      CreateSkins(type);
    }
    // Runs after the achievements, so the event balls follow them on the page they share.
    CreateUnlockedEventSkins();
    CreateRVSkins();
    skinContainerInitialized_ = true;
    // Has to wait until the pages are filled, since it looks for the selected ball among the
    // cells.
    CheckSelectedSkin();
  }
  VortelAnalyticsManager::Track("OpenShop");
  const auto mission = SingularMissionProgressView::Instance();
  if (mission && mission->isVisible()) {
    mission->Hide(true);
    // Remembers that the shop hid the missions, so that closing does not show a panel that was
    // hidden before.
    hidedMissions_ = true;
  }
  TellHud(true);
}

void SkinManager::CreateCells(ESkinType type, const Template& cell) {
  const Ref<SkinParent> page = GetSkinParentByType(type);
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  if (!page || !cell || !skins) return;
  for (SkinData* skin : skins->GetSkinDataByType(type)) page->CreateSkin(cell, *skin);
}
void SkinManager::CreateSkins(ESkinType type) { CreateCells(type, casualUiSkinItemPrefab); }
void SkinManager::CreateRVSkins() { CreateCells(ESkinType::RV, casualUiSkinItemRvPrefab); }

// Locked event balls get no cell. UpdateAllSkinDatas refreshes existing cells without adding new
// ones, so it does not bring in an event ball that is won later.
void SkinManager::CreateUnlockedEventSkins() {
  const Ref<SkinParent> feats = GetSkinParentByType(ESkinType::ACHIEVEMENT);
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  if (!feats || !casualUiSkinItemPrefab || !skins) return;
  for (SkinData* skin : skins->GetSkinDataByType(ESkinType::EVENT)) {
    if (skin->isUnlocked) feats->CreateSkin(casualUiSkinItemPrefab, *skin);
  }
}

void SkinManager::CheckSelectedSkin() {
  const Ref<CasualUIManager> shop = Expected<CasualUIManager>();
  if (!shop) return;
  for (const Ref<SkinParent>& page : shop->GetSkinParents()) page->FindSelectedSkin();
}

// `tracking` controls the analytics event alone; the ball is put on and the flag stored in either
// case.
void SkinManager::OnSkinPanelClosed(bool tracking) {
  isShopOpen_ = false;
  TellHud(false);
  if (const Ref<UI> ui = Expected<UI>()) ui->CheckWinBallConditions();
  const auto mission = SingularMissionProgressView::Instance();
  // The exchange clears the flag even if the mission view is gone, so an old value cannot affect
  // the next closing.
  if (std::exchange(hidedMissions_, false) && mission) mission->Show();
  // Without a selected cell there is nothing to put on, and the stored flag stays as it is.
  if (!CurrentSelectedSkin) return;
  const SkinData& skin = *CurrentSelectedSkin->CurrentSkinData;
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  if (tracking && shop) {
    VortelAnalyticsManager::Track("SkinEquipped", {{"SkinID", skin.m_ID},
                                                   {"SkinName", skin.m_SkinName},
                                                   {"SkinPageIndex", shop->CurrentSkinShopPageIndex()},
                                                   {"automatic_equip", skinAutoSelected}});
  }
  SetBetterSkin(skin.m_ID);
  Preferences::Set(PlayerPrefsKeys::VORTEL_SKIN_AUTO_EQUIPED, std::string(skinAutoSelected ? "True" : "False"));
}

void SkinManager::ReleaseShopUI() {
  // Makes the next opening create new cells. The two selections are cleared with it, because they
  // refer to cells that are destroyed.
  skinContainerInitialized_ = false;
  CurrentSelectedSkin = PreviousSelectedSkin = nullptr;
  // Shows the result of an interrupted lottery.
  if (const Ref<SkinDatabase> skins = Expected<SkinDatabase>()) skins->SetScriptableSkinData();
}

// ---- balls ----

Ref<SkinParent> SkinManager::GetSkinParentByType(ESkinType type) const {
  // Uses Instance and accepts a missing shop, so callers get null, an empty list or false instead
  // of a page.
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  if (!shop) return nullptr;
  for (const Ref<SkinParent>& page : shop->GetSkinParents()) {
    if (page->m_SkinType == type) return page;
  }
  return nullptr;
}

// Without a page the answer is false, so a missing shop does not look like a complete collection.
bool SkinManager::HasUnlockAllSkinsOfType(ESkinType type) const {
  const Ref<SkinParent> page = GetSkinParentByType(type);
  return page && page->CheckAllUnlockedSkin();
}
// An empty list can mean that the player owns the whole page or that the page does not exist.
std::vector<Ref<Skin>> SkinManager::GetLockedSkinByType(ESkinType type) const {
  const Ref<SkinParent> page = GetSkinParentByType(type);
  return page ? page->GetLockedSkinByType() : std::vector<Ref<Skin>>();
}

SkinRarityUIComponentsBySkinType SkinManager::GetSkinRarityUIComponentsBySkinType(ESkinType type) const {
  // A type without an entry gets an empty sprite name and a transparent colour, but keeps the
  // requested type.
  SkinRarityUIComponentsBySkinType found{.SkinType = type};
  for (const SkinRarityUIComponentsBySkinType& one : skinRarityUIComponentsBySkinTypes) {
    if (one.SkinType == type) found = one;
  }
  return found;
}

void SkinManager::UpdateAllSkinDatas() {
  const Ref<CasualUIManager> shop = Expected<CasualUIManager>();
  if (!shop) return;
  for (const Ref<SkinParent>& page : shop->GetSkinParents()) page->UpdateSkins();
}

void SkinManager::ChangeSkinSelection(Skin& skin) {
  PreviousSelectedSkin = CurrentSelectedSkin;
  // Selecting the same ball again must not remove its own mark, hence the comparison.
  if (PreviousSelectedSkin && PreviousSelectedSkin.Get() != &skin) PreviousSelectedSkin->RemoveSelection();
  HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
  CurrentSelectedSkin = skin;
  // Raised after both selections are updated, so listeners can read the old and the new ball from
  // this object.
  skinChanged.Raise(&skin);
  if (const Ref<SkinDatabase> skins = Expected<SkinDatabase>()) skins->HasUnlockedNewSkin();
}

// Removes the mark but keeps `CurrentSelectedSkin`, so closing the shop after this still puts that
// ball on.
void SkinManager::StopSkinSelection() {
  if (CurrentSelectedSkin) CurrentSelectedSkin->RemoveSelection();
}
void SkinManager::SetCurrentSkinBetterSkin() {
  if (CurrentSelectedSkin) SetBetterSkin(CurrentSelectedSkin->CurrentSkinData->m_ID);
}

// ---- rewards ----

bool SkinManager::EquipRewardSkin(SkinData* skin) {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  if (!skins || !skin || !skin->isUnlocked) return false;
  StopSkinSelection();
  // The rewarded ball may have no cell, as with an event ball won after the cells were made. If
  // the old selection stayed, closing the shop would put the old ball back on. CheckSelectedSkin
  // fills the field again if a cell is found.
  PreviousSelectedSkin = std::exchange(CurrentSelectedSkin, nullptr);
  skins->Choose(*skin);
  skinAutoSelected = false;
  if (skinContainerInitialized_) CheckSelectedSkin();
  UpdateAllSkinDatas();
  SetBetterSkin(skin->m_ID);
  if (const Ref<mc> ball = Expected<mc>()) ball->RemoveDecals();
  if (const Ref<CasualUIManager> shop = Expected<CasualUIManager>()) shop->RefreshSkinShopCurrentTabNotification();
  // Stored here as well, because the shop may not be open and then no closing would save it.
  Preferences::Set(PlayerPrefsKeys::VORTEL_SKIN_AUTO_EQUIPED, std::string("False"));
  return true;
}

// Works without the shop, since it reads the database and not the cells.
SkinData* SkinManager::GetRandomLockedSkinDataByType(ESkinType type) {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  return skins ? GetRandomValue(skins->GetLockedSkinDataByType(type)) : nullptr;
}

SkinData* SkinManager::GetSkinDataByAchievementID(int feat) {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  if (!skins) return nullptr;
  for (SkinData* skin : skins->GetSkinDataByType(ESkinType::ACHIEVEMENT)) {
    const auto* const won = dynamic_cast<const AchievementSkinData*>(skin);
    if (won && won->achievementId == feat) return skin;
  }
  return nullptr;
}

// ---- delay between videos ----

static constexpr const char* clickedKey = Constants::ABTests::RVTimer::c_CLICKED_RV_TIMER;

void SkinManager::ResetCurrentRVTimer() { toldAt_ = Clock::ForegroundTime(); }

// Stopping ends the updates but leaves the stored time. After a restart, CheckClickedRVTimer reads
// it again, and a delay that is over gives a negative remaining time, which makes the button
// ready.
void SkinManager::LaunchRVTimer(bool start) {
  ResetCurrentRVTimer();
  ShouldUpdateRVTimer = start;
  if (!start) return;
  rVClickDateTime_ = Date::UtcNow().UnixSeconds();
  PrefsDates::WriteTimer(clickedKey, rVClickDateTime_);
}

void SkinManager::OnFrame() {
  const double passed = Clock::ForegroundTime() - toldAt_;
  if (!ShouldUpdateRVTimer || passed < 1) return;
  // If the last update was at 10.0 and a late frame comes at 12.3, the new value is 12.0, and the
  // next update is due at 13.0 instead of 13.3.
  toldAt_ += std::floor(passed);  // whole seconds, so that a late frame does not shift the countdown
  UpdateRVTimer();
}

void SkinManager::UpdateRVTimer() {
  const std::int64_t now = Date::UtcNow().UnixSeconds();
  // A stored time in the future, as after the clock was set back, would prolong the wait. It is
  // replaced by the present once the date is known.
  if (rVClickDateTime_ > now && Date::IsKnown()) PrefsDates::WriteTimer(clickedKey, rVClickDateTime_ = now);
  const std::int64_t end = rVClickDateTime_ + 60 * m_RVTimerInMinutes;
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  // The maximum limits the wait to the full delay even before that correction. With 30 minutes and
  // a start at 1000, a clock at 400 gives 1800 seconds, 1600 gives 1200, and 2801 gives -1.
  if (shop) shop->UpdateBuyButtonTimer(static_cast<double>(end - std::max(rVClickDateTime_, now)));
}

void SkinManager::CheckClickedRVTimer() {
  const std::optional<std::int64_t> clicked = PrefsDates::ReadTimer(clickedKey);
  // Without a stored time no delay is running, and the updates stay off.
  if (!clicked) return;
  rVClickDateTime_ = *clicked;
  ShouldUpdateRVTimer = true;
  UpdateRVTimer();
}

// ---- the older menu ----

void SkinManager::SetSkinColumn(int id) {
  currentSkinColumn = id;
  // Id 0 takes the custom look and other ids the normal one. The id is kept even if a material is
  // missing.
  const Ref<Material> look = id == 0 ? CustomMaterial : CustomMaterialNormal;
  if (columnMat && look) columnMat->TakeShader(*look);
}

void SkinManager::SetSkinPlatform(int id) {
  currentSkinPlatform = id;
  const Ref<mc> ball = mc::Instance();
  if (ball && ball->colorSchemen) ball->colorSchemen->SwitchSpot();
}

}  // namespace game
