#pragma once

namespace engine {
class GameObject;
}
namespace game {
class SagaMapCameraController;
}

namespace scenes {

// The view over the map: a point that glides along the path, with the camera high behind it.
game::SagaMapCameraController& AddMapCamera(engine::GameObject& map);

}  // namespace scenes
