#pragma once
#include "base/Ref.h"

namespace engine {
class GameObject;
class Material;
class Rect;
}  // namespace engine

namespace scenes {

// Regions of five levels, each with a name, sights and a colour of the sea. Only shown if the configuration has them.
void AddMapZones(engine::GameObject& map, engine::Rect& screen, const base::Ref<engine::Material>& water);

}  // namespace scenes
