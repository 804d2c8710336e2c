/*
 * Builds the two kinds of leaderboard row, a smaller one for rivals and a larger one for the
 * player. Each builder adds a view, a painted ground and the texts and pictures on top, and stores
 * the references in the view that will fill them. The painters and the builders share no constants
 * for the places inside a row, so a number changed in one must be changed in the other. Rivals
 * take their colours from the model shown, while the player's row has fixed ones.
 */
#include "scenes/home/leaderboard/LeaderboardRows.h"

#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/home/leaderboard/LeaderboardPlayerListItemView.h"
#include "game/home/leagues/LeaguesManager.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

namespace {
constexpr Vec2 rivalSize = {940, 116}, playerSize = {1030, 176};

// Takes a corner and a size, while Brush::Box takes two opposite corners.
void PaintPlate(Brush& brush, Vec2 from, Vec2 size, float rounding, Color top, Color bottom) {
  brush.Box(from, from + size, {.top = top, .bottom = bottom, .rounding = rounding});
}

// The ring round a face, or the paper round a flag; painted above the row's picture.
void PaintFrame(Brush& brush, Vec2 middle, float width, Color ring) {
  // This is a full disc, not a hollow ring. The picture lies over its middle: a face 84 wide on a
  // disc of 96 leaves a rim of 6.
  const Vec2 half{width / 2, width / 2};
  Moulded(brush).Shadow(middle - half - Vec2{0, 5}, half * 2, half.x, 8, kit::Ink.WithAlpha(0.35f));
  PaintPlate(brush, middle - half, half * 2, half.x, ring, ring);
}

// The places match those in AddRivalRow. The rank plate spans 12 to 162, so its middle is 87,
// where the rank text stands, and the frame is centred at 226 like the face.
void PaintRival(Brush& brush, Vec2 size, const LeaderboardListItemModel& shown) {
  const Color dark = shown.RankBackgroundColor, light = shown.NameBackgroundColor;
  const Color stone = shown.PictureFrameColor, lip = Mix(light, dark, 0.38f);
  Moulded(brush).Shadow({6, -12}, size - Vec2{12, 0}, 40, 14, dark.WithAlpha(0.4f));
  // The lip lies 8 below the row and the body starts at 4, so a darker strip 12 high shows under
  // the body. It has to be painted before the body.
  PaintPlate(brush, {0, -8}, size, 40, lip, lip);
  brush.Box({0, 4}, size, {.bottom = Mix(light, Color::White, 0.62f), .rounding = 40, .edge = 5});
  PaintPlate(brush, {12, 16}, {150, size.y - 28}, 28, Mix(stone, dark, 0.3f), dark);
  // Asked at each painting. Without profile pictures there is no face, so the frame is left out.
  if (LeaguesManager::useProfilePicture()) PaintFrame(brush, {226, size.y / 2 + 3}, 96, stone);
}

void PaintPlayer(Brush& brush, Vec2 size) {
  const Hue& hue = Hue::Mango;
  Moulded(brush).Shadow({8, -26}, size - Vec2{16, 0}, 60, 26, kit::Ink.WithAlpha(0.45f));
  PaintPlate(brush, {0, -16}, size, 60, hue.lip, hue.lip);
  brush.Box({}, size,
            {.top = Color::Hex("FFE066"),
             .bottom = Color::Hex("FFA21E"),
             .rounding = 60,
             .edge = 8,
             .light = 0.5f,
             .shade = 0.1f});
  PaintPlate(brush, {20, size.y * 0.55f}, {size.x - 40, size.y * 0.36f}, 32, Color::White.WithAlpha(0.3f),
             Color::White.WithAlpha(0.04f));
  // The rank plate spans 26 to 234 and so has its middle at 130, where AddPlayerRow puts the rank.
  PaintPlate(brush, {26, 28}, {208, size.y - 56}, 40, Color::White, Color::Hex("FFF1CC"));
  if (!LeaguesManager::useProfilePicture()) return;
  PaintFrame(brush, {322, size.y / 2}, 140, Color::White);
  // The backing of the face, 124 wide from 260, is centred at 322 like the frame and leaves 8 of
  // the white ring visible.
  PaintPlate(brush, {260, size.y / 2 - 62}, {124, 124}, 62, kit::FaceTop, kit::FaceBottom);
}

// A layout at this distance from the left end of a row, vertically in its middle.
Layout FromLeft(float distance, Vec2 size, float height = 0) {
  return {{0, 0.5f}, {0, 0.5f}, {0.5f, 0.5f}, {distance, height}, size};
}

Picture& AddFlag(Rect& area, float distance, float height, float width) {
  const Vec2 size{width, width * 0.74f}, edge{width * 0.18f, width * 0.18f};
  // The paper comes first and is larger by 0.18 of the width, so it shows as an even border of
  // 0.09 round the flag.
  Picture& paper = area.AddChild<Picture>("Paper", FromLeft(distance, size + edge, height));
  paper.SetRounding(width * 0.24f);
  Picture& flag = area.AddChild<Picture>("Flag", FromLeft(distance, size, height));
  flag.SetRounding(width * 0.17f);
  return flag;
}

// A face with a small flag at its corner, or a large flag instead.
void AddWho(LeaderboardListItemView& row, float distance, float height, float width, float ring) {
  // The face and its small flag hang under one object, pictureGroup, so both can be switched
  // together. The large flag is its sibling and starts switched off, so the row begins with the
  // face.
  Rect& area = *row.Get<Rect>();
  Rect& face = area.AddPanel("Picture", Layout::Fill());
  row.pictureGroup = face.Object();
  row.pictureImage = face.AddChild<Picture>("Face", FromLeft(distance, {width, width}, height));
  row.pictureImage->SetRounding(width / 2);
  // The small flag sits to the lower right, scaled by the ring. For a rival, with a ring of 96, it
  // is 41 wide, 41 to the right of the face's middle and 31 below it.
  row.pictureFlagImage = AddFlag(face, distance + ring * 0.43f, height - ring * 0.32f, ring * 0.43f);
  row.flagImage = area.AddChild<Picture>("Flag", FromLeft(distance, {width, width * 0.74f}, height));
  row.flagImage->SetRounding(width * 0.17f);
  row.flagImage->Object().SetActive(false);
}

// The style comes by value, so the change of alignment doesn't touch the caller's copy.
TextStyle Right(TextStyle style) {
  style.align.x = 1;
  return kit::Grouped(std::move(style));
}

void AddPlaces(LeaderboardPlayerListItemView& row) {
  // Anchored to the upper right corner with its middle 8 above the edge: of its 76 units, 46 stick
  // out over the row and 30 lie within it.
  Rect& badge = row.Get<Rect>()->AddPanel("Places", {{1, 1}, {1, 1}, {0.5f, 0.5f}, {-214, 8}, {200, 76}});
  kit::AddGround(badge, [](Brush& brush, Vec2 size) {
    const Hue& hue = Hue::Leaf;
    Moulded(brush).Shadow({0, -8}, size, 38, 10, kit::Ink.WithAlpha(0.35f));
    brush.Box({}, size, {.top = hue.top, .bottom = hue.bottom, .rounding = 38, .edge = 7});
  });
  Picture& up = kit::AddPicture(badge, "Up", Layout::Center({62, 62}, {-50, 0}), "glyphs/caret-left");
  // A quarter turn clockwise makes the caret that points left point up.
  up.Place().SetLocalRotation(Rotation::Euler(0, 0, -90));
  row.placesText = kit::AddText(badge, "Count", Layout::Center({110, 70}, {28, 0}), kit::Title(54, Hue::Leaf));
  row.places = badge.Object();
}
}  // namespace

LeaderboardListItemView& AddRivalRow(Rect& parent) {
  Rect& area = parent.AddPanel("Rival", Layout::Center(rivalSize));
  area.Object().Add<Group>();
  LeaderboardListItemView& row = area.Object().Add<LeaderboardListItemView>();
  // The painter holds a reference to the row and asks for Shown() whenever it paints, so the
  // colours follow the model. The row must therefore stay alive as long as this ground can paint.
  row.backgroundImage = kit::AddGround(area, [&row](Brush& brush, Vec2 size) { PaintRival(brush, size, row.Shown()); });
  row.rankText = kit::AddText(area, "Rank", FromLeft(87, {138, 70}, 2), kit::Grouped(kit::Plain(46)));
  AddWho(row, 226, 3, 84, 96);
  const Vec2 left{0, 0.5f}, right{1, 0.5f};
  row.playerText =
      kit::AddText(area, "Name", {left, left, left, {318, 2}, {360, 80}}, kit::Left(kit::Plain(50)), "", kit::Ink);
  row.scoreText = kit::AddText(area, "Score", {right, right, right, {-38, 2}, {240, 70}}, Right(kit::Plain(44)));
  return row;
}

LeaderboardPlayerListItemView& AddPlayerRow(Rect& parent) {
  Rect& area = parent.AddPanel("Player", Layout::Center(playerSize));
  LeaderboardPlayerListItemView& row = area.Object().Add<LeaderboardPlayerListItemView>();
  // PaintPlayer needs no model, so backgroundImage isn't set here as it is for a rival.
  kit::AddGround(area, PaintPlayer);
  row.rankText =
      kit::AddText(area, "Rank", FromLeft(130, {190, 90}), kit::Grouped(kit::Plain(68)), "", Color::Hex("A64A00"));
  AddWho(row, 322, 0, 96, 140);
  const Vec2 left{0, 0.5f}, right{1, 0.5f};
  row.playerText =
      kit::AddText(area, "Name", {left, left, left, {428, 0}, {236, 110}}, kit::Left(kit::Title(72, Hue::Mango)));
  row.scoreText =
      kit::AddText(area, "Score", {right, right, right, {-46, 0}, {300, 100}}, Right(kit::Title(66, Hue::Mango)));
  AddPlaces(row);
  return row;
}

}  // namespace scenes
