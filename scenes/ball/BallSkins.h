#pragma once
#include "game/meta/rewards/skins/SkinDatabase.h"

namespace engine {
class Templates;
struct Skin;
}  // namespace engine

// All balls that can be won: how each looks, what trail it leaves, how it lands and how it is unlocked. Colours,
// patterns and trails are in assets/skins.json, ways to get them in assets/tables/skins.json.
namespace scenes {

game::SkinDatabase::Assets LoadSkins();
void AddSkinTemplates(engine::Templates& list);

inline constexpr int splatShapes = 6;  // that the material "splat" has

// The ball as it was in the level, which colours those that have no colours of their own.
engine::Template BallAsPlayed(const game::SkinData& skin);

}  // namespace scenes
