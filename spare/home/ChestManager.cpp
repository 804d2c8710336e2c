/*
 * Keeps the key count in the saved wallet, so each call reads or writes it there directly.
 */
#include "spare/home/ChestManager.h"

#include "game/save/SaveData.h"
#include "game/save/sections/WalletData.h"

namespace game {

int ChestManager::Keys() { return SaveData::Wallet().ChestKeys(); }
void ChestManager::RewardKey() { SaveData::Wallet().SetChestKeys(Keys() + 1); }
void ChestManager::ConsumeKeys() { SaveData::Wallet().SetChestKeys(0); }

}  // namespace game
