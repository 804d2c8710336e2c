/*
 * Builds the start menu that lies over a level before the first touch: level number, swipe hint,
 * best score and the switch for the endless mode. Each function adds a group to the given screen,
 * stores its parts in a game component and returns what the caller has to connect.
 */
#include "scenes/hud/StartMenu.h"

#include "engine/ui/Group.h"
#include "game/flow/MainMenuView.h"
#include "game/ui/AbbrevationUtility.h"
#include "game/ui/LocalizedText.h"
#include "game/ui/NavBarFollowers.h"
#include "game/ui/PreStartScreen.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

Label& AddMainMenu(Rect& screen) {
  Group& group = screen.AddChild<Group>("Main menu", Layout::Fill());
  MainMenuView& menu = group.Object().Add<MainMenuView>();
  menu.m_FadeOutDuration = 0.15f;  // the finger steers already
  menu.m_LevelText = kit::AddText(group.Area(), "Level", Layout::Bottom({900, 90}, 224), kit::Title(76));
  // Each part near the lower edge gets this component itself; the best score hangs from the top
  // and goes without.
  menu.m_LevelText->Object().Add<StandsOnNavBar>();
  Rect& hint = group.Area().AddPanel("Hint", Layout::Bottom({900, 190}, 34));
  hint.Object().Add<StandsOnNavBar>();
  menu.dragHint = hint.Object();
  // Two pictures make one hand: the tinted face is a child of the edge, so moving the edge moves
  // both.
  Picture& edge = kit::AddPicture(hint, "Hand", Layout::Top({130, 130}, 0), "glyphs/hand-swipe-right!");
  Picture& hand = kit::AddPicture(edge.Area(), "Face", Layout::Fill(), "glyphs/hand-swipe-right");
  hand.SetTints(true);
  hand.SetColor(Hue::Grape.bottom);
  // The swipe starts here and ends at 90, so the hand stays centred on average.
  edge.Area().SetPosition({-90, 0});
  const Tween swipe = edge.Area().MoveTo({90, 0}, 0.9f).Ease(Ease::InOutSine);
  swipe.BackAndForth(Tween::Forever).Play(&edge);
  kit::AddText(hint, "Text", Layout::Bottom({900, 80}, 0), kit::Title(58)).Object().Add<LocalizedText>().textID =
      "DRAG";
  TextStyle small = kit::Title(34);
  small.outlineColor = kit::Ink;
  small.dropColor = kit::Ink.WithAlpha(0.35f);
  small.thousands = AbbrevationUtility::ThousandsMark();
  return kit::AddText(group.Area(), "Best", Layout::Top({600, 44}, 324), small);
}

PreStartScreen& AddPreStartScreen(Rect& screen) {
  Group& group = screen.AddChild<Group>("Mode", Layout::Bottom({640, 144}, 350));
  // On the group, so the row, its tiles and the toggle are placed together.
  group.Object().Add<StandsOnNavBar>();
  PreStartScreen& mode = group.Object().Add<PreStartScreen>();
  mode.m_canvasGroup = group;
  Rect& row = kit::AddRow(group.Area(), "Row", Layout::Fill());
  // One place for both tiles, as the mode shows one or the other.
  const Layout left = Layout::At({0, 0.5f}, {100, 100}, {24, 0});
  mode.m_normalImage = kit::AddTile(row, "Level", left, Hue::Mango, "glyphs/flag").Object();
  mode.m_endlessImage = kit::AddTile(row, "Endless", left, Hue::Grape, "glyphs/fire").Object();
  kit::AddText(row, "Text", Layout::Center({290, 80}, {-40, 0}), kit::Left(kit::Plain(50)), "", kit::Ink)
      .Object()
      .Add<LocalizedText>()
      .textID = "ENDLESS";
  mode.m_slider = row.AddChild<Toggle>("Endless mode", Layout::At({1, 0.5f}, {152, 84}, {24, 0}));
  return mode;
}

}  // namespace scenes
