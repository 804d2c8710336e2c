#pragma once
#include "game/common/Game.h"

namespace game {
struct WorldV3PlayerModel;

// Names the rival whose country the player takes. Add this component to the label's own object. Hidden until
// SetEnabled.
class WorldV3OpponentLabelView : public Component {
 public:
  Ref<Label> labelText, opponentNameText;  // set in the scene
  Ref<Picture> profileImage;

  void Initialize();  // the first call hides the label; SetEnabled and OnStart call it
  void SetEnabled(bool isEnabled);
  // Sets the rival, and the text `label` above the name. Call SetEnabled(true) before. Hides the view again if the
  // rival has no name.
  void SetPlayer(const WorldV3PlayerModel& player, const std::string& label);

 private:
  void OnStart() override { Initialize(); }
  bool isInitialized_ = false;
};

}  // namespace game
