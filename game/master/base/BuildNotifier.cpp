#include "game/master/base/BuildNotifier.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "game/master/data/Economy.h"
#include "game/master/data/PlayerInfo.h"
#include "game/master/data/RaidData.h"

namespace game {

int BuildNotifier::GetCurrentNotifierCount() {
  constexpr int most = 5;
  const PlayerInfo& player = PlayerInfo::Instance();
  const auto& segments = Economy::Current().SegmentsOf(player.currentTowerLevel);
  int cash = player.cashResource.amount, count = 0;
  const auto buy = [&](int price) {
    if (price > cash) return;
    cash -= price;
    ++count;
  };
  const std::size_t known = std::min(segments.size(), player.currentTowerSegmentLevels.size());
  for (std::size_t i = 0; i < known && count < most; ++i) {
    const std::vector<int>& costs = segments[i].costs;
    const int level = player.currentTowerSegmentLevels[i];
    const int damage = player.damageBuildingPlayerInfo.GetBuildingDamage(player.currentTowerLevel, static_cast<int>(i));
    if (damage > 0) buy(RaidData::Current().GetRepairCost(level, damage, costs));
    for (std::size_t next = static_cast<std::size_t>(std::max(level, 0)); next < costs.size(); ++next) buy(costs[next]);
  }
  return std::min(count, most);
}

void BuildNotifier::OnEnabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.cashResource.OnChange.Add(this, &BuildNotifier::OnCashChange);
  player.OnTowerInfoChanged.Add(this, &BuildNotifier::UpdateNotifier);
  UpdateNotifier();
}
void BuildNotifier::OnDisabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.cashResource.OnChange.Remove(this, &BuildNotifier::OnCashChange);
  player.OnTowerInfoChanged.Remove(this, &BuildNotifier::UpdateNotifier);
}

void BuildNotifier::UpdateNotifier() {
  const int count = GetCurrentNotifierCount();
  _buildNotifier->SetActive(count >= 1);
  _textNotifier->SetText(Format("{}", count));
  OnIndicatorChanged.Raise(count);
}

}  // namespace game
