#pragma once
#include <vector>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class SkinData;

// A ball in the shop. A tap chooses the ball if the player owns it.
class Skin : public Component {
 public:
  // ---- set in the scene ----
  Ref<Picture> skinSprite;
  Ref<GameObject> backGround, locked;                          // shown for an owned ball, and for a locked ball
  Ref<GameObject> selectionSpriteCasualUi, selectionOnUnlock;  // for the chosen ball, and for a new one
  Ref<GameObject> selectionSpriteObject;                       // the light that the lottery moves from ball to ball
  // backGroundSprite and selectionSprites look different for each type of ball; see SkinManager.
  Ref<Picture> backGroundSprite;
  std::vector<Ref<Picture>> selectionSprites;

  SkinData* CurrentSkinData = nullptr;
  Event<> onLockedClick;

  virtual void Init(SkinData& skin);
  // For balls that cost several videos: counts a video. Call when the lottery has stopped at this ball after a video.
  virtual void IncreaseRVValue() {}
  virtual void SetScriptableValues();  // reads from the preferences whether the ball is owned and chosen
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
