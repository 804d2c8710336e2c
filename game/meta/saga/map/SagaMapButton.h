#pragma once
#include "game/Game.h"

namespace game {

// Leads out of a level to the map or to the world, for the tab on the same object.
class SagaMapButton : public Component {
 public:
  void GoToSagaMap() { Leave(false); }
  void GoToWorldMap() { Leave(true); }

 private:
  void OnStart() override;
  void Leave(bool toWorldMap);
};

}  // namespace game
