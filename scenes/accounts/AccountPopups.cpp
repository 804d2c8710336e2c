/*
 * Builds four account popups and registers a builder for each under its request. The merge popup
 * has two equal cards, and its builder hands their parts to one view as a current and an incoming
 * side. The other three share one builder and one view type and differ only in title, text, yes
 * caption and picture. Both kinds are put together the same way: make the group, add the view,
 * fill its fields while the widgets are created, then give the panel to the transition.
 */
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/accounts/linkanddelete/AccountDeleteConfirmPopupView.h"
#include "game/accounts/linkanddelete/AccountMergePopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupTransition.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
// The negative margin lets the button reach 600 beyond the screen area on each side. The builders
// add it before the panel, so that the panel lies over it.
Button& AddBackground(Rect& screen) { return screen.AddChild<Button>("Background", Layout::Fill(-600)); }

// ---- the choice between two accounts ----

struct Side {
  Rect& card;
  Picture& glow;
  Label& level;
  Button& keep;
};

// The stone of a level, as on the map.
void PaintToken(Brush& brush, Vec2 size) {
  // Draws one circle: share is its part of the full width, and height moves it off the middle. For
  // a size of 184 and a share of 0.8, half is 73.6 around a middle of 92, so the circle spans 18.4
  // to 165.6 across.
  const auto disc = [&](float share, float height, const char* top, const char* bottom) {
    const Vec2 half = size * (share / 2), middle = size * 0.5f + Vec2{0, height};
    brush.Box(middle - half, middle + half,
              {.top = Color::Hex(top), .bottom = Color::Hex(bottom), .rounding = half.x, .light = 0.3f});
  };
  Moulded(brush).Shadow({0, -14}, size, size.x / 2, 14, kit::Ink.WithAlpha(0.3f));
  // Drawn from back to front, so the order matters: the disc at -8 shows only as a rim beyond the
  // white one, and the one at -4 does the same for the yellow face.
  disc(1, -8, "D9CFF3", "C9BDEB");
  disc(1, 0, "FFFFFF", "FFFFFF");
  disc(0.8f, -4, "D97E00", "D97E00");
  disc(0.8f, 2, "FFC945", "FFA81E");
}

// Both cards come from here, so they stay alike in size and inner layout. With x at -214 and 214
// and a width of 400, each card starts 14 from the middle of the panel, which leaves a gap of 28
// between them.
Side AddSide(Rect& panel, const char* name, float x, const Hue& hue, const char* sprite, const char* caption) {
  Rect& card = kit::AddRow(panel, name, Layout::Center({400, 620}, {x, -80}), hue);
  Picture& glow = kit::AddPicture(card, "Glow", Layout::Top({440, 440}, 56), "sprites/glow");
  glow.SetTint(Hue::Mango.top);
  kit::AddTile(card, "Tile", Layout::Top({84, 84}, 28), hue, sprite);
  kit::AddText(card, "Whose", Layout::Top({360, 56}, 122), kit::Plain(42), Say(caption), kit::Ink);
  Rect& token = card.AddPanel("Token", Layout::Top({184, 184}, 196));
  token.AddChild<Drawing>("Disc", Layout::Fill()).SetPainter(PaintToken);
  Label& level = kit::AddText(token, "Level", Layout::Center({140, 110}), kit::Title(84, Hue::Mango));
  Button& keep = kit::AddButton(card, name, Layout::Bottom({344, 118}, 32), Hue::Leaf, Say("ACCOUNT_MERGE_KEEP"));
  return {card, glow, level, keep};
}

void BuildMerge(GameObject& object) {
  Rect& screen = object.Add<Group>().Area();
  AccountMergePopupView& view = object.Add<AccountMergePopupView>();
  view.backgroundButton = AddBackground(screen);
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({940, 960}), Say("ACCOUNT_MERGE"));
  kit::AddText(panel, "Text", Layout::Top({800, 110}, 96), kit::Note(38), Say("ACCOUNT_MERGE_TEXT"), kit::Soft);
  const Side here = AddSide(panel, "Keep this device", -214, Hue::Grape, "glyphs/user", "ACCOUNT_MERGE_HERE");
  const Side there = AddSide(panel, "Use the account", 214, Hue::Lagoon, "glyphs/cloud-check", "ACCOUNT_MERGE_THERE");
  view.currentGlow = here.glow;
  view.incomingGlow = there.glow;
  view.currentLevelText = here.level;
  view.incomingLevelText = there.level;
  view.keepCurrentButton = here.keep;
  view.useIncomingButton = there.keep;
  view.popTargets = {here.card, there.card};
  // Only the incoming card has this line. It takes 392 to 460, between the token, which ends at
  // 196 + 184 = 380, and the keep button, which starts at 620 - 32 - 118 = 470.
  view.incomingLastPlayedText =
      kit::AddText(there.card, "Last played", Layout::Top({360, 68}, 392), kit::Note(28), "", kit::Soft);
  view.closeButton = kit::AddCloseButton(panel);
  object.Add<PopupTransition>().target = panel.Place();
}

// ---- confirmation ----

void BuildConfirm(GameObject& object, const char* title, const char* text, const char* yes, const char* sprite) {
  // The title, text and yes arguments are keys that go through Say, while sprite is used as it is.
  Rect& screen = object.Add<Group>().Area();
  AccountDeleteConfirmPopupView& view = object.Add<AccountDeleteConfirmPopupView>();
  view.backgroundButton = AddBackground(screen);
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({900, 900}), Say(title), Hue::Coral);
  Rect& stage = kit::AddShowcase(panel, Layout::Top({784, 350}, 104), Hue::Coral);
  kit::AddPicture(stage, "Picture", Layout::Center({280, 280}), sprite);
  view.text = kit::AddText(panel, "Text", Layout::Top({780, 160}, 490), kit::Lines(50), Say(text), kit::Soft);
  // Anchored to the middle of the bottom edge, 76 up. With a width of 380 and x at -204 or 204,
  // the inner edges lie 14 from the middle.
  const auto half = [](float x) { return Layout{{0.5f, 0}, {0.5f, 0}, {0.5f, 0}, {x, 76}, {380, 124}}; };
  view.cancelButton = kit::AddButton(panel, "Cancel", half(-204), Hue::Milk, Say("CANCEL"));
  view.deleteButton = kit::AddButton(panel, "Yes", half(204), Hue::Coral, Say(yes));
  view.closeButton = kit::AddCloseButton(panel);
  object.Add<PopupTransition>().target = panel.Place();
}

void BuildSignOut(GameObject& object) {
  BuildConfirm(object, "ACCOUNT_SIGN_OUT_TITLE", "ACCOUNT_SIGN_OUT_TEXT", "ACCOUNT_SIGN_OUT", "icons/locked!");
}
void BuildDelete(GameObject& object) {
  BuildConfirm(object, "ACCOUNT_DELETE_TITLE", "ACCOUNT_DELETE_TEXT", "ACCOUNT_DELETE_YES", "icons/broken-heart!");
}
void BuildReplace(GameObject& object) {
  // The text is only what the popup starts with: the view holds the label and can put another in
  // its place.
  BuildConfirm(object, "ACCOUNT_REPLACE_TITLE", "ACCOUNT_REPLACE_UNKNOWN", "ACCOUNT_DELETE_YES", "icons/broken-heart!");
}
}  // namespace

void AddAccountPopups(Templates& templates) {
  templates.Add(GamePopupRequests::AccountMerge, BuildMerge);
  templates.Add(GamePopupRequests::AccountSignOut, BuildSignOut);
  templates.Add(GamePopupRequests::AccountDelete, BuildDelete);
  templates.Add(GamePopupRequests::AccountReplace, BuildReplace);
}

}  // namespace scenes
