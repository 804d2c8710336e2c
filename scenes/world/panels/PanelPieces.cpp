/*
 * Builds small pieces for the map's panels and keeps the map still behind a cover. The builders
 * return the innermost element, the flag or the text, and panels reach the surrounding paper or
 * pill through its parent, so that nesting must stay.
 */
#include "scenes/world/panels/PanelPieces.h"

#include <algorithm>
#include <cctype>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/world/map/WorldV3CameraController.h"

namespace scenes {
using namespace game;

Picture& AddCountryFlag(Rect& parent, const Layout& layout) {
  Picture& paper = kit::AddPicture(parent, "Paper", layout, "");
  paper.SetRounding(26);
  paper.SetColor(Color::Hex("DCD3F4"));
  Picture& flag = paper.Area().AddChild<Picture>("Flag", Layout::Fill(9));
  flag.SetRounding(18);
  return flag;
}

void WorldV3HeaderView::SetEnabled(bool isEnabled) { Object().SetActive(isEnabled); }

namespace {
// Ties dragging of the map to the object's active state: blocked while it is active, allowed again
// once it is disabled.
class MapHold : public Component {
  void OnEnabled() override { LetMove(false); }
  void OnFrame() override { LetMove(false); }  // a redraw of the map enables dragging again
  void OnDisabled() override { LetMove(true); }
  static void LetMove(bool isFree) {
    if (const auto camera = WorldV3CameraController::Instance()) camera->SetMobileTouchEnabled(isFree);
  }
};
}  // namespace
void HoldMapBehind(GameObject& cover) { cover.Add<MapHold>(); }

Label& AddPill(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue, const std::string& sprite) {
  Rect& pill = kit::AddRow(parent, name, layout, hue);
  const float height = layout.size.y;
  kit::AddPicture(pill, "Icon", Layout::At({0, 0.5f}, {height * 0.86f, height * 0.86f}, {6, 0}), sprite);
  TextStyle style = kit::Grouped(kit::Left(kit::Plain(height * 0.56f)));
  style.smallestSize = 18;
  // Leaves room for the icon, in proportion to the height. In a pill of 330 by 66 the text is 330
  // - 88 = 242 wide and shifted by 27, so it runs from 71 to 313, clear of the icon that ends near
  // 63.
  Layout rest = Layout::Fill();
  rest.position = {height * 0.5f - 6, 0};
  rest.size = {-height - 22, 0};
  return kit::AddText(pill, "Text", rest, style, "", hue.outline);
}

}  // namespace scenes
