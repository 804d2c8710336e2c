/*
 * Shows the player what happened on the world map since the last look: older entries stand as rows
 * at once, and the latest are played one by one as scenes, each becoming a row on top. ShowNews
 * opens the panel, fills it and starts the routine Play. The buttons only set flags that the
 * routine waits for, so closing during a scene ends it in order before the panel goes. A row at
 * the bottom offers the golden shield or shows its remaining time, and AddActivityLog builds the
 * whole panel, closed.
 */
#include "scenes/worldmap/panels/ActivityLog.h"

#include <algorithm>

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/kits/HapticController.h"
#include "game/meta/worldmap/ServiceLocator.h"
#include "game/meta/worldmap/WorldV3AnalyticsController.h"
#include "game/meta/worldmap/WorldV3GoldenShieldController.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"
#include "game/sound/SagaMapSoundManager.h"
#include "scenes/kit/Say.h"
#include "scenes/worldmap/panels/AttackScene.h"
#include "scenes/worldmap/panels/PanelPieces.h"

namespace scenes {
using namespace game;

namespace {
constexpr float rowHeight = 132, rowGap = 14;

// Rows are 146 apart and go down from 0: the third from the top, fromTop = 2, is at -292.
constexpr float RowPlace(std::size_t fromTop) { return -static_cast<float>(fromTop) * (rowHeight + rowGap); }
}  // namespace

void WorldV3ActivityLogPanelView::OnCreated() {
  closeButton->Clicked.Add(this, &WorldV3ActivityLogPanelView::Close);
  skipButton->Clicked.Add(this, [this] { skips_ = true; });
  shieldButton->Clicked.Add(this, [this] {
    // ShowShield follows at once, so the text and button already fit the new state while the
    // picture shrinks into place.
    if (const auto shield = WorldV3GoldenShieldController::Instance()) shield->SetActivated(true);
    ShowShield();
    shieldPicture->Place().SetScale(6);
    shieldPicture->Place().ScaleTo(1, 0.4f).Ease(Ease::InQuad).Play(this);
    HapticController::Play(HapticPreset::Success);
    SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  });
}
// Each frame, as the remaining time in the text runs down.
void WorldV3ActivityLogPanelView::OnFrame() { ShowShield(); }

// While Play runs this is only a request. The routine leaves its loop, clears isAnimating_ and
// calls Close again, which then hides the panel.
void WorldV3ActivityLogPanelView::Close() {
  closes_ = true;
  if (!isAnimating_) Object().SetActive(false);
}

void WorldV3ActivityLogPanelView::ShowNews() {
  const auto world = WorldV3SimulationController::Instance();
  if (!world || world->StateModel().attackLogPendingEntries.empty()) return;
  constexpr std::ptrdiff_t mostPlayed = 5;  // of many, only the latest
  // The news are taken from the end of the history, so it must hold at least that many entries. Of
  // 8 new ones, 3 become plain rows and 5 are played.
  const std::ptrdiff_t news = std::min<std::ptrdiff_t>(world->ReadActivityLog(), mostPlayed);
  const std::vector<Entry>& all = world->StateModel().attackLogHistoryEntries;
  Object().SetActive(true);
  // The list is emptied before the rows are made anew, as AddRow moves everything that is still in
  // it.
  for (const Ref<Rect>& row : std::exchange(shown_, {})) row->Object().Destroy();
  std::for_each(all.begin(), all.end() - news, [this](const Entry& entry) { AddRow(entry, false); });
  ShowShield();
  kit::PopIn(*panel);
  StartRoutine(Play({all.end() - news, all.end()}));
  WorldV3AnalyticsController::OnShowActivityLog();
}

// Takes the entries by value: the routine goes on after ShowNews has returned, and the history may
// change meanwhile.
Routine WorldV3ActivityLogPanelView::Play(std::vector<Entry> news) {
  isAnimating_ = true;
  // Still true from the last time the panel was closed.
  closes_ = false;
  skipButton->Object().SetActive(true);
  co_await Seconds(0.3);
  for (const Entry& entry : news) {
    if (closes_) break;
    // The scene tells how long it takes, and the wait ends then, or earlier when skipped or
    // closed.
    const double end = Clock::GameTime() + scene->Play(entry);
    // A press during the pause before this entry must not skip it too.
    skips_ = false;
    co_await Until([this, end] { return skips_ || closes_ || Clock::GameTime() >= end; });
    scene->Hide();
    // Also reached when the panel is being closed: the entry on show still gets its row, and the
    // loop ends before the next one.
    AddRow(entry, true);
    co_await Seconds(0.2);
  }
  skipButton->Object().SetActive(false);
  isAnimating_ = false;
  if (closes_) Close();
}

// On top of the others, which make room.
void WorldV3ActivityLogPanelView::AddRow(const Entry& entry, bool isAnimated) {
  using enum WorldV3AttackLogEntryTypes;
  // All types other than takeover and attack share the last colour.
  const Hue& hue = entry.type == Takeover ? Hue::Coral : entry.type == Attack ? Hue::Grape : Hue::Mango;
  Rect& row = kit::AddRow(rows->Content(), "Entry", Layout::Top({792, rowHeight}, 0), hue);
  kit::AddAvatar(row, "Face", Layout::At({0, 0.5f}, {96, 96}, {20, 0}), entry.player.profilePicture);
  TextStyle name = kit::Left(kit::Plain(42)), action = kit::Left(kit::Note(34));
  name.smallestSize = action.smallestSize = 22;
  name.wraps = action.wraps = false;
  kit::AddText(row, "Name", Layout::TopLeft({520, 54}, {136, 16}), name, entry.player.playerName, kit::Ink);
  kit::AddText(row, "Action", Layout::TopLeft({520, 46}, {136, 70}), action, ActionText(entry), kit::Soft);
  const Layout end = Layout::At({1, 0.5f}, {100, 76}, {20, 0});
  // A takeover whose country has no model falls through to the tile with the shield.
  if (entry.type == Takeover && entry.country.model) {
    AddCountryFlag(row, end).SetSprite(entry.country.model->Flag());
  } else {
    kit::AddTile(row, "What", Layout::At({1, 0.5f}, {86, 86}, {26, 0}), entry.type == Attack ? Hue::Coral : Hue::Mango,
                 entry.type == Attack ? "glyphs/sword" : "glyphs/shield");
  }
  shown_.push_back(row);
  for (std::size_t i = 1; i < shown_.size(); ++i) {
    // The newest row is last in shown_, so this counts from the back: with 4 rows, i = 1 is index
    // 2, which moves to -146.
    Rect& other = *shown_[shown_.size() - 1 - i];
    // With quick skipping the last slide may still run and would pull the row to its old place.
    StopTweens(other);
    if (isAnimated) {
      other.MoveTo({0, RowPlace(i)}, 0.3f).Play(other);
    } else {
      other.SetPosition({0, RowPlace(i)});
    }
  }
  // Three rows give 438, with a gap below the last one.
  rows->SetLength(-RowPlace(shown_.size()));
  // Back to the top, where the new row appears.
  rows->SetOffset(0);
  if (isAnimated) kit::PopIn(row, 0.1f);
}

void WorldV3ActivityLogPanelView::ShowShield() {
  const auto shield = WorldV3GoldenShieldController::Instance();
  const bool isActive = shield && shield->IsGoldenShieldActive();
  // Without a controller the row is hidden. An active shield keeps it visible even when none is
  // offered any more.
  shieldRow->Object().SetActive(isActive || (shield && WorldV3GoldenShieldController::IsOffered()));
  shieldButton->Object().SetActive(!isActive);
  constexpr int day = 86400;
  // Rounded up to whole days: 86400 seconds are 1 day, 90000 are 2.
  const int days = (Config<GoldenShieldConfig>().DurationInSeconds + day - 1) / day;
  // isActive is true only when there is a controller, so it can be used here without another
  // check.
  shieldText->SetText(isActive ? Say("GOLDEN_SHIELD_ON", ServiceLocator::TimeSpanToString(shield->MissingTime()))
                               : Say("GOLDEN_SHIELD_TEXT", std::to_string(days)));
}

WorldV3ActivityLogPanelView& AddActivityLog(Rect& screen) {
  // The negative margin makes the cover reach 400 beyond the screen on each side.
  Rect& cover = screen.AddPanel("Activity log", Layout::Fill(-400));
  Picture& shade = kit::AddPicture(cover, "Shade", Layout::Fill(), "");
  shade.SetColor(kit::Ink.WithAlpha(0.6f));
  // Keeps touches beside the panel from reaching what lies behind.
  shade.SetTakesTouches(true);
  WorldV3ActivityLogPanelView& view = cover.Object().Add<WorldV3ActivityLogPanelView>();
  Rect& panel = kit::AddPanel(cover, "Panel", Layout::Center({900, 1130}), Say("YOU_WERE_ATTACKED"), Hue::Coral);
  view.panel = panel;
  view.rows = panel.AddChild<ScrollArea>("Rows", Layout::Top({792, 700}, 110));
  Rect& shield = kit::AddRow(panel, "Golden shield", Layout::Bottom({792, 236}, 52), Hue::Mango);
  view.shieldRow = shield;
  const Layout beginning{{0, 0.5f}, {0, 0.5f}, {0.5f, 0.5f}, {94, 0}, {132, 132}};
  view.shieldPicture = kit::AddTile(shield, "Shield", beginning, Hue::Mango, "glyphs/shield");
  TextStyle text = kit::Left(kit::Note(34));
  text.smallestSize = 20;
  view.shieldText = kit::AddText(shield, "Text", Layout::At({0, 0.5f}, {336, 190}, {184, 0}), text, "", kit::Ink);
  view.shieldButton =
      kit::AddButton(shield, "Protect", Layout::At({1, 0.5f}, {236, 112}, {20, 0}), Hue::Leaf, Say("FREE"));
  view.scene = AddAttackScene(cover);
  // In a holder of its own with the size and place of the panel, added after the attack scene, so
  // that the button looks like part of the panel and can still be pressed during a scene.
  view.closeButton = kit::AddCloseButton(cover.AddPanel("Over the attack", Layout::Center({900, 1130})));
  view.skipButton =
      kit::AddRoundButton(cover, "Skip", Layout::Bottom({132, 132}, 520), Hue::Milk, "glyphs/caret-right");
  // Play shows it for as long as there are scenes to skip.
  view.skipButton->Object().SetActive(false);
  // Hidden until ShowNews finds something to tell.
  cover.Object().SetActive(false);
  HoldMapBehind(cover.Object());
  return view;
}

}  // namespace scenes
