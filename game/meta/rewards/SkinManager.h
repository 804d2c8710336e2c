#pragma once
#include <optional>

#include "base/Event.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"

namespace game {
struct PlayerEffectsProfile;

struct MeshSkinData {
  Template m_MeshSkinPrefab = {};  // may have a SkinVisual
  const PlayerEffectsProfile* effectsProfile = nullptr;
  bool OverrideColor = false;                                            // plain splats take the colour of the ball
  std::optional<int> m_MeshSplashSprite = {}, MeshSplashSpriteNew = {};  // shapes of its splats
};

// What the ball wears.
struct SkinData {
  int m_ID = 0;
  MeshSkinData m_MeshSkinData;
};

class SkinManager : public BaseSceneManager<SkinManager> {
 public:
  inline static Event<const SkinData*> OnMCSkinChanged;

  int currentSkin = 0;
  int currentSkinPlatform = 0;
  Ref<GameObject> m_CurrentMeshSkin;  // the ball's body as it is now

  const SkinData* GetSkinData() const { return &plain; }  // of the current skin
  bool ApplyThemeSkin(const Template&) { return false; }  // worn while a level has it
  void ClearThemeSkin() {}
  static int StartingSkinId() { return Preferences::GetInt("VTL_StartingSkinId", 0); }

 private:
  inline static const SkinData plain;
};

}  // namespace game
