#include "game/island/buildings/PanelSagaController.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/ScrollList.h"
#include "game/island/buildings/SagaItem.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/Dioramas.h"
#include "game/parts/islanddata/PlayerInfo.h"

namespace game {

static int IslandCount() { return static_cast<int>(Dioramas::Instance().dioramas.size()); }
static std::string ThumbnailOf(int island) { return "sprites/islands/" + Dioramas::Instance().At(island).ground; }

int PanelSagaController::GetCellCount() { return IslandCount() + 1; }

void PanelSagaController::SetData(const std::vector<std::string>& arguments) {
  const std::string& what = arguments.at(0);
  const std::string island = arguments.size() > 1 ? arguments[1] : "";
  if (what == "INIT") {
    Show();
  } else if (what == "UPDATE") {
    currentProgress_ = GSEvents::WholeNumber(island);
    Show();
  } else if (what == "FOCUS" && island.empty()) {
    currentProgress_ = PlayerInfo::Instance().currentTowerLevel + 1;
    Show();
    FocusItem(PlayerInfo::Instance().currentTowerLevel);
  } else if (what == "FOCUS") {
    FocusItem(GSEvents::WholeNumber(island));
    // Short enough to keep the island visible in a low list.
    const float stillToScroll = std::min(550.0f, scroll->Area().Size().y * 0.4f);
    scroll->SetOffset(scroll->Offset() + stillToScroll);
  } else if (what == "UNLOCK") {
    Unlock();
  }
}

void PanelSagaController::Show() {
  scroll->Show(GetCellCount(), [this](int position, GameObject& cell) { SetCell(cell, position); });
}

void PanelSagaController::SetCell(GameObject& cell, int position) const {
  const Ref<SagaItem> item = cell.Get<SagaItem>();
  if (position == 0) return item->SetData(-1, "", "", true, true);
  const int island = IslandCount() - position;
  const std::string name = Dioramas::Instance().At(island).Name();
  item->SetData(island, name, ThumbnailOf(island), island >= currentProgress_, false);
}

Ref<SagaItem> PanelSagaController::GetItem(int island) const {
  const Ref<GameObject> row = scroll->RowAt(island < 0 ? 0 : IslandCount() - island);
  const Ref<SagaItem> item = row ? row->Get<SagaItem>() : nullptr;
  return item && item->index == island ? item : nullptr;
}

void PanelSagaController::FocusItem(int island) { scroll->ScrollTo(IslandCount() - island - 1); }

void PanelSagaController::Unlock() {
  const int island = PlayerInfo::Instance().currentTowerLevel;
  currentProgress_ = island;
  CallAfter(this, RealSeconds(0.5), [this, island] {
    scroll->ScrollTo(IslandCount() - island, 1);
    CallAfter(this, Seconds(1), [this, island] { Present(island); });
  });
}

void PanelSagaController::Present(int island) {
  currentProgress_ = island + 1;  // also for rows that are filled later
  const Ref<SagaItem> item = GetItem(island);
  if (!item) return;
  const auto celebrate = [] { GSEvents::Tower().TriggerEvent("UI", "EFFECT", "SegmentUpgrade|2"); };
  GSEvents::Tower().TriggerEvent("SOUND", "PLAY_SFX", "TOWER");
  celebrate();
  item->container->ScaleTo(unlockScale, 0.4f).Ease(Ease::OutCubic).Play(item);
  CallAfter(this, Seconds(0.4), [this, island, celebrate] {  // not a callback of the tween, which a touch may stop
    GSEvents::Tower().TriggerEvent("SOUND", "PLAY_HAPTIC", "2|0.6|0.2");
    celebrate();
    if (const Ref<SagaItem> shown = GetItem(island)) shown->Unlock(ThumbnailOf(island));
  });
}

}  // namespace game
