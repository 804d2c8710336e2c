#include "game/world/quests/WorldMapQuestGameUI.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/hud/HudTemplates.h"

namespace scenes {
using namespace game;

void AddQuestBar(Rect& hud) {
  constexpr float height = 116, margin = 30, narrow = 290;
  const float wide = hud.Size().x - 2 * margin;  // the same margin on both sides, also on a tablet
  Rect& place = hud.AddPanel("Quest", Layout::TopRight({narrow, height}, {margin, 330}));
  WorldMapQuestGameUI& quest = place.Object().Add<WorldMapQuestGameUI>();
  Rect& content = place.AddPanel("Content", Layout::At({1, 0.5f}, {narrow, height}, {0, 0}));
  kit::AddGround(content, [](Brush& brush, Vec2 size) { Moulded(brush).Button({}, size, Hue::Milk); });
  quest.GOCointainer = content.Object();
  quest.ContentArea = content;
  quest.ShownSize = wide;
  quest.MinimizedSize = narrow;
  quest.minimizesInRun = true;
  quest.minimizedDrop = 130;  // below the texts that appear during the run

  const Vec2 left{0, 0.5f}, right{1, 0.5f};
  quest.flag = content.AddChild<Picture>("Flag", Layout::At(left, {88, 66}, {26, 4}));
  quest.flag->SetRounding(14);
  TextStyle task = kit::Grouped(kit::Plain(38));
  task.smallestSize = 24;
  const Layout middle{{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {-26, 2}, {-310, 68}};
  quest.TXTDescription = kit::AddText(content, "Task", middle, task, "", kit::Ink);
  quest.IMGProgress = kit::AddBar(content, "Progress", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 8}, {-52, 16}}, 3);
  quest.TXTProgress =
      kit::AddText(content, "Count", Layout::At(right, {140, 34}, {24, 36}), kit::Plain(30), "", kit::Ink);
  quest.TXTCountdown =
      kit::AddText(content, "Time", Layout::At(right, {140, 60}, {24, -3}), kit::Plain(44), "", Hue::Coral.bottom);
  quest.doneColor = Hue::Leaf.bottom;
  quest.GOTickIfCompleted =
      kit::AddPicture(content, "Done", Layout::At(left, {48, 48}, {8, -18}), "icons/check-mark-button").Object();
  content.Object().SetActive(false);
}

}  // namespace scenes
