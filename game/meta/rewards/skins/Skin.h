#pragma once
#include <vector>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class SkinData;

// A ball in the shop: a tap puts it on when the player has it.
class Skin : public Component {
 public:
  // ---- placed by the author ----
  Ref<Picture> skinSprite;
  Ref<GameObject> backGround, locked;                          // of one that he has, of one that he has not
  Ref<GameObject> selectionSpriteCasualUi, selectionOnUnlock;  // it is worn, it is new
  Ref<GameObject> selectionSpriteObject;                       // shines while the lottery looks at it
  Ref<Picture> backGroundSprite;                               // these look as its kind does, see SkinManager
  std::vector<Ref<Picture>> selectionSprites;

  SkinData* CurrentSkinData = nullptr;
  Event<> onLockedClick;

  virtual void Init(SkinData& skin);
  virtual void IncreaseRVValue() {}    // a video was watched for it
  virtual void SetScriptableValues();  // reads its flags again
  virtual void KeepPrize();            // stores what the lottery will give, before it is shown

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
