#pragma once
// Lets game code write the names of base and engine without a prefix.
#include "base/Maths.h"
#include "base/Ref.h"
#include "engine/scene/Component.h"

namespace engine {
class Body;
class Button;
class Camera;
class Collider;
class GameObject;
class Group;
class Label;
class Light;
class Material;
class Mesh;
class Particles;
class Picture;
class Rect;
class Renderer;
class Scene;
class ScrollList;
class Slider;
class Sound;
class Template;
}  // namespace engine

namespace game {
using namespace base;
using namespace engine;
}  // namespace game
