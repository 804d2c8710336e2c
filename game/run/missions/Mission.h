#pragma once
#include <string>

#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {
struct ColorTheme;
struct LevelScriptableObject;

enum class MissionRewardType { Shield = 0, Fever = 1, MidasHand = 2 };  // the booster that a mission pays
const base::EnumNames& NamesOf(MissionRewardType);

// A level with a task, chosen by the player: collect enough pick-ups, and win boosters.
struct Mission {
  int unlockedAtLevel = 0;  // the first level is 1
  std::string missionName;
  MissionRewardType rewardType = MissionRewardType::Shield;
  int rewardQuantity = 0;
  std::string levelScriptableObject;  // the name of its level
  std::string missionUIVisual;        // its picture in the missions tab
  int uniqueID = 0;                   // never changes; used in preferences and the save. 0: cannot be completed
  static const base::Record& Fields();

  // Set by the scene. A mission without a level is never played. Without a finish it ends like an ordinary level.
  const LevelScriptableObject* level = nullptr;
  Template levelEndPlatformPrefab;
  const ColorTheme* missionColorTheme = nullptr;

  bool completed = false;

  std::string Title() const;     // translated, or `missionName`
  std::string TitleKey() const;  // key of the name in the texts
};

}  // namespace game
