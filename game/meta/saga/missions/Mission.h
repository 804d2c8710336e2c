#pragma once
#include <string>

#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/Game.h"

namespace game {
struct ColorTheme;
struct LevelScriptableObject;

enum class MissionRewardType { Shield = 0, Fever = 1, MidasHand = 2 };  // the booster that a mission pays
const base::EnumNames& NamesOf(MissionRewardType);

// A level with a task of its own, which the player picks himself: collect enough on the way, and win boosters.
struct Mission {
  int unlockedAtLevel = 0;  // the number of the player's level
  std::string missionName;
  MissionRewardType rewardType = MissionRewardType::Shield;
  int rewardQuantity = 0;
  std::string levelScriptableObject;  // the name of its level
  std::string missionUIVisual;        // its picture in the tab
  int uniqueID = 0;  // never changes; preferences and the save know the mission by it. 0: it cannot be completed
  static const base::Record& Fields();

  // What the author adds. Without a level it is never played; without a finish it ends like an ordinary one.
  const LevelScriptableObject* level = nullptr;
  Template levelEndPlatformPrefab;
  const ColorTheme* missionColorTheme = nullptr;

  bool completed = false;

  std::string Title() const;     // its name in the player's language, or as it stands
  std::string TitleKey() const;  // of that name in the texts
};

}  // namespace game
