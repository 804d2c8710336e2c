#pragma once
#include <string>

namespace engine {
class GameObject;
class Renderer;
class Templates;
}  // namespace engine

namespace scenes {

// A picture on thick paper, one unit high. It faces backwards, with its top up: it stands before a camera that has the
// same rotation, and turned by 90 degrees about X it lies on the ground.
engine::Renderer& AddSticker(engine::GameObject& object, const std::string& sprite);
void AddStickerTemplates(engine::Templates& list);  // "Sticker", which waits for its picture

}  // namespace scenes
