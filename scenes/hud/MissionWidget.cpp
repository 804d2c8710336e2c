/*
 * Builds the mission widget and supplies a small set of missions. AddMissionWidget makes a fixed
 * area with a movable row inside it, fills the row with texts, progress and reward, and returns
 * the view that holds them. The texts stay empty here and are left to that view.
 */
#include "scenes/hud/MissionWidget.h"

#include "game/presentation/HudBurst.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

// Only what every level brings: they double with each turn.
SingularMissionsConfiguration& SmallMissions() {
  // Callers get a reference they can change, and there is only one object, so a change by one is
  // seen by the others.
  static SingularMissionsConfiguration missions{{{"BREAK_PLATFORMS", "Break {0} rings"},
                                                 {"COMPLETE_LEVELS", "Complete {0} levels"},
                                                 {"ACTIVATE_FEVER", "Catch fire {0} times", 3},
                                                 {"SCORE_POINTS", "Score {0} points"},
                                                 {"FEVER_PLATFORMS", "Smash {0} rings on fire", 15}}};
  return missions;
}

static void AddProgress(SingularMissionProgressView& view, Rect& row) {
  Picture& track = row.AddChild<Picture>("Track", Layout::At({0, 0}, {500, 42}, {150, 18}));
  track.SetColor(kit::Ink.WithAlpha(0.25f));
  track.SetRounding(21);
  // The track is 42 high with fully round ends of 21. The fill is inset by 4, so 21 - 4 = 17 keeps
  // its ends parallel.
  Picture& fill = track.Area().AddChild<Picture>("Fill", Layout::Fill(4));
  fill.SetColor(Color::Hex("35BE55"));
  fill.SetRounding(17);
  fill.SetMoulded(true);
  view.Progress = fill;
  // Is added after the fill, so the number stays readable above it.
  view.Amount = kit::AddText(track.Area(), "Amount", Layout::Center({400, 42}), kit::Title(36));
}

SingularMissionProgressView& AddMissionWidget(Rect& parent, const Layout& layout) {
  Rect& area = parent.AddPanel("Mission", layout);
  SingularMissionProgressView& view = area.Object().Add<SingularMissionProgressView>();
  Rect& row = area.AddPanel("Container", Layout::Center(layout.size));
  row.AddChild<Drawing>("Ground", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Button({}, size, Hue::Milk);
  });
  // The view gets the row and not the area, so the row can slide to CompletedAnchor while the area
  // keeps its place in the parent.
  view.Container = row;
  view.CompletedAnchor = {-1200, 0};

  const Vec2 left{0, 0.5f}, right{1, 0.5f};
  kit::AddPicture(row, "Icon", Layout::At(left, {100, 100}, {28, 0}), "icons/bullseye");
  TextStyle title = kit::Plain(30), objective = kit::Plain(40);
  title.align.x = objective.align.x = 0;
  view.Title = kit::AddText(row, "Title", Layout::At({0, 1}, {500, 36}, {150, 10}), title, "", Hue::Grape.bottom);
  view.Objective = kit::AddText(row, "Objective", Layout::At({0, 1}, {500, 46}, {150, 42}), objective, "", kit::Ink);
  AddProgress(view, row);
  kit::AddPicture(row, "Coin", Layout::At(right, {76, 76}, {140, 0}), "icons/coin");
  view.Reward = kit::AddText(row, "Reward", Layout::At(right, {116, 70}, {18, 0}), kit::Plain(46), "", kit::Ink);

  // Lies exactly over the icon: both centres are 78 from the left edge, as 20 + 58 and 28 + 50.
  // The check is larger and added later, so it covers the icon when shown.
  Rect& done = row.AddPanel("Completed", Layout::At(left, {116, 116}, {20, 0}));
  kit::AddPicture(done, "Check", Layout::Fill(), "icons/check-mark-button!");
  view.CompletedState = done.Object();
  return view;
}

}  // namespace scenes
