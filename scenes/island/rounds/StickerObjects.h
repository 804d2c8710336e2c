#pragma once
#include <string>

namespace engine {
class GameObject;
class Renderer;
class Templates;
}  // namespace engine

namespace scenes {

// A picture on thick paper, one unit high. It faces backwards, with its top up: give it the rotation of a camera to
// face that camera, or turn it by 90 degrees about X to lay it on the ground.
engine::Renderer& AddSticker(engine::GameObject& object, const std::string& sprite);
void AddStickerTemplates(engine::Templates& list);  // "Sticker", without a picture yet

}  // namespace scenes
