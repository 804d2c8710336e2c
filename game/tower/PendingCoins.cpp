// Until the save keeps the player's coins.
#include "game/save/CurrencyManager.h"

namespace game {
static int coins = 0;
int CurrencyManager::GetCurrency() { return coins; }
void CurrencyManager::AddCurrency(int amount) { coins += amount; }
}  // namespace game
