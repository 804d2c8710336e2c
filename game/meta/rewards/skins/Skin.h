#pragma once
#include <vector>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class SkinData;

// A ball in the shop. A tap chooses the ball if the player owns it.
class Skin : public Component {
 public:
  // ---- set in the scene ----
  Ref<Picture> skinSprite;
  Ref<GameObject> backGround, locked;                          // shown for an owned ball, and for a locked ball
  Ref<GameObject> selectionSpriteCasualUi, selectionOnUnlock;  // for the chosen ball, and for a new one
  Ref<GameObject> selectionSpriteObject;                       // lit by the lottery
  // backGroundSprite and selectionSprites look different for each type of ball; see SkinManager.
  Ref<Picture> backGroundSprite;
  std::vector<Ref<Picture>> selectionSprites;

  SkinData* CurrentSkinData = nullptr;
  Event<> onLockedClick;

  virtual void Init(SkinData& skin);
  virtual void IncreaseRVValue() {}    // call when the lottery has given the player's video to this ball
  virtual void SetScriptableValues();  // reads the stored flags again
  virtual void KeepPrize();            // stores the lottery's result before it is shown

  void CheckSkinStatus();
  void SelectSkin();
  void RemoveSelection();
  void ChangeLotteryActivation(bool on);
  void UnlockSkin();
  static void TrackUnlock(const SkinData& skin);
  void LaunchUnlockSkinAnimation();

 private:
  Playback unlockSequence_;
};

}  // namespace game
