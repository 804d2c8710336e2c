#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/ballskins/SkinData.h"

namespace game {

// All balls, sorted by name, with their stored state. Lives as long as the program. Queries load the balls on first
// use.
class SkinDatabase : public SingletonMB<SkinDatabase> {
 public:
  using Assets = std::vector<std::unique_ptr<SkinData>>;
  std::function<Assets()> loadAssets;  // set in the scene; must include id 0, the ball of a new player

  const std::vector<SkinData*>& Skins();
  void EnsureLoaded() { LoadSkinData(); }
  void LoadSkinData();    // loads the balls, if they are not loaded yet
  Routine LoadRoutine();  // for the start screen: loads the balls; if they are loaded, reads their stored state again
  // Reads the stored state of all balls again and updates badges. Call after changing it in the preferences.
  void SetScriptableSkinData();

  // Stores that the player has chosen this ball. Only this function does, wherever the player chooses. The caller must
  // update visible balls.
  void Choose(SkinData& skin);
  static int WornId();  // the chosen ball, or 0 while the shop is disabled

  bool IsUnlocked(int id);
  SkinData* GetSkinData(int id);  // null if there is none, with a log entry
  SkinData* GetSkinDataByID(int id);
  std::vector<SkinData*> GetSkinDatasByIDClamp(int maxId);
  std::vector<SkinData*> GetSkinDataByType(ESkinType type);
  std::vector<SkinData*> GetLockedSkinDataByType(ESkinType type);
  bool HasUnlockedNewSkin();      // true if the player owns a ball and has never chosen it; also updates badges
  void MarkAllSeen();             // call when the player has seen the shop; also updates badges
  bool HasUnseenSkin();           // true if the player has got a ball since the last call of MarkAllSeen
  float GetUnlockedSkinAmount();  // as a share of all balls, 0 to 1

  // ---- for callers outside this game ----
  SkinData* GetRandomLockedSkinData();

 private:
  void OnCreated() override;
  template <class Condition>
  std::vector<SkinData*> Filter(Condition condition);

  Assets skins_;
  std::vector<SkinData*> sorted_;
};

}  // namespace game
