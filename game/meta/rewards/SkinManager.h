#pragma once
#include "base/Event.h"
#include "engine/platform/Preferences.h"
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"

namespace game {
struct PlayerEffectsProfile;

// What the ball wears.
struct SkinData {
  const PlayerEffectsProfile* effectsProfile = nullptr;
};

class SkinManager : public BaseSceneManager<SkinManager> {
 public:
  inline static Event<const SkinData*> OnMCSkinChanged;

  int currentSkin = 0;
  int currentSkinPlatform = 0;

  const SkinData* GetSkinData() const { return nullptr; }
  static int StartingSkinId() { return Preferences::GetInt("VTL_StartingSkinId", 0); }
};

}  // namespace game
