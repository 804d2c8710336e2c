#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/run/ballskins/SkinData.h"

namespace game {
class SkinRewardButtonsTypeSwitch;
class SeasonalSkinPreview;
}  // namespace game

namespace scenes {

inline constexpr float BallReach = 4.65f;  // `reach` for Graphics::Portray, with room for caps and wings

// Makes pictures of all balls. Called when the shop is first opened.
void TakeSkinPictures();

// The player's ball. Returns the default ball if this release does not know the player's ball, and null if there are no
// balls.
const game::SkinData* WornSkin();

// Adds an empty place for the picture of a ball, at this distance from the parent's middle. `width` is that of the
// ball; the picture is wider. ShowBall then takes a picture of the ball, stores it as the sprite `picture`, and shows
// it there. Use another name for each place.
engine::Picture& AddBallPicture(engine::Rect& parent, float width, base::Vec2 fromMiddle = {});
void ShowBall(engine::Picture& place, const std::string& picture, const game::SkinData& skin, int pixels);
void ShowBall(engine::Picture& place, const std::string& picture, const engine::Template& ball, int pixels);

// Lets `place` show a turning ball as soon as the caller passes one to Show of the returned object. `picture` must be a
// different name for each place.
game::SeasonalSkinPreview& AddTurningBall(engine::Picture& place, const std::string& picture, int pixels);

engine::Label& AddBallRibbon(engine::Rect& parent, const engine::Layout& layout);  // for the name of a won ball
std::string NameInWords(const game::SkinData& skin);  // in capitals, in the player's language

// The buttons below a won ball: NEXT, and EQUIP to its right. The configuration chooses the main one.
game::SkinRewardButtonsTypeSwitch& AddTakeOrWear(engine::Rect& parent, const engine::Layout& layout);

}  // namespace scenes
