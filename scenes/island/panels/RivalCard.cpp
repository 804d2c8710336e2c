/*
 * Builds the card of a rival: a pill that is a button as a whole, with a ringed face and a flag on
 * the left and two lines of text beside them. The measures follow from the size in the given
 * layout, so one function serves cards of different sizes. The parts are handed to a
 * RaidNotificationPopup on the button's object, which is returned to the caller with both texts
 * still empty.
 */
#include "engine/scene/GameObject.h"
#include "engine/ui/Stack.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "scenes/island/IslandTemplates.h"
#include "scenes/island/panels/Paint.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

RaidNotificationPopup& AddRivalCard(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue) {
  Button& button = parent.AddChild<Button>(name, layout);
  Rect& card = button.Area();
  kit::AddGround(card, PaintPill);
  auto& notice = button.Object().Add<RaidNotificationPopup>();
  notice.frameButton = button;

  // The sizes come from the layout and not from the finished area, so the layout must state a real
  // width and height. At 150 the face is 134 wide and leaves 8 of the ring visible all round.
  const float height = layout.size.y, face = height - 16;
  Rect& ring = card.AddPanel("Rival", Layout::At({0, 0.5f}, {height, height}, {}));
  // The hue is captured by copy, because the painter runs after this call, when the caller's
  // reference may be gone.
  ring.AddChild<Drawing>("Ring", Layout::Fill()).SetPainter([hue](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({0, -6}, size, size.y / 2, 10, kit::Ink.WithAlpha(0.35f));
    brush.Box(
        {}, size,
        {.top = kit::FaceTop, .bottom = kit::FaceBottom, .rounding = size.y / 2, .edge = 9, .edgeColor = hue.bottom});
  });
  notice.playerIcon = kit::AddPicture(ring, "Face", Layout::Center({face, face}), "avatars/fox");
  notice.playerIcon->SetRounding(face / 2);
  notice.flag = kit::AddPicture(ring, "Flag", Layout::At({1, 0}, {62, 46}, {-8, 4}), "flags/us!");

  // A card of 440 by 150 gives left = 176 and width = 224, with 40 free at the right end.
  const float left = height + 26, width = layout.size.x - left - 40;
  Stack& lines = card.AddChild<Stack>("Lines", {{0, 0}, {0, 1}, {0, 0.5f}, {left, 0}, {width, 0}});
  lines.centered = true;
  lines.gap = 2;
  // At height 150 the lines take 54 and 69, with the gap 125 in all, so they fit the card.
  const Layout line = Layout::Top({width, height * 0.36f}, 0), smaller = Layout::Top({width, height * 0.46f}, 0);
  TextStyle text = kit::Left(kit::Note(height * 0.22f));
  text.align.y = 1;
  notice.title = kit::AddText(lines.Area(), "Title", line, kit::Left(kit::Plain(height * 0.34f)), "", kit::Ink);
  notice.description = kit::AddText(lines.Area(), "Text", smaller, text, "", kit::Soft);
  return notice;
}

}  // namespace scenes
