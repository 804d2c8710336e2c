#pragma once
#include "engine/ui/Rect.h"
#include "game/meta/rewards/SkinData.h"

namespace engine {
class Templates;
}

namespace scenes {

void AddSkinCells(engine::Templates& templates);  // "Skin cell" and "Video skin cell"

// Pictures of all balls, made by the game itself when the shop is opened first.
void TakeSkinPictures();
inline constexpr float skinReach = 4.65f;          // what such a picture shows, as units of the ball's template
inline constexpr float skinShare = 3 / skinReach;  // the ball's part of its width

std::string NameInWords(const game::SkinData& skin);  // in capitals, in the player's language

}  // namespace scenes
