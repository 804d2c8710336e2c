// Until levels come from data.
#include "game/levels/DynamicDifficulty.h"
#include "game/levels/LevelManager.h"
#include "game/levels/ThemeManager.h"

namespace game {
std::optional<std::string> DynamicDifficulty::AnalyticsValue() { return {}; }
void DynamicDifficulty::Record(int, bool, float, int) {}
LevelType LevelManager::CurrentType() { return LevelType::NORMAL; }
void LevelManager::CreateLevelByLevelIndex(int, bool) {}
void LevelManager::CreateLevelFromScriptableObject(const LevelScriptableObject&, bool) {}
void LevelManager::CreateBossLevelFromScriptableObject(int, bool) {}
void LevelManager::CreateAsmrLevelFromScriptableObject(int, bool) {}
void ThemeManager::PrepareForNewLevel() {}
void ThemeManager::ApplyColorsNow() {}
void LevelManager::PrepareForNewLevel() {}
const LevelScriptableObject* LevelManager::TryResolveSelectedLevelForReuse() const { return nullptr; }
void ThemeManager::SuspendForLevelTransition() {}
void ThemeManager::RebindPlayerSkin() {}
}  // namespace game
