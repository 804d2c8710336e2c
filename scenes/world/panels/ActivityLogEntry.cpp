/*
 * Builds and fills one row of the activity log. Build makes the row once as a template, with empty
 * texts, and AddActivityLogEntry registers it under the name by which AddActivityLog looks it up,
 * so both names must match. The list reuses rows, so SetEntry has to set or hide every part that
 * depends on the entry. The entrance moves the inner container, which leaves the position of the
 * row itself to the list.
 */
#include "scenes/world/panels/ActivityLogEntry.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "game/world/state/WorldV3StateModel.h"
#include "scenes/world/panels/AttackScene.h"
#include "scenes/world/panels/PanelPieces.h"

namespace scenes {
using namespace game;

void WorldV3ActivityLogEntryView::SetEntry(const WorldV3AttackLogEntryModel& entry, bool isOld) {
  using enum WorldV3AttackLogEntryTypes;
  FinishTweens(*container);  // the row may have shown another entry
  container->Get<Group>()->SetAlpha(isOld ? 0.55f : 1);
  opponentText->SetText(entry.player.playerName);
  profileImage->SetSprite(entry.player.profilePicture);
  actionText->SetText(ActionText(entry));
  if (entry.country.model) flagImage->SetSprite(entry.country.model->Flag());
  // Without a country model the flag keeps an earlier sprite, so it must be hidden. The flag and
  // the two shields share one place; the type lets at most one of them show.
  flag->SetActive(entry.type == Takeover && entry.country.model);
  brokenShield->SetActive(entry.type == Attack);
  goldenShield->SetActive(entry.type == AttackGoldenShield);
  crown->SetActive(entry.player.isInLead);
}
void WorldV3ActivityLogEntryView::AnimateEntrance() {
  // An unfinished slide would make a position halfway count as the resting place, and the row
  // would stay shifted.
  FinishTweens(*container);
  const Vec2 place = container->Position();
  container->SetPosition(place + Vec2{0, height});
  container->MoveTo(place, entranceSeconds).Play(*container);
}

static void Build(GameObject& object) {
  WorldV3ActivityLogEntryView& view = object.Add<WorldV3ActivityLogEntryView>();
  Rect& row = kit::AddRow(object.Add<Rect>(), "Entry", Layout::Fill(), Hue::Grape);
  view.container = row;
  row.Object().Add<Group>();
  view.profileImage = kit::AddAvatar(row, "Face", Layout::At({0, 0.5f}, {96, 96}, {20, 0}), "");
  Picture& crown = kit::AddPicture(row, "Crown", Layout::At({0, 0.5f}, {48, 48}, {10, 36}), "icons/crown!");
  crown.Place().SetLocalRotation(Rotation::Euler(0, 0, 24));
  view.crown = crown.Object();
  TextStyle name = kit::Left(kit::Plain(42)), action = kit::Left(kit::Note(34));
  // Long texts shrink on one line, down to size 22, instead of wrapping into the line below.
  name.smallestSize = action.smallestSize = 22;
  name.wraps = action.wraps = false;
  view.opponentText = kit::AddText(row, "Name", Layout::TopLeft({520, 54}, {136, 16}), name, "", kit::Ink);
  view.actionText = kit::AddText(row, "Action", Layout::TopLeft({520, 46}, {136, 70}), action, "", kit::Soft);
  // The marks share the flag's centre, 70 from the right edge: 38 + 32 for a mark, 20 + 50 for the
  // flag.
  const Layout end = Layout::At({1, 0.5f}, {64, 64}, {38, 0});
  view.flagImage = AddCountryFlag(row, Layout::At({1, 0.5f}, {100, 76}, {20, 0}));
  // The parent is switched, so that what surrounds the picture disappears with it.
  view.flag = view.flagImage->Place().Parent()->Object();
  // Flat, since a row is no button.
  const auto addMark = [&row, &end](const char* name, const char* glyph, Color color) -> GameObject& {
    Picture& mark = kit::AddPicture(row, name, end, glyph);
    mark.SetTint(color);
    return mark.Object();
  };
  view.brokenShield = addMark("Broken shield", "glyphs/shield-broken", Hue::Coral.bottom);
  view.goldenShield = addMark("Golden shield", "glyphs/shield", Hue::Mango.bottom);
}
void AddActivityLogEntry(Templates& list) { list.Add("Activity log entry", Build); }

}  // namespace scenes
