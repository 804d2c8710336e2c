#include "game/run/tower/LevelManager.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/LevelDataBuilder.h"
#include "game/levels/LevelGroupScriptableObject.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/levels/nextlevel/LevelPath.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/ClassicPoolsRuntimeLevelRandomizer.h"
#include "game/run/tower/LevelGenerator.h"
#include "game/run/tower/ThemeManager.h"

namespace game {
using Keys = PlayerPrefsKeys;

namespace {
const LevelGroupScriptableObject* NearestGroup(const LevelManager::Groups& groups, int index) {
  return groups.empty() ? nullptr
                        : LevelPath::GroupAt(groups, std::clamp(index, 0, static_cast<int>(groups.size()) - 1));
}

const LevelScriptableObject* TryResolveExoticLevel(const LevelManager::Groups& groups, int group, int index) {
  return LevelPath::LevelAt(NearestGroup(groups, group), index);
}

void Build(const LevelScriptableObject& level) {
  if (const Ref<LevelGenerator> generator = Expected<LevelGenerator>()) {
    generator->CreateLevelFromScriptableObject(level);
  } else {
    LogError("[LevelManager] There is no level generator to build {}.", level.name);
  }
}
}  // namespace

LevelManager::LevelManager() = default;
LevelManager::~LevelManager() = default;

void LevelManager::OnCreated() {
  if (KeepFirst(instance_, *this)) SetType(levelType);
}

void LevelManager::SetType(LevelType type) {
  levelType = type;
  LevelDataBuilder::BuildFor(type);
}

LevelType LevelManager::CurrentType() { return instance_ ? instance_->levelType : LevelType::NORMAL; }
bool LevelManager::IsOnPath() { return CurrentType() == LevelType::NORMAL || CurrentType() == LevelType::FRUITS; }

void LevelManager::PrepareForNewLevel() {
  ReleaseRuntimeLevel();
  current_ = nullptr;
  currentGroup_ = nullptr;
  isBonus = false;
  SetType(LevelType::NORMAL);
  exoticLevelNumber = -1;
}

void LevelManager::ReleaseRuntimeLevel() {
  if (!ownedRuntimeLevel_) return;
  if (current_ == ownedRuntimeLevel_.get()) current_ = nullptr;
  // Clears the direct choice of this level, so that the player continues on the path.
  if (LevelChoice::Specific == ownedRuntimeLevel_.get()) LevelChoice::Specific = nullptr;
  ownedRuntimeLevel_.reset();
}

// ---- choosing a level ----

int LevelManager::GetGroupIndex() const {
  const int wanted = Config<KWZRemoteConfig>().SagaMapLevelGroupIndex;
  return wanted < static_cast<int>(levelGroupScriptableObjects.size()) ? wanted : defaultLevelGroup;
}

// Returns the group that the configuration names. If it does not exist, returns the usual group, or any group with
// levels.
const LevelGroupScriptableObject* LevelManager::GroupToPlay(int group) const {
  if (const auto* const wanted = LevelPath::GroupAt(levelGroupScriptableObjects, group)) return wanted;
  LogError("[LevelManager] There is no level group {}; the usual levels are played.", group);
  if (const auto* const usual = LevelPath::GroupAt(levelGroupScriptableObjects, GetGroupIndex())) return usual;
  for (const LevelGroupScriptableObject* any : levelGroupScriptableObjects) {
    if (any && any->GetLevelsCount() > 0) return any;
  }
  return nullptr;
}

void LevelManager::CreateLevelByLevelIndex(int index, bool) {
  PrepareForNewLevel();
  const LevelPath::Place resolved = LevelPath::ResolveLevel(levelGroupScriptableObjects, GetGroupIndex(), index);
  const LevelGroupScriptableObject* const group = GroupToPlay(resolved.group);
  const LevelScriptableObject* level = LevelPath::LevelAt(group, index);
  if (group && index >= 0) ownedRuntimeLevel_ = ClassicPoolsRuntimeLevelRandomizer::TryCreate(*group, level, index);
  if (ownedRuntimeLevel_) level = ownedRuntimeLevel_.get();
  if (!level) return LogError("[LevelManager] There is no level {} to build.", index + 1);

  Play(*level, resolved.type == LevelType::NORMAL ? level->LevelType : resolved.type);
  currentGroup_ = group;
  SetType(resolved.type);
}

void LevelManager::CreateLevelFromScriptableObject(const LevelScriptableObject& level, bool) {
  Play(level, level.LevelType);
}

void LevelManager::Play(const LevelScriptableObject& level, LevelType type) {
  if (ownedRuntimeLevel_.get() != &level) ReleaseRuntimeLevel();
  current_ = &level;
  currentGroup_ = nullptr;
  isBonus = level.isBonus;
  SetType(type);
  exoticLevelNumber = -1;
  Build(level);
  const Ref<ThemeManager> themes = ThemeManager::Instance();
  if (level.customColorTheme && themes) themes->SetColorTheme(level.customColorTheme);
}

void LevelManager::CreateMissionLevelFromScriptableObject(const LevelScriptableObject& level) {
  PrepareForNewLevel();
  Play(level, LevelType::MISSION);
}

void LevelManager::CreateBossLevelFromScriptableObject(int index, bool) {
  CreateExoticLevel(LevelType::BOSS, bossGroupScriptableObjects, Config<KWZExoticLevelsRemoteConfig>().BOSSgroupIndex,
                    index);
}

void LevelManager::CreateAsmrLevelFromScriptableObject(int index, bool) {
  CreateExoticLevel(LevelType::ASRM, asmrGroupScriptableObjects, Config<KWZExoticLevelsRemoteConfig>().ASMRgroupIndex,
                    index);
}

void LevelManager::CreateExoticLevel(LevelType type, const Groups& groups, int group, int index) {
  PrepareForNewLevel();
  SetType(type);
  currentGroup_ = NearestGroup(groups, group);
  current_ = LevelPath::LevelAt(currentGroup_, index);
  if (!current_) {
    LogError("[LevelManager] There is no level {} of type {} to build; an ordinary one is played.", index,
             NameOf(type));
    return CreateLevelByLevelIndex(Base::currentLevel(), false);
  }
  isBonus = type == LevelType::ASRM && current_->isBonus;
  Build(*current_);
  if (const Ref<ThemeManager> themes = Expected<ThemeManager>()) {
    const ColorThemeConfig* const lists = themes->GetColorThemeConfig();
    static const std::vector<const ColorTheme*> none;
    const auto& list = !lists ? none : type == LevelType::BOSS ? lists->BossThemes : lists->AsmrThemes;
    themes->SelectColorTheme(index, list, type, true);
  }
  exoticLevelNumber = index;
}

// ---- levels that can be built in the loaded scene ----

const LevelScriptableObject* LevelManager::TryResolveSelectedLevelForReuse() const {
  const auto& exotic = Config<KWZExoticLevelsRemoteConfig>();
  const LevelType type = LevelChoice::Type();
  if (type == LevelType::BOSS) {
    return TryResolveExoticLevel(bossGroupScriptableObjects, exotic.BOSSgroupIndex, LevelChoice::Number(type));
  }
  if (type == LevelType::ASRM) {
    return TryResolveExoticLevel(asmrGroupScriptableObjects, exotic.ASMRgroupIndex, LevelChoice::Number(type));
  }
  if (LevelChoice::Mission() != MissionChoice::None) {
    const Ref<MissionsManager> missions = MissionsManager::Instance();
    return missions ? missions->TryResolveMissionForReuse() : nullptr;
  }
  if (LevelChoice::Specific) return LevelChoice::Specific;
  return TryResolveNormalLevelForReuse(Keys::VORTEL_CURRENT_LEVEL.Get(0));
}

const LevelScriptableObject* LevelManager::TryResolveNormalLevelForReuse(int index) const {
  if (index < 0 || Config<KWZRemoteConfig>().SagaMapLevelGroupIndex < 0) return nullptr;
  const LevelPath::Place resolved = LevelPath::ResolveLevel(levelGroupScriptableObjects, GetGroupIndex(), index);
  return resolved.isSound ? LevelPath::LevelAt(LevelPath::GroupAt(levelGroupScriptableObjects, resolved.group), index)
                          : nullptr;
}

// ---- checks for authors ----

void LevelManager::Check() const {
  const Ref<LevelGenerator> generator = LevelGenerator::Instance();
  if (levelGroupScriptableObjects.empty() || !levelGroupScriptableObjects.front()) return;
  bool allFound = true;
  for (const LevelScriptableObject* level : levelGroupScriptableObjects.front()->levels) {
    if (!level) continue;
    for (const PlatformData& platform : level->GetPlatforms()) {
      if (generator && generator->TryGetPlatformPrefab(platform)) continue;
      allFound = false;
      LogError("Error at : {}, platform pool : {}, platform id : {}", level->name, platform.PlatformDifficulty(),
               platform.PlatformID());
    }
  }
  if (allFound) LogError("All Clear !");
}

const LevelScriptableObject* LevelManager::TryFindLevelScriptableObjectByName(const std::string& name) const {
  for (const Groups* groups :
       {&levelGroupScriptableObjects, &bossGroupScriptableObjects, &asmrGroupScriptableObjects}) {
    for (const LevelGroupScriptableObject* group : *groups) {
      if (!group) continue;
      for (const LevelScriptableObject* level : group->levels) {
        if (level && level->name == name) return level;
      }
    }
  }
  return nullptr;
}

}  // namespace game
