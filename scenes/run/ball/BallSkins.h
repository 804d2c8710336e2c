#pragma once
#include "game/run/ballskins/SkinDatabase.h"

namespace engine {
class Templates;
struct Skin;
}  // namespace engine

// All balls that the player can win. Their colours, patterns, trails and splats are in assets/skins/looks.json, the
// ways to unlock them in assets/tables/skins.json.
namespace scenes {

game::SkinDatabase::Assets LoadSkins();
void AddSkinTemplates(engine::Templates& list);

inline constexpr int splatShapes = 6;  // number of shapes in the material "splat"

// The ball as it looked in the level: a skin without colours of its own has those of the level.
engine::Template BallAsPlayed(const game::SkinData& skin);

}  // namespace scenes
