#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The home screen of players who fill countries: the outline of the present one, as full as it is.
class WorldV3HomeController : public SingletonMB<WorldV3HomeController> {
 public:
  void SetHomeVisibility(bool isVisible);
  bool IsHomeVisible() const { return isVisible; }
  void UpdateHome();  // country and progress as they are now; it may be another country than before

 private:
  bool isVisible = false;
};

}  // namespace game
