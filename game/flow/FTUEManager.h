#pragma once
#include "game/Game.h"

namespace game {

// Tells analytics how far a new player gets in the first levels.
class FTUEManager : public Component {
 public:
  void OnLoadLevel();  // a level waits for the first touch; once for each

 protected:
  void OnStart() override;

 private:
  void OnBreakPlatform();
};

}  // namespace game
