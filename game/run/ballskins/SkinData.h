#pragma once
#include <optional>
#include <string>

#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "sdk/analytics/Properties.h"

namespace game {
struct PlayerEffectsProfile;

// How a ball is unlocked.
enum class ESkinType {
  CURRENCY = 0,     // for coins
  RV = 1,           // for videos
  ACHIEVEMENT = 2,  // for an achievement, see SkinAchievementManager
  TROPHYROAD = 3,   // from a chest
  DAILYREWARD = 4,
  CURRENCY_NEW = 5,  // for more coins
  NONE = 6,
  EVENT = 7,  // in a season
};
const base::EnumNames& NamesOf(ESkinType);

// The look of a ball, and of the splats of paint that the ball leaves on rings.
struct MeshSkinData {
  Template meshSkinPrefab = {};  // may have a SkinVisual
  const PlayerEffectsProfile* effectsProfile = nullptr;
  // False: splats are white in the second mode, and in levels while NewSplatterVisualsConfig is off.
  bool OverrideColor = true;
  // Shapes of the splats. NewSplatterVisualsConfig decides which of the two is used, if any.
  std::optional<int> meshSplashSprite = {}, MeshSplashSpriteNew = {};
  bool colorsSplats = false;  // true: splats have the colour of the ball's own material instead of the level's
};

// A ball that the player can own. The only instance of each ball is in SkinDatabase, and is shared by all users.
class SkinData {
 public:
  virtual ~SkinData() = default;

  int m_ID = 0;
  std::string m_SkinName;  // English; used for sorting, texts and analytics
  std::string skinSprite;
  ESkinType m_SkinType = ESkinType::NONE;
  MeshSkinData meshSkinData;

  // As stored in the preferences.
  bool isSelected = false;
  bool isUnlocked = false;
  bool hasBeenSelectedSinceUnlock = false;  // false: the shop marks an unlocked ball as new

  void Unlock();                            // stores it, too
  virtual void SetScriptablePlayerPrefs();  // stores the flags except isSelected
  virtual sdk::Properties FillEventDictionary() const { return {}; }
};

class AchievementSkinData : public SkinData {
 public:
  int achievementId = 0;  // a SkinChallenge
  sdk::Properties FillEventDictionary() const override { return {{"SkinAchievementID", achievementId}}; }
};

class CurrencySkinData : public SkinData {
 public:
  int price = 0;
  sdk::Properties FillEventDictionary() const override { return {{"SkinCost", price}}; }
};

class RVSkinData : public SkinData {
 public:
  int rVSawCount = 0, m_RVUnlockCount = 1;  // watched and required videos
  void SetScriptablePlayerPrefs() override;
  sdk::Properties FillEventDictionary() const override {
    return {{"SkinRVWatched", rVSawCount}, {"SkinRVUnlockCount", m_RVUnlockCount}};
  }
};

}  // namespace game
