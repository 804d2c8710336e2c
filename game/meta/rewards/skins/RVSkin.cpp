#include "game/meta/rewards/skins/RVSkin.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/meta/rewards/skins/CasualUIManager.h"
#include "game/meta/rewards/skins/SkinData.h"
#include "game/meta/rewards/skins/SkinDatabase.h"
#include "game/meta/rewards/skins/SkinManager.h"
#include "game/save/SkinsData.h"

namespace game {

void RVPanel::SetRVValues(int seen, int needed) {
  if (m_RVShownTxt) m_RVShownTxt->SetText(std::to_string(seen) + "/" + std::to_string(needed));
}
void RVPanel::ActivateRVPanel(bool shown) { Object().SetActive(shown); }

void RVSkin::Init(SkinData& skin) {
  CurrentSkinData = &skin;
  m_RVSkinData = dynamic_cast<RVSkinData*>(&skin);
  if (skin.m_ID != 0) SetScriptableValues();
  CheckRVValues();
  Skin::Init(skin);
}

void RVSkin::SetScriptableValues() {
  Skin::SetScriptableValues();
  if (m_RVSkinData) m_RVSkinData->m_RVSawCount = Preferences::GetInt(SkinsData::RvCountKey(m_RVSkinData->m_ID));
}

void RVSkin::CheckRVValues() {
  if (!m_RVPanel || !m_RVSkinData) return;
  const RVSkinData& skin = *m_RVSkinData;
  m_RVPanel->ActivateRVPanel(!skin.m_IsUnlocked && skin.m_RVSawCount < skin.m_RVUnlockCount);
  m_RVPanel->SetRVValues(skin.m_RVSawCount, skin.m_RVUnlockCount);
}

void RVSkin::KeepPrize() {
  if (!m_RVSkinData) return;
  const int seen = m_RVSkinData->m_RVSawCount + 1;
  Preferences::Set(SkinsData::RvCountKey(m_RVSkinData->m_ID), seen);
  if (seen >= m_RVSkinData->m_RVUnlockCount) Skin::KeepPrize();
}

void RVSkin::IncreaseRVValue() {
  if (!m_RVSkinData) return;
  RVSkinData& skin = *m_RVSkinData;
  ++skin.m_RVSawCount;
  Preferences::Set(SkinsData::RvCountKey(skin.m_ID), skin.m_RVSawCount);
  CheckRVValues();
  if (skin.m_RVSawCount >= skin.m_RVUnlockCount) return LaunchUnlockSkinAnimation();
  CallAfter(this, Seconds(0.6), [this] { ShowRest(); });
  if (const Ref<VortelAnalyticsManager> analytics = VortelAnalyticsManager::Instance()) {
    const Ref<CasualUIManager> shop = CasualUIManager::Instance();
    analytics->AddNewEvent("event_category", "METAUSAGE");
    analytics->AddNewEvent("event_name", "SkinIncreaseRVCount");
    analytics->AddNewEvent("SkinID", std::to_string(skin.m_ID));
    analytics->AddNewEvent("SkinName", skin.m_SkinName);
    analytics->AddNewEvent("SkinType", NameOf(skin.m_SkinType));
    analytics->AddNewEvent("SkinPageIndex", std::to_string(shop ? shop->CurrentSkinShopPageIndex() : 0));
    analytics->SendCustomEvent("SkinIncreaseRVCount");
  }
}

// It takes more videos: everything is as before the lottery.
void RVSkin::ShowRest() {
  ChangeLotteryActivation(false);
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  const Ref<SkinManager> manager = SkinManager::Instance();
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  if (skins) skins->SetScriptableSkinData();
  if (manager) manager->UpdateAllSkinDatas();
  if (shop) shop->ReActivateSkinShopCurrentButton(m_RVSkinData->m_SkinType);
}

}  // namespace game
