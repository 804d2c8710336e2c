// What other branches build: goes as they are merged.
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/levels/DynamicDifficulty.h"
#include "game/levels/LevelManager.h"
#include "game/levels/ThemeManager.h"
#include "game/save/CurrencyManager.h"

namespace engine {
void Group::SetAlpha(float) {}
void Group::SetBlocksTouches(bool) {}
void Group::SetInteractable(bool) {}
void Label::SetText(const std::string&) {}
}  // namespace engine

namespace game {
static int coins = 0;
int CurrencyManager::GetCurrency() { return coins; }
void CurrencyManager::AddCurrency(int amount) { coins += amount; }
std::optional<std::string> DynamicDifficulty::AnalyticsValue() { return {}; }
void DynamicDifficulty::Record(int, bool, float, int) {}
LevelType LevelManager::CurrentType() { return LevelType::NORMAL; }
void LevelManager::CreateLevelByLevelIndex(int, bool) {}
void LevelManager::CreateLevelFromScriptableObject(const LevelScriptableObject&, bool) {}
void LevelManager::CreateBossLevelFromScriptableObject(int, bool) {}
void LevelManager::CreateAsmrLevelFromScriptableObject(int, bool) {}
void ThemeManager::PrepareForNewLevel() {}
void ThemeManager::SuspendForLevelTransition() {}
void ThemeManager::RebindPlayerSkin() {}
}  // namespace game
