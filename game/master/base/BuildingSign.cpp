#include "game/master/base/BuildingSign.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/master/base/SegmentState.h"
#include "game/master/bus/GSEvents.h"
#include "game/master/data/PlayerInfo.h"

namespace game {

void BuildingSign::OnCreated() {
  _hammer->Clicked.Add(this, [this] { GSEvents::Tower().TriggerEvent("BASE", "BUILD", Format("{}", id)); });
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

void BuildingSign::Show() {
  const SegmentState segment = SegmentState::At(id);
  const bool isWaiting = segment.level <= 0 && segment.damage == 0;
  _hammer->Object().SetActive(isWaiting && segment.price <= PlayerInfo::Instance().cashResource.amount);
}

}  // namespace game
