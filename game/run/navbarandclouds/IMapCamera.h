#pragma once
#include "game/common/helpers/SingletonMB.h"

namespace game {

// The map, which the navigation bar uncovers at the start.
class IMapCamera : public KnownFromStart<IMapCamera> {
 public:
  Ref<engine::Camera> Camera;  // disabled until the navigation bar exists
};

}  // namespace game
