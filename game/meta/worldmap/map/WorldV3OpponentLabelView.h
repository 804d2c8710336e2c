#pragma once
#include "game/Game.h"

namespace game {
struct WorldV3PlayerModel;

// Says whose country the player takes. On the label's own object; hidden until SetEnabled.
class WorldV3OpponentLabelView : public Component {
 public:
  Ref<Label> labelText, opponentNameText;  // placed by the author
  Ref<Picture> profileImage;

  void Initialize();  // once; SetEnabled and its start do it, too
  void SetEnabled(bool isEnabled);
  void SetPlayer(const WorldV3PlayerModel& player, const std::string& label);  // one without a name hides it

 private:
  void OnStart() override { Initialize(); }
  bool isInitialized_ = false;
};

}  // namespace game
