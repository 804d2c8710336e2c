#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/common/Game.h"
#include "game/common/config/LevelType.h"

namespace game {
struct LevelGroupScriptableObject;
struct LevelScriptableObject;

// Chooses the level and has it built into the tower. Levels and groups live as long as the game, except for a randomly
// generated level, which is deleted when the next level is prepared.
class LevelManager : public Component {
 public:
  static Ref<LevelManager> Instance() { return instance_; }
  using Groups = std::vector<const LevelGroupScriptableObject*>;

  LevelManager();
  ~LevelManager() override;

  int defaultLevelGroup = 26;  // used if the configuration names an unknown group
  Groups levelGroupScriptableObjects;
  Groups bossGroupScriptableObjects;
  Groups asmrGroupScriptableObjects;  // bonus levels

  LevelType levelType = LevelType::NORMAL;  // type of the current level
  int exoticLevelNumber = -1;               // index of the boss or bonus level; -1 in all others
  bool isBonus = false;

  // Both are about the level that the tower shows, also after its win. LevelChoice knows the next one.
  static LevelType CurrentType();  // NORMAL if there is no level manager
  static bool IsOnPath();          // false in bonus, boss and mission levels

  void CreateLevelByLevelIndex(int index, bool isRewardLevelEnd);
  void CreateLevelFromScriptableObject(const LevelScriptableObject& level, bool isRewardLevelEnd);
  void CreateBossLevelFromScriptableObject(int index, bool isRewardLevelEnd);
  void CreateAsmrLevelFromScriptableObject(int index, bool isRewardLevelEnd);
  void CreateMissionLevelFromScriptableObject(const LevelScriptableObject& level);
  void PrepareForNewLevel();

  // Return the chosen level without building it. Null if it does not exist; another level is then built in its place.
  const LevelScriptableObject* TryResolveSelectedLevelForReuse() const;
  const LevelScriptableObject* TryResolveNormalLevelForReuse(int index) const;
  const LevelScriptableObject* CurrentLevelSO() const { return current_; }
  const LevelGroupScriptableObject* CurrentGroup() const { return currentGroup_; }

  // For authors of levels: logs rings that a level of the first group names but that do not exist.
  void Check() const;

  // ---- for callers outside this game ----
  const LevelScriptableObject* TryFindLevelScriptableObjectByName(const std::string& name) const;

 protected:
  void OnCreated() override;
  void OnDestroyed() override { ReleaseRuntimeLevel(); }

 private:
  int GetGroupIndex() const;
  const LevelGroupScriptableObject* GroupToPlay(int group) const;
  void SetType(LevelType type);  // also sets the type for LevelDataBuilder
  void Play(const LevelScriptableObject& level, LevelType type);
  void CreateExoticLevel(LevelType type, const Groups& groups, int group, int index);
  void ReleaseRuntimeLevel();

  inline static Ref<LevelManager> instance_;
  const LevelScriptableObject* current_ = nullptr;
  const LevelGroupScriptableObject* currentGroup_ = nullptr;
  std::unique_ptr<const LevelScriptableObject> ownedRuntimeLevel_;
};

}  // namespace game
