#pragma once
#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {

// An object that lives as long as the program. The first scene that contains it creates it; later copies destroy
// themselves.
class AppManager : public Component {
 public:
  static Ref<AppManager> Instance();

  Template LoadingScreenPrefab;

 protected:
  void OnCreated() override;
  void OnStart() override;
};

// The objects that a scene shows on ordinary days, and those that it shows during an event.
class GeoRefs : public Component {
 public:
  Ref<GameObject> GameGeo, EventGameGeo;
};

}  // namespace game
