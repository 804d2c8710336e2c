#pragma once
#include <vector>

#include "game/Game.h"
#include "game/levels/LevelType.h"

namespace game {
struct LevelGroupScriptableObject;
struct LevelScriptableObject;

// Chooses the level that is played and has it built into the tower. Levels and groups live as long as the game, except
// those that are made while it runs.
class LevelManager : public Component {
 public:
  inline static Ref<LevelManager> instance;

  int defaultLevelGroup = 26;  // when the configuration asks for a group that there is not
  std::vector<const LevelGroupScriptableObject*> levelGroupScriptableObjects;
  std::vector<const LevelGroupScriptableObject*> bossGroupScriptableObjects;
  std::vector<const LevelGroupScriptableObject*> asmrGroupScriptableObjects;

  LevelType levelType = LevelType::NORMAL;
  int exoticLevelNumber = -1;  // of the boss or bonus level
  bool isBonus = false;

  static LevelType CurrentType();  // NORMAL without a level manager

  void CreateLevelByLevelIndex(int index, bool isRewardLevelEnd);
  void CreateLevelFromScriptableObject(const LevelScriptableObject& level, bool isRewardLevelEnd);
  void CreateBossLevelFromScriptableObject(int index, bool isRewardLevelEnd);
  void CreateAsmrLevelFromScriptableObject(int index, bool isRewardLevelEnd);
  void CreateMissionLevelFromScriptableObject(const LevelScriptableObject& level);
  void PrepareForNewLevel();

  // What would be built, without building it; null when there is nothing.
  const LevelScriptableObject* TryResolveSelectedLevelForReuse() const;
  const LevelScriptableObject* TryResolveNormalLevelForReuse(int index) const;
  const LevelScriptableObject* CurrentLevelSO() const { return current; }
  const LevelGroupScriptableObject* CurrentGroup() const { return currentGroup; }

 protected:
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  const LevelScriptableObject* current = nullptr;
  const LevelGroupScriptableObject* currentGroup = nullptr;
};

}  // namespace game
