/*
 * Builds what lies over a level before the run begins: the drag hint, the texts of the main menu,
 * and a slider with two modes. Each function creates its rectangles, pictures and labels and
 * stores references to them in a game component (DragHint, MainMenuView, PreStartScreen). The hint
 * and the slider both take their height from BelowDragHint(), so they move up together when the
 * small mission needs room.
 */
#include "scenes/run/hud/StartMenu.h"

#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Mask.h"
#include "game/common/config/Config.h"
#include "game/common/config/MissionConfigs.h"
#include "game/home/tabs/NavBarFollowers.h"
#include "game/parts/texts/LocalizedText.h"
#include "game/run/hud/DragHint.h"
#include "game/run/hud/MainMenuView.h"
#include "game/run/hud/PreStartScreen.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

// Leaves room for the small mission, if the configuration starts it in the first levels.
static float BelowDragHint() {
  // With 200 the slider starts at 200 + 306 = 506, with 70 at 376. The hint is 300 high, so 6
  // units stay free between the two in either case.
  const SingularMissionsConfig& mission = Config<SingularMissionsConfig>();
  return mission.IsEnabled && mission.FirstTimeAppearLevel <= DragHint::LastLevel ? 200 : 70;
}

void AddDragHint(Rect& screen) {
  Group& group = screen.AddChild<Group>("Drag hint", Layout::Fill());
  // The group fills the screen and would otherwise swallow the very drag that it asks for.
  group.SetBlocksTouches(false);
  screen.Object().Add<DragHint>().group = group;
  Rect& hint = group.Area().AddPanel("Hint", Layout::Bottom({900, 300}, BelowDragHint()));
  kit::AddDragHand(hint, Layout::Top({520, 180}, 0));
  kit::AddText(hint, "Text", Layout::Bottom({900, 90}, 0), kit::Headline(66)).Object().Add<LocalizedText>().textID =
      "DRAG";
  hint.Object().Add<StandsOnNavBar>();
}

Label& AddMainMenu(Rect& screen) {
  Group& group = screen.AddChild<Group>("Main menu", Layout::Fill());
  MainMenuView& menu = group.Object().Add<MainMenuView>();
  menu.fadeOutDuration = 0.15f;  // short: the finger already turns the tower
  menu.hidesKnownLevel = true;
  menu.levelText = kit::AddText(group.Area(), "Level", Layout::Bottom({900, 90}, 224), kit::Headline(80));
  menu.levelText->Object().Add<StandsOnNavBar>();
  TextStyle small = kit::Grouped(kit::Title(34));
  small.outlineColor = kit::Ink;
  small.dropColor = kit::Ink.WithAlpha(0.35f);
  // MainMenuView gets no reference to this label here, so the caller receives it.
  return kit::AddText(group.Area(), "Best", Layout::Top({600, 44}, 324), small);
}

// Two choices side by side, with a handle over the selected one.
PreStartScreen& AddPreStartScreen(Rect& screen) {
  // The size of one half. The group becomes 696 x 132, which leaves a margin of 8 around both
  // halves, the same 8 that insets the shine.
  constexpr Vec2 half = {340, 116};
  const float aboveDragHint = BelowDragHint() + 306;
  Group& group = screen.AddChild<Group>("Mode", Layout::Bottom({2 * half.x + 16, half.y + 16}, aboveDragHint));
  group.Object().Add<StandsOnNavBar>();
  Rect& area = group.Area();
  kit::AddGround(area, [](Brush& brush, Vec2 size) { Moulded(brush).Purse({}, size); });
  PreStartScreen& mode = group.Object().Add<PreStartScreen>();
  mode.canvasGroup = group;
  // 170, the distance from the middle of the area to the middle of either half.
  mode.handleWay = half.x / 2;
  constexpr Vec2 icon = {66, 66}, iconPlace = {63 - half.x / 2, 5};  // within each half
  for (const auto& [x, glyph] : {std::pair{-half.x / 2, "glyphs/flag"}, std::pair{half.x / 2, "glyphs/fire"}}) {
    kit::AddPicture(area, "Other", Layout::Center(icon, iconPlace + Vec2{x, 0}), glyph);  // visible beside the handle
  }
  Rect& handle = area.AddPanel("Handle", Layout::Center(half));
  mode.handle = handle;
  const auto addFace = [&](const char* name, const Hue& hue) -> GameObject& {
    Drawing& face = handle.AddChild<Drawing>(name, Layout::Fill());
    face.SetPainter([hue](Brush& brush, Vec2 size) { Moulded(brush).Button({}, size, hue); });
    return face.Object();
  };
  mode.normalImage = addFace("Level", Hue::Mango);
  mode.endlessImage = addFace("Endless", Hue::Grape);
  mode.normalHandleIcon = "glyphs/flag";
  mode.endlessHandleIcon = "glyphs/fire";
  // The same place as in the loop above, but measured from the handle. When the handle is centred
  // on a half, its icon covers the one below exactly.
  mode.handleImage = kit::AddPicture(handle, "Icon", Layout::Center(icon, iconPlace), "glyphs/flag");

  // Moved by 34 to clear the icon: the left text is centred at -136 and begins at -241, while its
  // icon ends at -244.
  const auto addText = [&](const char* name, float x) -> Label& {
    return kit::AddText(area, name, Layout::Center({half.x - 130, 70}, {x + 34, 5}), kit::Title(44));
  };
  mode.levelText = addText("One level", -half.x / 2);
  addText("No end", half.x / 2).SetText(LocalizationManager::Capitals(Say("ENDLESS")));

  Rect& frame = area.AddPanel("Shine", Layout::Fill(8));
  frame.Object().Add<Mask>();
  // Waits at -500, outside the masked frame, which ends at -340, so no light shows at first.
  Picture& shine = frame.AddChild<Picture>("Light", Layout::Center({70, 260}, {-500, 0}));
  shine.SetColor(Color::White.WithAlpha(0.22f));
  shine.Place().SetLocalRotation(Rotation::Euler(0, 0, -20));
  mode.shine = shine.Area();
  // Added last and over the whole area, so a tap on either half starts the same animation.
  area.AddChild<Button>("Endless mode", Layout::Fill()).Clicked.Add(&mode, &PreStartScreen::DoSliderAnim);
  return mode;
}

}  // namespace scenes
