#include "scenes/run/missions/MissionWidget.h"

#include "game/run/finish/HudBurst.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

static void AddProgress(SingularMissionProgressView& view, Rect& row) {
  Picture& track = row.AddChild<Picture>("Track", Layout::At({0, 0}, {470, 40}, {150, 20}));
  track.SetColor(Color::Hex("D5CAF2"));
  track.SetRounding(20);
  Picture& fill = track.Area().AddChild<Picture>("Fill", Layout::Fill(4));
  fill.SetColor(Color::Hex("35BE55"));
  fill.SetRounding(16);
  fill.SetMoulded(true);
  view.Progress = fill;
  view.Amount = kit::AddText(track.Area(), "Amount", Layout::Center({400, 44}), kit::Grouped(kit::Title(32)));
}

SingularMissionProgressView& AddMissionWidget(Rect& parent, const Layout& layout) {
  Rect& area = parent.AddPanel("Mission", layout);
  SingularMissionProgressView& view = area.Object().Add<SingularMissionProgressView>();
  Rect& row = area.AddPanel("Container", Layout::Center(layout.size));
  kit::AddGround(row, [](Brush& brush, Vec2 size) { Moulded(brush).Button({}, size, Hue::Milk); });
  view.Container = row;
  view.CompletedAnchor = {-1200, 0};
  view.showsTarget = true;

  const Vec2 left{0, 0.5f}, right{1, 0.5f};
  kit::AddPicture(row, "Icon", Layout::At(left, {108, 108}, {24, 5}), "icons/bullseye");
  TextStyle title = kit::Plain(28), objective = kit::Grouped(kit::Plain(39));
  title.align.x = objective.align.x = 0;
  view.Title = kit::AddText(row, "Title", Layout::At({0, 1}, {470, 32}, {150, 12}), title, "", Hue::Grape.bottom);
  view.Objective = kit::AddText(row, "Objective", Layout::At({0, 1}, {470, 46}, {150, 41}), objective, "", kit::Ink);
  AddProgress(view, row);
  Rect& prize = kit::AddRow(row, "Prize", Layout::At(right, {238, 100}, {22, 5}), Hue::Mango);
  kit::AddPicture(prize, "Coin", Layout::At(left, {84, 84}, {12, 0}), "icons/coin");
  view.Reward = kit::AddText(prize, "Reward", Layout::At(right, {124, 70}, {12, 0}), kit::Grouped(kit::Plain(50)), "",
                             Hue::Mango.outline);

  constexpr Vec2 middle{0.5f, 0.5f};  // the row grows from this point, and coins appear at it
  Rect& done = row.AddPanel("Completed", {left, left, middle, {78, 0}, {116, 116}});
  kit::AddPicture(done, "Check", Layout::Fill(), "icons/check-mark-button!");
  view.CompletedState = done.Object();
  done.Object().SetActive(false);
  return view;
}

}  // namespace scenes
