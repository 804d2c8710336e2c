#pragma once
#include "game/Game.h"

namespace game {

// Beside the offer to go on after a fall: what the player would lose in a level for a country quest.
class WorldMapQuestGameOver : public Component {
 public:
  Ref<GameObject> GOContainer;  // placed by the author
  Ref<GameObject> GOThickWhenCompleted, GOReviveToCompleteText;
  Ref<Picture> flag;  // of the country; may be missing
  Ref<Label> TXTDescription, TXTProgress;
  Ref<Slider> ProgressFillUp;
  float FillupAnimationDur = 0.5f;

 private:
  void OnEnabled() override;
};

}  // namespace game
