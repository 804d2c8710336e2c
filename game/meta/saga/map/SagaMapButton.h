#pragma once
#include "game/Game.h"

namespace game {

// Leads out of a level to the map or to the world, for the tab on the same object.
class SagaMapButton : public Component {
 public:
  bool staysOnMap = false;  // of the tab of the map: there also while it is shown

  void GoToSagaMap() { Leave(false); }
  void GoToWorldMap() { Leave(true); }
  void OnSagaMapActiveChanged(bool isActive);

 private:
  void OnStart() override;
  void Leave(bool toWorldMap);
};

}  // namespace game
