#include "game/island/buildings/PanelBaseController.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Slider.h"
#include "game/island/buildings/SegmentPanel.h"
#include "game/island/buildings/SegmentState.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/Dioramas.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/texts/Formatter.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/texts/PercentText.h"
#include "game/parts/widgets/Parts.h"

namespace game {

static PlayerInfo& Player() { return PlayerInfo::Instance(); }

void PanelBaseController::OnEnabled() {
  Player().OnTowerInfoChanged.Add(this, &PanelBaseController::OnTowerInfoChanged);
  Player().cashResource.OnChange.Add(this, &PanelBaseController::OnCashChange);
}
void PanelBaseController::OnDisabled() {
  Player().OnTowerInfoChanged.Remove(this, &PanelBaseController::OnTowerInfoChanged);
  Player().cashResource.OnChange.Remove(this, &PanelBaseController::OnCashChange);
}

void PanelBaseController::Init(const std::vector<std::string>&) {
  currentTowerLevel_ = Player().currentTowerLevel;
  OnTowerInfoChanged();
}

void PanelBaseController::SetData(const std::vector<std::string>& arguments) {
  const std::string& what = arguments.at(0);
  if (what == "REWARD") {
    FlyReward(arguments.at(1), arguments.at(2), arguments.at(3));
  } else if (what == "MOVE") {
    Move(GSEvents::WholeNumber(arguments.at(1)), GSEvents::Number(arguments.at(2)));
  } else if (what == "RAIDED") {
    OnCashChange(Player().cashResource.amount);
  }
}

void PanelBaseController::OnBuildClick(int segmentIndex) {
  if (isLeaving_) return;  // a building that is bought now could interrupt the next round
  Send("SYSTEM", "BUTTON_MUTED", Format("build|building_{}", segmentIndex));
  Send("BASE", "BUILD", Format("{}", segmentIndex));
}
void PanelBaseController::OnReset() { GSEvents::Tower().TriggerEvent("BASE", "RESET"); }

// ---- cards ----

void PanelBaseController::OnTowerInfoChanged() {
  if (Player().currentTowerLevel != currentTowerLevel_) return;
  for (int i = 0; i < static_cast<int>(segmentPanels.size()); ++i) FillCard(i);
  const float progress = Player().GetTowerProgress(Player().currentTowerSegmentLevels);
  if (slider) slider->SetValue(progress);
  const int percent = static_cast<int>(std::nearbyint(progress * 100));
  const std::string island = Dioramas::Instance().At(currentTowerLevel_).Name();
  SetText(txtTitle, LocalizationManager::GetString("ISLAND_PROGRESS", island, PercentText(percent)));
  OnCashChange(Player().cashResource.amount);
}

void PanelBaseController::FillCard(int segmentIndex) {
  const auto place = static_cast<std::size_t>(segmentIndex);
  const SegmentState segment = SegmentState::At(segmentIndex);
  const int level = std::max(segment.level - segment.damage, 0);
  const std::vector<std::string>& pictures = Dioramas::Instance().At(currentTowerLevel_).segments.at(place).thumbnails;
  const int picture = std::clamp(level, 0, static_cast<int>(pictures.size()) - 1);
  const std::string text =
      segment.IsComplete() ? LocalizationManager::GetString("MAX") : Formatter::FormatNumberDetail(segment.price);
  segmentPanels[place]->SetData(text, pictures.at(static_cast<std::size_t>(picture)), !segment.IsComplete(), level,
                                segment.IsComplete(), segment.damage > 0);
}

void PanelBaseController::OnCashChange(int cash) {
  for (int i = 0; i < static_cast<int>(segmentPanels.size()); ++i) {
    segmentPanels[static_cast<std::size_t>(i)]->SetEffectMode(cash < SegmentState::At(i).price);
  }
}

// ---- movement and flying rewards ----

void PanelBaseController::Move(int slot, float seconds) {
  isLeaving_ = slot != 0;
  SlideTo(slot, seconds);
  if (slot != 0) return OnCashChange(Player().cashResource.amount);
  Init({});
}

void PanelBaseController::FlyReward(const std::string& kind, const std::string& amount, const std::string& place) {
  const Vec3 from = GSEvents::Place(place);
  const bool isOnCanvas = Dot(from, from) < 1e-10f;
  std::string start = place;
  if (isOnCanvas) {
    const Vec2 middle = Place().Parent()->Get<Rect>()->Center();
    start = Format("{};{};0", middle.x, middle.y);
  }
  GSEvents::Tower().TriggerEvent("UI", "COLLECT_ITEM",
                                 Format("{}|{}|{}|{}|true|true", kind, amount, start, isOnCanvas ? "true" : "false"));
}

}  // namespace game
