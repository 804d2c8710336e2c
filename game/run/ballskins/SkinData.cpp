/*
 * Changes a ball's flags in memory and writes them to the preferences under keys made from its
 * m_ID. Unlock stores first, then updates the badges and raises the event, so listeners find the
 * new state already stored.
 */
#include "game/run/ballskins/SkinData.h"

#include "engine/platform/Preferences.h"
#include "game/common/helpers/Expected.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/save/sections/SkinsData.h"

namespace game {
ENUM_NAMES(ESkinType, CURRENCY, RV, ACHIEVEMENT, TROPHYROAD, DAILYREWARD, CURRENCY_NEW, NONE, EVENT)

void SkinData::Unlock() {
  isUnlocked = true;
  hasBeenSelectedSinceUnlock = false;
  SetScriptablePlayerPrefs();
  if (const Ref<SkinDatabase> skins = Expected<SkinDatabase>()) skins->HasUnlockedNewSkin();
  BallDresser::OnSkinUnlocked.Raise(this);
}

void SkinData::SetScriptablePlayerPrefs() {
  Preferences::Set(SkinsData::UnlockedKey(m_ID), static_cast<int>(isUnlocked));
  Preferences::Set(SkinsData::SelectedUnlockedKey(m_ID), static_cast<int>(hasBeenSelectedSinceUnlock));
}

// Unlock calls this override for video balls, so unlocking stores the count of videos, too.
void RVSkinData::SetScriptablePlayerPrefs() {
  SkinData::SetScriptablePlayerPrefs();
  Preferences::Set(SkinsData::RvCountKey(m_ID), rVSawCount);
}

}  // namespace game
