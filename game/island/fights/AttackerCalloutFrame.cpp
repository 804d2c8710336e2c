#include "game/island/fights/AttackerCalloutFrame.h"

#include "engine/render/Cutout.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {

void AttackerCalloutFrame::SetData(const std::string& picture, Vec3 position) {
  Object().SetActive(!picture.empty());
  if (picture.empty()) return;
  Place().SetPosition(position);
  constexpr Vec2 size = {128, 128};
  playerSpriteRenderer->SetSprite(picture, size, size * 0.5f);
}

}  // namespace game
