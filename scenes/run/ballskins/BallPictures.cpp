/*
 * Takes portraits of balls, stores them as named sprites, and builds the interface parts around
 * them: places for pictures, a turning preview, a ribbon for the name and the buttons below a won
 * ball. Portraits and places rely on the same `reach`, which makes a ball appear in the width that
 * the caller asked for. The sprite's name links a portrait to its place.
 */
#include "scenes/run/ballskins/BallPictures.h"

#include <algorithm>
#include <cctype>

#include "engine/render/Graphics.h"
#include "engine/scene/Transform.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/run/ballskins/SeasonalSkinPreview.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/ballskins/SkinRewardButtonsTypeSwitch.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

static constexpr float reach = BallReach;
// 3 is the radius that BuildBody gives the body, so the ball fills 3 / 4.65, about 65%, of the
// picture.
static constexpr float share = 3 / reach;  // the ball's share of the picture's width

void TakeSkinPictures() {
  static bool taken = false;
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  // The database is tested first: a call made before it exists does not set `taken`, and a later
  // call can still take the pictures.
  if (!skins || std::exchange(taken, true)) return;
  constexpr int pixels = 256;
  for (const SkinData* skin : skins->Skins()) {
    Graphics::Portray(skin->skinSprite, skin->meshSkinData.meshSkinPrefab, reach, pixels);
  }
}

const SkinData* WornSkin() {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  if (!skins) return nullptr;
  const SkinData* const chosen = skins->GetSkinDataByID(SkinDatabase::WornId());
  // Also covers a saved ID that has no ball in the database.
  return chosen ? chosen : skins->GetSkinDataByID(0);
}

Picture& AddBallPicture(Rect& parent, float width, Vec2 fromMiddle) {
  // Divides by the share to leave room around the ball: a width of 200 needs a picture of 310.
  return parent.AddChild<Picture>("Ball", Layout::Center({width / share, width / share}, fromMiddle));
}

void ShowBall(Picture& place, const std::string& picture, const SkinData& skin, int pixels) {
  ShowBall(place, picture, skin.meshSkinData.meshSkinPrefab, pixels);
}

void ShowBall(Picture& place, const std::string& picture, const Template& ball, int pixels) {
  // Stores the portrait before the place refers to it by name.
  Graphics::Portray(picture, ball, reach, pixels);
  place.SetSprite(picture);
}

SeasonalSkinPreview& AddTurningBall(Picture& place, const std::string& picture, int pixels) {
  constexpr float usualSpin = 72;
  SeasonalSkinPreview& preview = place.Object().Add<SeasonalSkinPreview>();
  preview.target = place;
  preview.picture = picture;
  preview.reach = BallReach;
  preview.textureSize = pixels;
  preview.bobHeight = 0;
  preview.spinSpeed = usualSpin;
  // -72 + 72 * 1 = 0, so the turn is at zero after one second.
  preview.spinStart = -usualSpin;  // faces the player after a second, when it has fully appeared
  return preview;
}

Label& AddBallRibbon(Rect& parent, const Layout& layout) {
  Rect& ribbon = parent.AddPanel("Ribbon", layout);
  kit::AddGround(ribbon, [](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, Hue::Coral); });
  return kit::AddText(ribbon, "Name", Layout::Fill(22), kit::Title(56, Hue::Coral));
}

std::string NameInWords(const SkinData& skin) {
  // "Red Fox" gives the key SKIN_RED_FOX. Without a text for that key, the name from the table is
  // shown.
  std::string key = "SKIN_" + skin.m_SkinName;
  // std::toupper is undefined for negative values, which a plain char can have in names beyond
  // ASCII; hence the unsigned type.
  std::ranges::transform(key, key.begin(), [](unsigned char letter) {
    return letter == ' ' ? '_' : static_cast<char>(std::toupper(letter));
  });
  return LocalizationManager::Capitals(LocalizationManager::GetStringOr(key, skin.m_SkinName));
}

SkinRewardButtonsTypeSwitch& AddTakeOrWear(Rect& parent, const Layout& layout) {
  constexpr float aside = 235;
  GuardedGroup& guard = parent.AddChild<GuardedGroup>("Ways", layout);
  guard.seconds = TapGuard::expected;  // the buttons appear where the player has tapped to open the chest
  Rect& place = guard.Area();
  SkinRewardButtonsTypeSwitch& ways = place.Object().Add<SkinRewardButtonsTypeSwitch>();
  // NEXT goes as far to the left as EQUIP is to the right. With buttons 430 wide, their inner
  // edges are then at -20 and 20, which leaves a gap of 40.
  ways.besideTheOther = -aside;
  // Adds one complete set of buttons for a pair of colours. Each call appends one button to each
  // list, so the order of the three calls ties the index in the lists to the type. Both NEXT
  // buttons of a set have the same place and must not be shown together.
  const auto add = [&](const Hue& takeHue, const Hue& wearHue) -> GameObject& {
    Rect& buttons = place.AddPanel("Layout", Layout::Fill());
    const Layout middle = Layout::Center({430, 150});
    ways.chestClaimButtons.push_back(kit::AddButton(buttons, "Next", middle, takeHue, Say("NEXT")));
    ways.onlyButtons.push_back(kit::AddButton(buttons, "Next", middle, Hue::Mango, Say("NEXT")));
    ways.chestEquipButtons.push_back(
        kit::AddButton(buttons, "Equip", Layout::Center({430, 150}, {aside, 0}), wearHue, Say("EQUIP")));
    return buttons.Object();
  };
  ways.type0 = add(Hue::Mango, Hue::Milk);
  ways.type1 = add(Hue::Mango, Hue::Leaf);
  ways.type2 = add(Hue::Milk, Hue::Mango);
  // Hides the sets but not the guard around them; they appear once this object is made active.
  place.Object().SetActive(false);
  return ways;
}

}  // namespace scenes
