#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/rewards/skins/SkinData.h"

namespace engine {
class Templates;
}

namespace game {
class SkinRewardButtonsTypeSwitch;
class SeasonalSkinPreview;
}  // namespace game

namespace scenes {

void AddSkinCells(engine::Templates& templates);  // "Skin cell" and "Video skin cell"

inline constexpr float BallReach = 4.65f;  // what a ball's picture shows, in the measure of its template

// Pictures of all balls, made by the game itself when the shop is opened first.
void TakeSkinPictures();

// The ball that the player wears, and the usual one for a ball that only a newer release has; none without any.
const game::SkinData* WornSkin();

// A ball so wide in its parent's middle, or so far from it. Each place shows it by a picture of its own.
engine::Picture& AddBallPicture(engine::Rect& parent, float width, base::Vec2 fromMiddle = {});
void ShowBall(engine::Picture& place, const std::string& picture, const game::SkinData& skin, int pixels);
void ShowBall(engine::Picture& place, const std::string& picture, const engine::Template& ball, int pixels);

// The same ball as it turns. `picture` is its name: another one for each place.
game::SeasonalSkinPreview& AddTurningBall(engine::Picture& place, const std::string& picture, int pixels);

engine::Label& AddBallRibbon(engine::Rect& parent, const engine::Layout& layout);  // for the name of one that was won
std::string NameInWords(const game::SkinData& skin);  // in capitals, in the player's language

// Under a ball that was won: NEXT, and EQUIP to its right. The configuration chooses which of them is the main one.
game::SkinRewardButtonsTypeSwitch& AddTakeOrWear(engine::Rect& parent, const engine::Layout& layout);

}  // namespace scenes
