#include "game/meta/rewards/SkinData.h"

#include "engine/platform/Preferences.h"
#include "game/meta/rewards/SkinManager.h"

namespace game {
ENUM_NAMES(ESkinType, CURRENCY, RV, ACHIEVEMENT, TROPHYROAD, DAILYREWARD, CURRENCY_NEW, NONE, EVENT)

std::string SkinData::UnlockedKey(int id) { return "Skin" + std::to_string(id) + "Unlocked"; }
std::string SkinData::SeenKey(int id) { return "Skin" + std::to_string(id) + "SelectedUnlocked"; }
std::string RVSkinData::CountKey(int id) { return "Skin" + std::to_string(id) + "RVCount"; }

void SkinData::Unlock() {
  m_IsUnlocked = true;
  m_HasBeenSelectedSinceUnlock = false;
  SetScriptablePlayerPrefs();
  SkinManager::OnSkinUnlocked.Raise(this);
}

void SkinData::SetScriptablePlayerPrefs() {
  Preferences::Set(UnlockedKey(m_ID), static_cast<int>(m_IsUnlocked));
  Preferences::Set(SeenKey(m_ID), static_cast<int>(m_HasBeenSelectedSinceUnlock));
}

void RVSkinData::SetScriptablePlayerPrefs() {
  SkinData::SetScriptablePlayerPrefs();
  Preferences::Set(CountKey(m_ID), m_RVSawCount);
}

}  // namespace game
