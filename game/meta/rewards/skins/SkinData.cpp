#include "game/meta/rewards/skins/SkinData.h"

#include "engine/platform/Preferences.h"
#include "game/meta/rewards/skins/SkinDatabase.h"
#include "game/meta/rewards/skins/SkinManager.h"
#include "game/save/SkinsData.h"

namespace game {
ENUM_NAMES(ESkinType, CURRENCY, RV, ACHIEVEMENT, TROPHYROAD, DAILYREWARD, CURRENCY_NEW, NONE, EVENT)

void SkinData::Unlock() {
  m_IsUnlocked = true;
  m_HasBeenSelectedSinceUnlock = false;
  SetScriptablePlayerPrefs();
  if (const Ref<SkinDatabase> skins = SkinDatabase::Instance()) skins->HasUnlockedNewSkin();
  SkinManager::OnSkinUnlocked.Raise(this);
}

void SkinData::SetScriptablePlayerPrefs() {
  Preferences::Set(SkinsData::UnlockedKey(m_ID), static_cast<int>(m_IsUnlocked));
  Preferences::Set(SkinsData::SelectedUnlockedKey(m_ID), static_cast<int>(m_HasBeenSelectedSinceUnlock));
}

void RVSkinData::SetScriptablePlayerPrefs() {
  SkinData::SetScriptablePlayerPrefs();
  Preferences::Set(SkinsData::RvCountKey(m_ID), m_RVSawCount);
}

}  // namespace game
