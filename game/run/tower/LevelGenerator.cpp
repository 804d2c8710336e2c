#include "game/run/tower/LevelGenerator.h"

#include "base/Log.h"
#include "base/Random.h"
#include "engine/physics/Body.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/levels/LevelDataBuilder.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelGeneratorSettings.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/levels/rings/GamePlatformItemView.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/PlatformGap.h"
#include "game/run/ball/mc.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/DynamicDifficulty.h"
#include "game/run/tower/LevelManager.h"

namespace game {

namespace {
template <class T>
bool Has(const std::vector<T>& list, int index) {
  return index >= 0 && static_cast<std::size_t>(index) < list.size();
}

Transform& Tower() { return Base::Instance()->Place(); }
}  // namespace

void LevelGenerator::OnCreated() {
  if (KeepFirst(instance_, *this)) Object().KeepBetweenScenes();
}

const std::vector<const PlatformsPoolScriptableObject*>& LevelGenerator::_pools() const {
  static const std::vector<const PlatformsPoolScriptableObject*> none;
  return levelGeneratorSettings ? levelGeneratorSettings->pools : none;
}

const std::vector<Ref<GameObject>>& LevelGenerator::platforms() const {
  static const std::vector<Ref<GameObject>> none;
  const Ref<Base> tower = Base::Instance();
  return tower ? tower->platforms : none;
}

Template LevelGenerator::TryGetPlatformPrefab(const PlatformData& platform) const {
  if (platform.PlatformPrefab()) return platform.PlatformPrefab();
  if (!Has(_pools(), platform.PlatformDifficulty())) return {};
  const PlatformsPoolScriptableObject* const pool = _pools()[static_cast<std::size_t>(platform.PlatformDifficulty())];
  if (!pool || !Has(pool->platforms, platform.PlatformID())) return {};
  return pool->platforms[static_cast<std::size_t>(platform.PlatformID())];
}

void LevelGenerator::CreateLevelFromScriptableObject(const LevelScriptableObject& level) {
  if (TryCreateLevelFromData(level)) return;
  Base::Instance()->platforms.clear();
  spawnPosition_ = LevelDataBuilder::StartY();
  if (useLevelMaker) {
    return LogWarning("[LevelGenerator] {} stays empty: useLevelMaker is on. ./levels makes levels.", level.name);
  }
  CreateLegacyRings(level);
  Finish(level.GetBoosts(), {});
}

// ---- rings ----

bool LevelGenerator::TryCreateLevelFromData(const LevelScriptableObject& source) {
  const LevelDataSettings* const settings = levelGeneratorSettings ? levelGeneratorSettings->levelData : nullptr;
  const bool isOn = Config<VTL_DataDrivenLevelsConfig>().isEnabled, hasOlderRings = !source.GetPlatforms().empty();
  if (!settings || (hasOlderRings && !isOn)) return false;
  const LevelData* const authored = settings->TryGetLevel(source);
  if (!authored) return false;
  // A level without older rings is built from its data even if `isOn` is false, but DynamicDifficulty then leaves it as
  // it is.
  const LevelData level =
      isOn ? DynamicDifficulty::Apply(*authored, &source, Base::levelNumber(), *settings) : *authored;

  Base::Instance()->platforms.clear();
  const LevelDataBuilder::Rings rings =
      LevelDataBuilder::BuildRings(level, *settings, Tower(), LevelDataBuilder::StartY());
  for (const Ref<GameObject>& ring : rings.objects) AddRing(*ring);
  spawnPosition_ = rings.endY;
  Finish(level.boosts, level.rings);
  return true;
}

void LevelGenerator::CreateLegacyRings(const LevelScriptableObject& level) {
  const std::vector<PlatformData>& authored = level.GetPlatforms();
  if (authored.empty()) LogError("[LevelGenerator] {} has no rings in the old format.", level.name);
  const int count = LevelDataBuilder::RingCount(authored.size());
  for (int i = 0; i < count; ++i) {
    const PlatformData& platform = authored[static_cast<std::size_t>(i) % authored.size()];
    if (const Ref<GameObject> ring = CreatePlatform(platform)) {
      GamePlatformView& view = *ring->Get<GamePlatformView>();
      view.ringIndex = i;
      view.ringId = ring->MadeFrom().Name();
    }
    const std::optional<float> drop = LevelDataBuilder::EvenDrop();
    spawnPosition_ += drop ? -*drop : platform.GetOffset();
  }
}

Ref<GameObject> LevelGenerator::CreatePlatform(const PlatformData& platform) {
  const Template ring = TryGetPlatformPrefab(platform);
  if (!ring) {
    LogError("[LevelGenerator] Missing platform prefab. Difficulty={}, PlatformID={}; skipping platform creation.",
             platform.PlatformDifficulty(), platform.PlatformID());
    return nullptr;
  }
  const Pose pose{.position = {0, spawnPosition_, 0}, .rotation = Rotation::Yaw(platform.platformAngle)};
  const Ref<GameObject> object = LevelDataBuilder::CopyRing(ring, Tower(), pose);
  if (object) AddRing(*object);
  return object;
}

void LevelGenerator::AddRing(GameObject& ring) {
  GamePlatformView& view = *ring.Get<GamePlatformView>();
  CreateCoins(view);
  view.OnItemHitted.Add(this, &LevelGenerator::OnPlatformItemHitted);
  Base::Instance()->platforms.push_back(ring);
}

// ---- coins, boosts and the finish ----

void LevelGenerator::CreateCoins(const GamePlatformView& ring) {
  const auto& coins = Config<CoinsCollecting>();
  if (!coins.IsEnabled || Random::Shared().Between(0.0f, 1.0f) >= coins.FreqPerPlatform) return;
  const Template coin = levelGeneratorSettings ? levelGeneratorSettings->coinPrefab : Template();
  if (!coin) return;
  const base::Rotation upright = Tower().Rotation().Inverse();
  for (const Ref<PlatformGap>& gap : ring.gaps) {
    for (int layer = 0; gap && layer < coins.LayersInPlatform; ++layer) {
      const float lift = coins.LayersInPlatform < 2 ? 0
                                                    : coins.DeltaOffset * static_cast<float>(layer) -
                                                          static_cast<float>(coins.LayersInPlatform - 1);
      coin.Copy(Tower(), {.position = Tower().ToLocal(gap->Pos() + Vec3{0, lift, 0}), .rotation = upright});
    }
  }
}

bool LevelGenerator::CreateBoost(const BoostData& boost, Vec3 position) {
  Template prefab = boost.BoostPrefab();
  if (!prefab && Has(boosters, boost.BoostID())) prefab = boosters[static_cast<std::size_t>(boost.BoostID())];
  if (!prefab) {
    LogError("Could not find boost prefab, BoostID={} BoostPrefab={}", boost.BoostID(), boost.BoostPrefab().Name());
    return false;
  }
  Base::Instance()->boosters.push_back(prefab.Copy(Tower(), {.position = position, .rotation = boost.Rotation()}));
  return true;
}

// Builds the boosts and the finish, and passes the values of the level to the tower. `rings` is empty for classic
// levels.
void LevelGenerator::Finish(const std::vector<BoostData>& boosts, const std::vector<RingData>& rings) {
  int built = 0;
  if (LevelDataBuilder::HasTreasure() || Config<FeverBoosterArrowConfig>().IsEnabled) {
    const bool isCut = Config<LevelLength>().Factor < 1;
    for (const BoostData& boost : boosts) {
      const Vec3 position = rings.empty() ? boost.Position() : boost.Position(rings);
      // Leaves out boosts below the finish: they would carry the ball through the multipliers.
      if (isCut && position.y < spawnPosition_) continue;
      built += CreateBoost(boost, position) ? 1 : 0;
    }
  }
  if (const Template prefab = levelGeneratorSettings ? levelGeneratorSettings->finish : Template()) {
    GameObject& finish = prefab.Copy(Tower(), {.position = {0, spawnPosition_, 0}});
    if (const auto view = finish.Get<GamePlatformView>()) {
      view->OnItemHitted.Add(this, &LevelGenerator::OnPlatformItemHitted);
    }
    Base::Instance()->platforms.push_back(finish);
  } else {
    LogError("[LevelGenerator] There is no finish platform to end the level with.");
  }

  Dress();

  Base& tower = *Base::Instance();
  tower.boostCount = built;
  tower.finishCoordY = Tower().ToWorld(Vec3{0, spawnPosition_, 0}).y;
  spawnPosition_ -= 15;
}

// Adds the prize, and the trunk decoration of boss levels.
void LevelGenerator::Dress() {
  constexpr float aboveFinish = 7, step = 15;
  const LevelType type = LevelManager::CurrentType();
  if (!levelGeneratorSettings || (type != LevelType::BOSS && type != LevelType::ASRM)) return;
  const auto add = [](const Template& what, float height) {
    if (what) Base::Instance()->boosters.push_back(what.Copy(Tower(), {.position = {0, height, 0}}));
  };
  const LevelGeneratorSettings& settings = *levelGeneratorSettings;
  if (type == LevelType::ASRM) return add(settings.bonusPrize, spawnPosition_ + aboveFinish);
  add(settings.bossPrize, spawnPosition_ + aboveFinish);
  for (float height = 3 * step; height > spawnPosition_ + step; height -= step) add(settings.bossTrunk, height);
}

void LevelGenerator::OnPlatformItemHitted(GamePlatformItemType type) {
  const Ref<mc> ball = mc::Instance();
  if (type == GamePlatformItemType::Breakable && ball) ball->m_rigidbody().Accelerate(Body::Gravity() * -2);
}

}  // namespace game
