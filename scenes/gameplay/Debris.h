#pragma once

namespace engine {
class Scene;
}

namespace scenes {

void AddDebris(engine::Scene& scene);  // what flies about when a ring breaks; a tower needs one

}  // namespace scenes
