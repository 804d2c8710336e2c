#include "game/island/buildings/BuildNotifier.h"

#include <algorithm>

#include "base/Text.h"
#include "game/island/buildings/SegmentState.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/widgets/Parts.h"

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
    const SegmentState segment = SegmentState::At(static_cast<int>(i));
    if (segment.damage > 0) buy(segment.price);
    for (int level = segment.level; level < segment.top; ++level) {
      buy(segments[i].costs[static_cast<std::size_t>(level)]);
    }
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
  Show(buildNotifier, count >= 1);
  SetText(textNotifier, Format("{}", count));
  OnIndicatorChanged.Raise(count);
}

}  // namespace game
