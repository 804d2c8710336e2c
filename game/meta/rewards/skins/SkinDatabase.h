#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/rewards/skins/SkinData.h"

namespace game {

// Every ball that there is, in the order of their names, and which of them the player has. Lives as long as the
// program. Looking for something loads them when nobody has; lists of nothing are none.
class SkinDatabase : public SingletonMB<SkinDatabase> {
 public:
  using Assets = std::vector<std::unique_ptr<SkinData>>;
  std::function<Assets()> loadAssets;  // placed by the author; 0 is the ball of a new player and has to exist

  const std::vector<SkinData*>& Skins();
  void EnsureLoaded() { LoadSkinData(); }
  void LoadSkinData();           // all at once, with their flags; nothing when they are there
  Routine LoadRoutine();         // the same for the start screen, which then draws a frame
  void SetScriptableSkinData();  // reads the flags again, also for badges; call it when the preferences have changed

  void Choose(SkinData& skin);  // the player wears it from now on; who shows the ball has to look again
  static int WornId();          // the chosen one, or the first while the shop is switched off

  bool IsUnlocked(int id);
  SkinData* GetSkinData(int id);  // logs when there is none
  SkinData* GetSkinDataByID(int id);
  std::vector<SkinData*> GetSkinDatasByIDClamp(int maxId);
  std::vector<SkinData*> GetSkinDataByType(ESkinType type);
  std::vector<SkinData*> GetLockedSkinDataByType(ESkinType type);
  SkinData* GetRandomLockedSkinData();
  bool HasUnlockedNewSkin();  // one that he has not looked at; also refreshes the badges that say so
  float GetUnlockedSkinAmount();

 private:
  void OnCreated() override;
  template <class Condition>
  std::vector<SkinData*> Filter(Condition condition);

  Assets skins_;
  std::vector<SkinData*> sorted_;
};

}  // namespace game
