#include "game/home/mapchests/TrophyRoadCoinPanel.h"

#include <cmath>

#include "base/Text.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/save/CurrencyManager.h"

namespace game {

void TrophyRoadCoinPanel::Show(int coins) { gainCoinCountTxt->SetText(Format("{:02}", coins)); }

void TrophyRoadCoinPanel::SetGainCountTxt(int gain, bool alreadyAdded) {
  const int start = CurrencyManager::GetCurrency() - (alreadyAdded ? gain : 0);
  const auto show = [this](double coins) { Show(static_cast<int>(std::lround(coins))); };
  StopTweens(this);
  Show(start);
  Change(start, start + gain, 1, show).Delay(0.5f).InRealTime().Play(this);
}

}  // namespace game
