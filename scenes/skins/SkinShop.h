#pragma once

namespace engine {
class GameObject;
class Scene;
class Templates;
}  // namespace engine
namespace game {
class mc;
}

namespace scenes {

void AddSkinShop(engine::Scene& scene, engine::GameObject& hud, game::mc& ball);  // opens above the level
void AddSkinShopPopup(engine::Templates& templates);

}  // namespace scenes
