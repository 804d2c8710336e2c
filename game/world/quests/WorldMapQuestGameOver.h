#pragma once
#include "game/common/Game.h"

namespace game {

// Shows beside the revive offer what the player would lose in a quest's level.
class WorldMapQuestGameOver : public Component {
 public:
  // ---- set in the scene ----
  Ref<GameObject> GOContainer;  // everything; hidden outside of quests
  Ref<GameObject> GOThickWhenCompleted, GOReviveToCompleteText;
  Ref<Picture> flag;  // of the country; may be null
  Ref<Label> TXTDescription, TXTProgress;
  Ref<Slider> ProgressFillUp;
  float FillupAnimationDur = 0.5f;

 private:
  void OnEnabled() override;
};

}  // namespace game
