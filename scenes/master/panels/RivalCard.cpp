#include "scenes/master/panels/RivalCard.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/master/panels/RaidNotificationPopup.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

RaidNotificationPopup& AddRivalCard(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue) {
  Button& button = parent.AddChild<Button>(name, layout);
  Rect& card = kit::AddPanel(button.Area(), "Panel", Layout::Fill(), "");
  auto& notice = button.Object().Add<RaidNotificationPopup>();
  notice._frameButton = button;
  const float face = layout.size.y - 44;
  notice._playerIcon = kit::AddAvatar(card, "Rival", Layout::At({0, 0.5f}, {face, face}, {26, 0}), "avatars/fox");
  const float left = face + 54;
  const auto line = [&](float from, float to) {
    return Layout{{0, from}, {1, to}, {0.5f, 0.5f}, {left / 2 - 14, 0}, {-left - 28, -10}};
  };
  notice._title = kit::AddText(card, "Title", line(0.5f, 0.94f), kit::Left(kit::Plain(52)), "", hue.lip);
  notice._description = kit::AddText(card, "Text", line(0.1f, 0.5f), kit::Left(kit::Note(38)), "", kit::Soft);
  return notice;
}

}  // namespace scenes
