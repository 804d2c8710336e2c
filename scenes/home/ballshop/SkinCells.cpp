// The balls on the pages of the shop.
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/home/ballshop/RVSkin.h"
#include "game/parts/widgets/ButtonTween.h"
#include "scenes/home/ballshop/BallShopTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/ballskins/BallPictures.h"

namespace scenes {
using namespace game;

namespace {
constexpr Vec2 cellSize = {296, 284};
constexpr float rounding = 44;

Drawing::Painter Field(const char* top, const char* bottom, const char* edge, float width) {
  const BoxStyle style{.top = Color::Hex(top),
                       .bottom = Color::Hex(bottom),
                       .rounding = rounding,
                       .edge = width,
                       .edgeColor = Color::Hex(edge)};
  return [style](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({4, -12}, size - Vec2{8, 0}, rounding, 12, Color::Hex("6A5BC8").WithAlpha(0.25f));
    brush.Box({}, size, style);
    const float width = size.x * 0.42f;
    Moulded(brush).Shadow({(size.x - width) / 2, size.y * 0.25f}, {width, 20}, 10, 12, kit::Ink.WithAlpha(0.35f));
  };
}

Rect& AddField(Rect& cell, const char* name, const Drawing::Painter& painter) {
  Drawing& field = cell.AddChild<Drawing>(name, Layout::Fill());
  field.SetPainter(painter);
  return field.Area();
}

// Shines while the lottery passes this ball.
void PaintLight(Brush& brush, Vec2 size) {
  const Color light = Color::Hex("8B5CFF");
  brush.Box(Vec2{-14, -14}, size + Vec2{14, 14},
            {.top = light.WithAlpha(0.5f), .bottom = light.WithAlpha(0.5f), .rounding = rounding + 14, .softness = 16});
  brush.Box({}, size,
            {.top = Color::Hex("D9C7FF"),
             .bottom = Color::Hex("B79AFF"),
             .rounding = rounding,
             .edge = 10,
             .edgeColor = light});
}

void AddLock(Rect& cell) {
  Rect& sign = cell.AddPanel("Lock", Layout::Bottom({108, 52}, 14));
  kit::AddGround(sign, [](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("B7A6EE"), .bottom = Color::Hex("9581DC"), .rounding = 26, .light = 0.35f});
  });
  kit::AddPicture(sign, "Picture", Layout::Center({36, 36}), "glyphs/lock");
}

void BuildCell(GameObject& object, Skin& skin) {
  Rect& cell = object.Add<Button>().Area();
  object.Add<ButtonTween>();
  cell.SetLayout(Layout::Center(cellSize));
  Rect& locked = AddField(cell, "Locked", Field("F6F2FF", "E4DCF8", "FFFFFF", 6));
  AddLock(locked);
  skin.locked = locked.Object();
  Rect& owned = AddField(cell, "Owned", Field("FFFFFF", "EBE3FC", "FFFFFF", 6));
  kit::AddText(owned, "Text", Layout::Bottom({250, 40}, 14), kit::Note(28), Say("OWNED"), Color::Hex("9A8EC8"));
  skin.backGround = owned.Object();
  Rect& chosen = AddField(cell, "Chosen", Field("FFE08A", "FFC24A", "FF9A16", 9));
  kit::AddTick(chosen, Layout::TopRight({72, 72}, {-10, -12}));
  skin.selectionSpriteCasualUi = chosen.Object();
  skin.selectionSpriteObject = AddField(cell, "Light", PaintLight).Object();
  skin.selectionSpriteObject->SetActive(false);
  skin.skinSprite = AddBallPicture(cell, 172, {0, 18});
  Label& news = kit::AddBadge(cell, "New", Layout::TopRight({56, 56}, {-6, -8}));
  news.SetText("!");
  skin.selectionOnUnlock = news.Place().Parent()->Object();
  object.Get<Button>()->Clicked.Add(&skin, &Skin::SelectSkin);
}

void BuildVideoCell(GameObject& object) {
  RVSkin& skin = object.Add<RVSkin>();
  BuildCell(object, skin);
  Rect& count = object.Get<Rect>()->AddPanel("Videos", Layout::Bottom({170, 56}, 14));
  kit::AddGround(count, [](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Hue::Grape.top, .bottom = Hue::Grape.bottom, .rounding = 28, .light = 0.4f});
  });
  kit::AddPicture(count, "Picture", Layout::At({0, 0.5f}, {36, 36}, {24, 0}), "glyphs/monitor-play");
  RVPanel& panel = count.Object().Add<RVPanel>();
  panel.rVShownTxt = kit::AddText(count, "Count", Layout::At({1, 0.5f}, {92, 44}, {16, 0}), kit::Title(36, Hue::Grape));
  skin.rVPanel = panel;
}
}  // namespace

void AddSkinCells(Templates& templates) {
  templates.Add("Skin cell", [](GameObject& object) { BuildCell(object, object.Add<game::Skin>()); });
  templates.Add("Video skin cell", BuildVideoCell);
}

}  // namespace scenes
