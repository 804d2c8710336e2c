#pragma once
#include <optional>
#include <string>

#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/Game.h"
#include "sdk/analytics/Properties.h"

namespace game {
struct PlayerEffectsProfile;

// How a ball is won.
enum class ESkinType {
  CURRENCY = 0,     // for coins
  RV = 1,           // for some videos
  ACHIEVEMENT = 2,  // for a feat
  TROPHYROAD = 3,   // from a chest
  DAILYREWARD = 4,
  CURRENCY_NEW = 5,  // for more coins
  NONE = 6,
  EVENT = 7,  // in its season
};
const base::EnumNames& NamesOf(ESkinType);

struct MeshSkinData {
  Template meshSkinPrefab = {};  // may have a SkinVisual
  const PlayerEffectsProfile* effectsProfile = nullptr;
  bool OverrideColor = true;                                           // off: plain splats are white
  std::optional<int> meshSplashSprite = {}, MeshSplashSpriteNew = {};  // shapes of its splats
  bool colorsSplats = false;  // they take the colour of its own ball material, where they would take the level's
};

// A ball that the player can have. There is one of each, in the SkinDatabase; everybody sees and changes the same.
class SkinData {
 public:
  virtual ~SkinData() = default;

  int m_ID = 0;
  std::string m_SkinName;  // in English letters: its order, its texts and reports go by it
  std::string skinSprite;
  ESkinType m_SkinType = ESkinType::NONE;
  MeshSkinData meshSkinData;

  // As stored in the preferences.
  bool isSelected = false;
  bool isUnlocked = false;
  bool hasBeenSelectedSinceUnlock = false;  // until then it is shown as new

  void Unlock();                            // also stores it
  virtual void SetScriptablePlayerPrefs();  // stores the flags
  virtual sdk::Properties FillEventDictionary() const { return {}; }
};

class AchievementSkinData : public SkinData {
 public:
  int achievementId = 0;  // the feat
  sdk::Properties FillEventDictionary() const override { return {{"SkinAchievementID", achievementId}}; }
};

class CurrencySkinData : public SkinData {
 public:
  int price = 0;
  sdk::Properties FillEventDictionary() const override { return {{"SkinCost", price}}; }
};

class RVSkinData : public SkinData {
 public:
  int rVSawCount = 0, m_RVUnlockCount = 1;  // videos: seen, needed
  void SetScriptablePlayerPrefs() override;
  sdk::Properties FillEventDictionary() const override {
    return {{"SkinRVWatched", rVSawCount}, {"SkinRVUnlockCount", m_RVUnlockCount}};
  }
};

}  // namespace game
