#pragma once

namespace engine {
class Scene;
}

namespace scenes {

void AddDebris(engine::Scene& scene);  // fragments of broken rings; every tower needs them

}  // namespace scenes
