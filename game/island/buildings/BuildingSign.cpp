#include "game/island/buildings/BuildingSign.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/island/buildings/SegmentState.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/PlayerInfo.h"

namespace game {

void BuildingSign::OnCreated() {
  hammer->Clicked.Add(this, [this] { GSEvents::Tower().TriggerEvent("BASE", "BUILD", Format("{}", id)); });
}
void BuildingSign::OnEnabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.cashResource.OnChange.Add(this, &BuildingSign::OnCashChange);
  player.OnTowerInfoChanged.Add(this, &BuildingSign::Show);
  Show();
}
void BuildingSign::OnDisabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.cashResource.OnChange.Remove(this, &BuildingSign::OnCashChange);
  player.OnTowerInfoChanged.Remove(this, &BuildingSign::Show);
}

void BuildingSign::Show() { hammer->Object().SetActive(id == NextPlace()); }

int BuildingSign::NextPlace() {
  const PlayerInfo& player = PlayerInfo::Instance();
  int next = -1, price = player.cashResource.amount;
  for (int i = 0; i < static_cast<int>(player.currentTowerSegmentLevels.size()); ++i) {
    const SegmentState segment = SegmentState::At(i);
    if (segment.level > 0 || segment.damage > 0 || segment.price > price) continue;
    if (next >= 0 && segment.price == price) continue;
    next = i;
    price = segment.price;
  }
  return next;
}

}  // namespace game
