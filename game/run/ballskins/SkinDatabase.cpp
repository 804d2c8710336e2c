/*
 * Owns the balls and keeps their flags in step with the preferences. LoadSkinData fills skins_ and
 * the sorted list of pointers once, then SetScriptableSkinData reads the stored state. Queries go
 * through Skins, which loads on demand. Changes take the other way: they are written to the
 * preferences first and then read back.
 */
#include "game/run/ballskins/SkinDatabase.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/UtilsPlayerPrefs.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/save/SaveData.h"
#include "game/save/sections/SkinsData.h"

namespace game {

// ---- loading ----

void SkinDatabase::OnCreated() {
  // A second instance is not kept, so it goes away with its scene.
  if (Instance() == Ref<SkinDatabase>(this)) Object().KeepBetweenScenes();
}

// Alphabetical order: "plain" comes before "Plain", and both before "Pop".
static bool IsNameBefore(const SkinData* a, const SkinData* b) {
  const std::string lowerA = ToLower(a->m_SkinName), lowerB = ToLower(b->m_SkinName);
  // Small letters have higher codes than capitals, so the greater string comes first among names
  // that differ just in case. Equal names give false both ways, as sorting requires.
  return lowerA == lowerB ? a->m_SkinName > b->m_SkinName : lowerA < lowerB;
}

void SkinDatabase::LoadSkinData() {
  // A filled list marks the balls as loaded. If loadAssets is unset or returns nothing, the next
  // call tries again.
  if (!sorted_.empty()) return;
  if (loadAssets) skins_ = loadAssets();
  // These pointers, and those handed to callers, stay valid as long as skins_ keeps its objects.
  for (const std::unique_ptr<SkinData>& skin : skins_) sorted_.push_back(skin.get());
  std::ranges::sort(sorted_, IsNameBefore);
  SetScriptableSkinData();
}

Routine SkinDatabase::LoadRoutine() {
  if (sorted_.empty()) {
    LoadSkinData();
    co_await NextFrame();
  } else {
    SetScriptableSkinData();  // called after a save was restored
  }
}

void SkinDatabase::SetScriptableSkinData() {
  // Must be read before the loop, which stores SKIN_SELECTED itself on the first launch.
  const bool isFirstLaunch = !Preferences::Has(PlayerPrefsKeys::SKIN_SELECTED);
  const int chosen = Preferences::GetInt(PlayerPrefsKeys::SKIN_SELECTED);
  // If the stored ball does not exist, ball 0 counts as selected, but the stored number stays.
  const int selected = std::ranges::count(sorted_, chosen, &SkinData::m_ID) > 0 ? chosen : 0;
  for (SkinData* skin : sorted_) {
    // A new player owns and wears ball 0 at once, and it is not marked as new.
    if (skin->m_ID == 0 && isFirstLaunch) {
      skin->isSelected = skin->isUnlocked = skin->hasBeenSelectedSinceUnlock = true;
      skin->SetScriptablePlayerPrefs();
      Preferences::Set(PlayerPrefsKeys::SKIN_SELECTED, 0);
      continue;
    }
    skin->isSelected = skin->m_ID == selected;
    skin->isUnlocked = UtilsPlayerPrefs::GetBool(SkinsData::UnlockedKey(skin->m_ID));
    skin->hasBeenSelectedSinceUnlock = UtilsPlayerPrefs::GetBool(SkinsData::SelectedUnlockedKey(skin->m_ID));
  }
  // The check prevents endless recursion: with an empty list, HasUnlockedNewSkin would call Skins,
  // which would load again and come back here.
  if (!sorted_.empty()) HasUnlockedNewSkin();
}

void SkinDatabase::Choose(SkinData& skin) {
  Preferences::Set(PlayerPrefsKeys::SKIN_SELECTED, skin.m_ID);
  Preferences::Set(PlayerPrefsKeys::VORTEL_SKIN_CURRENT, skin.m_SkinName);
  skin.hasBeenSelectedSinceUnlock = true;
  // Must precede the reading below, which would otherwise bring back the old flag. That reading
  // also moves isSelected from the previous ball to this one.
  skin.SetScriptablePlayerPrefs();
  SetScriptableSkinData();
  SaveData::FlushSoon(true);  // stores when the ball was chosen: another device may choose a later one
}

int SkinDatabase::WornId() {
  return Config<KWZCasualUIConfig>().SkinShop ? Preferences::GetInt(PlayerPrefsKeys::SKIN_SELECTED) : 0;
}

// ---- queries ----

const std::vector<SkinData*>& SkinDatabase::Skins() {
  EnsureLoaded();
  return sorted_;
}

SkinData* SkinDatabase::GetSkinDataByID(int id) {
  // Skins returns sorted_ itself, so the iterator can be compared with the end of sorted_ below.
  const auto found = std::ranges::find(Skins(), id, &SkinData::m_ID);
  return found == sorted_.end() ? nullptr : *found;
}
SkinData* SkinDatabase::GetSkinData(int id) {
  SkinData* const skin = GetSkinDataByID(id);
  if (!skin) LogWarning("[SkinManager.GetSkinData] skin {0} not found", id);
  return skin;
}
bool SkinDatabase::IsUnlocked(int id) {
  const SkinData* const skin = GetSkinDataByID(id);
  return skin && skin->isUnlocked;
}

// Returns a new list in order of name, but its pointers lead to the shared balls.
template <class Condition>
std::vector<SkinData*> SkinDatabase::Filter(Condition condition) {
  std::vector<SkinData*> some;
  std::ranges::copy_if(Skins(), std::back_inserter(some), condition);
  return some;
}
std::vector<SkinData*> SkinDatabase::GetSkinDatasByIDClamp(int maxId) {
  return Filter([maxId](const SkinData* skin) { return skin->m_ID <= maxId; });
}
std::vector<SkinData*> SkinDatabase::GetSkinDataByType(ESkinType type) {
  return Filter([type](const SkinData* skin) { return skin->m_SkinType == type; });
}
std::vector<SkinData*> SkinDatabase::GetLockedSkinDataByType(ESkinType type) {
  return Filter([type](const SkinData* skin) { return skin->m_SkinType == type && !skin->isUnlocked; });
}
SkinData* SkinDatabase::GetRandomLockedSkinData() {
  return GetRandomValue(Filter([](const SkinData* skin) { return !skin->isUnlocked; }));
}

bool SkinDatabase::HasUnlockedNewSkin() {
  const bool hasNew = std::ranges::any_of(
      Skins(), [](const SkinData* skin) { return skin->isUnlocked && !skin->hasBeenSelectedSinceUnlock; });
  // Stores the result as well, so even a caller that ignores the returned value changes the
  // preferences.
  Preferences::Set(PlayerPrefsKeys::VORTEL_SKIN_NEW_UNLOCKED, static_cast<int>(hasNew));
  if (const Ref<NavBarManager> bar = NavBarManager::Instance()) bar->ManualRefresh();
  return hasNew;
}

constexpr const char* seenKey = "SkinsSeen";  // the number of balls that the player had at the last MarkAllSeen

void SkinDatabase::MarkAllSeen() {
  Preferences::Set(seenKey, static_cast<int>(std::ranges::count(Skins(), true, &SkinData::isUnlocked)));
  if (const Ref<NavBarManager> bar = NavBarManager::Instance()) bar->ManualRefresh();
}
// Compares just the numbers: with 5 balls at the last MarkAllSeen, a sixth gives true. Unlike
// HasUnlockedNewSkin, this does not depend on whether a ball was ever chosen.
bool SkinDatabase::HasUnseenSkin() {
  return std::ranges::count(Skins(), true, &SkinData::isUnlocked) > Preferences::GetInt(seenKey);
}

float SkinDatabase::GetUnlockedSkinAmount() {
  // Avoids a division by zero and also loads the balls, so sorted_ can be used directly below.
  // With 3 of 12 unlocked, the result is 0.25.
  if (Skins().empty()) return 0;
  const auto unlocked = std::ranges::count(sorted_, true, &SkinData::isUnlocked);
  return static_cast<float>(unlocked) / static_cast<float>(sorted_.size());
}

}  // namespace game
