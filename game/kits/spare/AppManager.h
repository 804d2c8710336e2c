#pragma once
#include "engine/scene/Template.h"
#include "game/Game.h"

namespace game {

// An object of the whole program, in whichever scene it comes first. Later ones go away.
class AppManager : public Component {
 public:
  static Ref<AppManager> Instance();

  Template LoadingScreenPrefab;

 protected:
  void OnCreated() override;
  void OnStart() override;
};

// The objects that a scene shows on usual days and during an event.
class GeoRefs : public Component {
 public:
  Ref<GameObject> GameGeo, EventGameGeo;
};

}  // namespace game
