#pragma once
#include "game/common/Game.h"

namespace game {

// Leaves the level for the map or the world. Add this component to the object of a tab.
class SagaMapButton : public Component {
 public:
  bool staysOnMap = false;  // for the map's tab: visible also while the map is shown

  void GoToSagaMap() { Leave(false); }
  void GoToWorldMap() { Leave(true); }
  void OnSagaMapActiveChanged(bool isActive);

 private:
  void OnStart() override;
  void Leave(bool toWorldMap);
};

}  // namespace game
