#include "game/home/ballshop/RVSkin.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/run/ballskins/SkinData.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/save/sections/SkinsData.h"

namespace game {

void RVPanel::SetRVValues(int seen, int needed) {
  if (rVShownTxt) rVShownTxt->SetText(std::to_string(seen) + "/" + std::to_string(needed));
}
void RVPanel::ActivateRVPanel(bool shown) { Object().SetActive(shown); }

void RVSkin::Init(SkinData& skin) {
  CurrentSkinData = &skin;
  rVSkinData_ = dynamic_cast<RVSkinData*>(&skin);
  if (skin.m_ID != 0) SetScriptableValues();
  CheckRVValues();
  Skin::Init(skin);
}

void RVSkin::SetRVValues(RVSkinData& skin) {
  rVSkinData_ = &skin;
  CheckRVValues();
}

void RVSkin::SetScriptableValues() {
  Skin::SetScriptableValues();
  if (rVSkinData_) rVSkinData_->rVSawCount = Preferences::GetInt(SkinsData::RvCountKey(rVSkinData_->m_ID));
}

void RVSkin::CheckRVValues() {
  if (!rVPanel || !rVSkinData_) return;
  const RVSkinData& skin = *rVSkinData_;
  rVPanel->ActivateRVPanel(!skin.isUnlocked && skin.rVSawCount < skin.m_RVUnlockCount);
  rVPanel->SetRVValues(skin.rVSawCount, skin.m_RVUnlockCount);
}

void RVSkin::KeepPrize() {
  if (!rVSkinData_) return;
  const int seen = rVSkinData_->rVSawCount + 1;
  Preferences::Set(SkinsData::RvCountKey(rVSkinData_->m_ID), seen);
  if (seen >= rVSkinData_->m_RVUnlockCount) Skin::KeepPrize();
}

void RVSkin::IncreaseRVValue() {
  if (!rVSkinData_) return;
  RVSkinData& skin = *rVSkinData_;
  ++skin.rVSawCount;
  Preferences::Set(SkinsData::RvCountKey(skin.m_ID), skin.rVSawCount);
  CheckRVValues();
  if (skin.rVSawCount >= skin.m_RVUnlockCount) return LaunchUnlockSkinAnimation();
  CallAfter(this, Seconds(0.6), [this] { ShowRest(); });
  TrackVideo(skin);
}

void RVSkin::TrackVideo(const RVSkinData& skin) {
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  VortelAnalyticsManager::Track("SkinIncreaseRVCount",
                                {{"event_category", NameOf(ETrackingEventCategory::METAUSAGE)},
                                 {"event_name", "SkinIncreaseRVCount"},
                                 {"SkinID", skin.m_ID},
                                 {"SkinName", skin.m_SkinName},
                                 {"SkinType", NameOf(skin.m_SkinType)},
                                 {"SkinPageIndex", shop ? shop->CurrentSkinShopPageIndex() : 0}});
}

// Restores the state before the lottery, since the player has to watch more videos for this ball.
void RVSkin::ShowRest() {
  ChangeLotteryActivation(false);
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  const Ref<SkinManager> manager = SkinManager::Instance();
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  if (skins) skins->SetScriptableSkinData();
  if (manager) manager->UpdateAllSkinDatas();
  if (shop) shop->ReActivateSkinShopCurrentButton(ESkinType::RV);
}

}  // namespace game
