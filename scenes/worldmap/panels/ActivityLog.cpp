#include "scenes/worldmap/panels/ActivityLog.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/ScrollArea.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/meta/worldmap/ServiceLocator.h"
#include "game/meta/worldmap/WorldV3AnalyticsController.h"
#include "game/meta/worldmap/WorldV3GoldenShieldController.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"
#include "game/ui/LocalizationManager.h"
#include "scenes/worldmap/panels/PanelPieces.h"

namespace scenes {
using namespace game;

namespace {
constexpr float rowHeight = 132, rowGap = 14;

std::string ActionText(const WorldV3AttackLogEntryModel& entry) {
  using enum WorldV3AttackLogEntryTypes;
  if (entry.type == AttackGoldenShield || !entry.country.model) return LocalizationManager::GetString("LOG_PREVENTED");
  return LocalizationManager::GetString(entry.type == Takeover ? "LOG_CAPTURED" : "LOG_ATTACKED",
                                        entry.country.model->Title());
}
}  // namespace

void WorldV3ActivityLogPanelView::OnCreated() {
  closeButton->Clicked.Add(this, [this] { Object().SetActive(false); });
  shieldButton->Clicked.Add(this, [this] {
    if (const auto shield = WorldV3GoldenShieldController::Instance()) shield->SetActivated(true);
    ShowShield();
    kit::PopIn(*shieldRow);
  });
}
void WorldV3ActivityLogPanelView::OnFrame() { ShowShield(); }

void WorldV3ActivityLogPanelView::ShowNews() {
  const auto world = WorldV3SimulationController::Instance();
  if (!world || world->StateModel().attackLogPendingEntries.empty()) return;
  const int news = world->ReadActivityLog();
  Object().SetActive(true);
  Fill(world->StateModel().attackLogHistoryEntries, news);
  ShowShield();
  kit::PopIn(*panel);
  WorldV3AnalyticsController::OnShowActivityLog();
}

void WorldV3ActivityLogPanelView::Fill(const std::vector<WorldV3AttackLogEntryModel>& entries, int news) {
  for (Transform* row : rows->Content().Place().Children()) row->Object().Destroy();
  int index = 0;
  for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry, ++index) AddRow(*entry, index, index < news);
  rows->SetLength(static_cast<float>(index) * (rowHeight + rowGap));
  rows->SetOffset(0);
}

void WorldV3ActivityLogPanelView::AddRow(const WorldV3AttackLogEntryModel& entry, int index, bool isNew) {
  using enum WorldV3AttackLogEntryTypes;
  const float y = static_cast<float>(index) * (rowHeight + rowGap);
  const Hue& hue = entry.type == Takeover ? Hue::Coral : entry.type == Attack ? Hue::Grape : Hue::Mango;
  Rect& row = kit::AddRow(rows->Content(), "Entry", Layout::Top({792, rowHeight}, y), hue);
  kit::AddAvatar(row, "Face", Layout::At({0, 0.5f}, {96, 96}, {20, 0}), entry.player.profilePicture);
  TextStyle name = kit::Left(kit::Plain(42)), action = kit::Left(kit::Note(34));
  name.smallestSize = action.smallestSize = 22;
  name.wraps = action.wraps = false;
  kit::AddText(row, "Name", Layout::TopLeft({520, 54}, {136, 16}), name, entry.player.playerName, kit::Ink);
  kit::AddText(row, "Action", Layout::TopLeft({520, 46}, {136, 70}), action, ActionText(entry), kit::Soft);
  const Layout end = Layout::At({1, 0.5f}, {100, 76}, {20, 0});
  if (entry.type == Takeover && entry.country.model) {
    AddCountryFlag(row, end).SetSprite(entry.country.model->Flag());
  } else {
    kit::AddTile(row, "What", Layout::At({1, 0.5f}, {86, 86}, {26, 0}), entry.type == Attack ? Hue::Coral : Hue::Mango,
                 entry.type == Attack ? "glyphs/sword" : "glyphs/shield");
  }
  if (isNew) kit::PopIn(row, 0.3f + 0.12f * static_cast<float>(std::min(index, 6)));
}

void WorldV3ActivityLogPanelView::ShowShield() {
  const auto shield = WorldV3GoldenShieldController::Instance();
  const bool isActive = shield && shield->IsGoldenShieldActive();
  shieldRow->Object().SetActive(isActive || (shield && WorldV3GoldenShieldController::IsOffered()));
  shieldButton->Object().SetActive(!isActive);
  constexpr int day = 86400;
  const int days = Config<GoldenShieldConfig>().DurationInSeconds / day;
  shieldText->SetText(
      isActive ? LocalizationManager::GetString("GOLDEN_SHIELD_ON", ServiceLocator::TimeSpanToString(shield->MissingTime()))
               : LocalizationManager::GetString("GOLDEN_SHIELD_TEXT", std::to_string(days)));
}

WorldV3ActivityLogPanelView& AddActivityLog(Rect& screen) {
  Rect& cover = screen.AddPanel("Activity log", Layout::Fill(-400));
  Picture& shade = kit::AddPicture(cover, "Shade", Layout::Fill(), "");
  shade.SetColor(kit::Ink.WithAlpha(0.6f));
  shade.SetTakesTouches(true);
  WorldV3ActivityLogPanelView& view = cover.Object().Add<WorldV3ActivityLogPanelView>();
  Rect& panel = kit::AddPanel(cover, "Panel", Layout::Center({900, 1130}),
                              LocalizationManager::GetString("YOU_WERE_ATTACKED"), Hue::Coral);
  view.panel = panel;
  view.rows = panel.AddChild<ScrollArea>("Rows", Layout::Top({792, 700}, 110));
  Rect& shield = kit::AddRow(panel, "Golden shield", Layout::Bottom({792, 236}, 52), Hue::Mango);
  view.shieldRow = shield;
  kit::AddTile(shield, "Shield", Layout::At({0, 0.5f}, {132, 132}, {28, 0}), Hue::Mango, "glyphs/shield");
  TextStyle text = kit::Left(kit::Note(34));
  text.smallestSize = 20;
  view.shieldText = kit::AddText(shield, "Text", Layout::At({0, 0.5f}, {336, 190}, {184, 0}), text, "", kit::Ink);
  view.shieldButton = kit::AddButton(shield, "Protect", Layout::At({1, 0.5f}, {236, 112}, {20, 0}), Hue::Leaf,
                                     LocalizationManager::GetString("FREE"));
  view.closeButton = kit::AddCloseButton(panel);
  cover.Object().SetActive(false);
  return view;
}

}  // namespace scenes
