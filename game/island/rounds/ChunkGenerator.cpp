#include "game/island/rounds/ChunkGenerator.h"

#include <algorithm>
#include <numbers>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/helpers/Collections.h"
#include "game/island/rounds/CollectibleItem.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/islanddata/Dioramas.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/run/ballskins/SkinData.h"

namespace game {
namespace {
constexpr std::size_t chunksAhead = 3;
constexpr float asmrTop = 10;           // higher than in other towers
constexpr float collectibleHeight = 5;  // above the disk
constexpr int luckTemplate = 1, skillTemplate = 0;

float AsmrStart(int type) {
  constexpr float angles[] = {130, 30, 30, 320, 320};
  return type < static_cast<int>(std::size(angles)) ? angles[type] : 0;
}
}  // namespace

void ChunkGenerator::OnEnabled() {
  PlayerInfo::Instance().OnTowerInfoChanged.Add(this, &ChunkGenerator::Reset);
  SymbolCollectionEvent::Instance().OnEventStarted.Add(this, &ChunkGenerator::OnSymbolEventStarted);
}
void ChunkGenerator::OnDisabled() {
  PlayerInfo::Instance().OnTowerInfoChanged.Remove(this, &ChunkGenerator::Reset);
  SymbolCollectionEvent::Instance().OnEventStarted.Remove(this, &ChunkGenerator::OnSymbolEventStarted);
}

// Rebuilds the tower for the new event. Does nothing while the event is locked: the player does not see a locked event,
// and a rebuild could interrupt a turning reward wheel.
void ChunkGenerator::OnSymbolEventStarted() {
  if (SymbolCollectionEvent::Instance().IsUnlocked) Reset();
}

bool ChunkGenerator::isAsmr() { return Config<VortelMasterASMRConfig>().IsAsmrEnabled; }

// ---- tower ----

void ChunkGenerator::Reset() {
  MakeDecals();
  for (Chunk& chunk : chunkDatas_) {
    for (ChunkData& data : chunk) {
      ReleaseCollectible(data);
      DestroyDisk(data);
    }
  }
  chunkDatas_.clear();
  currentDisk_ = 0;
  currentYOffset_ = gapDisk_;
  for (std::size_t i = 0; i < chunksAhead; ++i) chunkDatas_.push_back(GenerateChunk(i == 0));
  ResetPosition();  // the ball may already be on the disk
}

void ChunkGenerator::ResetPosition() {
  if (chunkDatas_.empty()) return;
  const Chunk& current = chunkDatas_.front();
  const auto standing = std::ranges::find(current, false, &ChunkData::IsDestroyed);
  const auto passed = std::min<std::ptrdiff_t>(standing - current.begin(), std::ssize(current) - 1);
  const bool winds = isAsmr();
  const auto gapBelow = [&](const ChunkData& data) {
    const bool isEnd = &data == &current.front() || &data == &current.back();
    return winds && isEnd ? chunkSetting->asmrFirstDiskOffset : gapDisk_;
  };
  float height = gapDisk_ + (winds ? asmrTop : 0);
  for (auto data = current.begin(); data != current.begin() + passed; ++data) height += gapBelow(*data);
  currentDisk_ = 0;
  for (Chunk& chunk : chunkDatas_) {
    for (ChunkData& data : chunk) {
      if (data.IsDestroyed) ReleaseCollectible(data);  // the ball has missed the collectible
      if (data.collectible) {
        const Vec3 place = data.collectible->Place().Position();
        data.collectible->Place().SetPosition({place.x, height + collectibleHeight, place.z});
      }
      if (data.IsDestroyed) {
        ++currentDisk_;
      } else if (data.disk) {
        data.disk->Place().SetPosition({0, height, 0});
      }
      height -= gapBelow(data);
    }
    if (!isModeStay_) height -= gapChunk_;
  }
}

void ChunkGenerator::ResetNextChunk() {
  if (chunkDatas_.empty()) return;
  ChunkData& data = chunkDatas_.front()[currentDisk_];
  ReleaseCollectible(data);
  DestroyDisk(data);
  data = GetChunkData(Start, AnyOf(Start));
}

void ChunkGenerator::ResetCurrentChunk() {
  if (chunkDatas_.empty()) return;
  Chunk& chunk = chunkDatas_.front();
  if (isModeStay_ && chunk.front().difficultyID != Start) {
    chunk.insert(chunk.begin(), GetChunkData(Start, AnyOf(Start)));
  }
  for (ChunkData& data : chunk) {
    if (!data.IsDestroyed) continue;
    data.IsDestroyed = false;
    CreateDisk(data);
  }
}

Ref<GameObject> ChunkGenerator::GetLastDisk() const {
  return chunkDatas_.empty() ? nullptr : chunkDatas_.front()[currentDisk_].disk;
}

void ChunkGenerator::AddDiskIndex() {
  if (chunkDatas_.empty()) return;
  Chunk& chunk = chunkDatas_.front();
  chunk[currentDisk_].IsDestroyed = true;
  if (++currentDisk_ < chunk.size()) return;
  currentDisk_ = 0;
  for (ChunkData& data : chunk) ReleaseCollectible(data);
  chunkDatas_.erase(chunkDatas_.begin());
  chunkDatas_.push_back(GenerateChunk(false));
}

int ChunkGenerator::GetDiskCount() const {
  return chunkDatas_.empty() ? 0 : static_cast<int>(chunkDatas_.front().size());
}
float ChunkGenerator::GetCurrentDiskDragValue() const {
  return static_cast<float>(currentDisk_) / static_cast<float>(std::max(GetDiskCount() - 1, 1));
}

// ---- chunks ----

void ChunkGenerator::TakeColours() {
  const DioramaInfo& island = Dioramas::Instance().At(PlayerInfo::Instance().currentTowerLevel);
  const auto take = [](const Ref<Material>& material, const char* part, const std::string& color) {
    if (material && !color.empty()) material->SetColor(part, Color::Hex(color));
  };
  take(obstacleMaterial, "_ColorMain", island.mainObstacleColor);
  take(obstacleMaterial, "_MidColor", island.midObstacleColor);
  take(obstacleMaterial, "_SpecColor", island.specObstacleColor);
  take(diskBreakMaterial, "_ColorMain", island.mainBrokenColor);
  take(diskBreakMaterial, "_MidColor", island.midBrokenColor);
  take(diskBreakMaterial, "_SpecColor", island.specBrokenColor);
}

// Returns the number of disks from each of the pools Begin to Hard.
std::array<int, 4> ChunkGenerator::CountDisks(int total) const {
  const bool isEasy = !PlayerInfo::Instance().HasLearnedToFight() || chunkSetting->GetTotalDiskAmountSet() <= 0;
  if (isEasy) return {total, 0, 0, 0};
  return {chunkSetting->GetBeginDiskAmount(total), chunkSetting->GetEasyDiskAmount(total),
          chunkSetting->GetMidDiskAmount(total), chunkSetting->GetHardDiskAmount(total)};
}

int ChunkGenerator::AnyOf(Pool pool) const {
  return Random::Shared().Below(std::max(static_cast<int>(pools[pool].size()), 1));
}

ChunkGenerator::Chunk ChunkGenerator::GenerateChunk(bool first) {
  Random& random = Random::Shared();
  const ChunkSetting& setting = *chunkSetting;
  const bool winds = isAsmr();
  TakeColours();
  gapDisk_ = winds ? setting.asmrDiskGap : setting.diskGap;
  gapChunk_ = setting.chunkGap;
  isModeStay_ = setting.IsEndChunkStay;
  const int wanted = winds ? random.Between(setting.minAsmrDiskAmount, setting.maxAsmrDiskAmount)
                           : random.Between(setting.minDiskAmount, setting.maxDiskAmount);
  const int total = std::max(wanted, 2);  // at least the first and the last disk
  std::array<int, 4> left = CountDisks(total);

  float twist = random.Between(setting.asmrMinDiskRotation, setting.asmrMaxDiskRotation);
  int asmrType = AnyOf(Asmr);
  for (int draws = 0; asmrType == lastAsmrDisk_ && draws < 20; ++draws) asmrType = AnyOf(Asmr);
  float asmrAngle = AsmrStart(asmrType);

  Chunk chunk;
  chunk.reserve(static_cast<std::size_t>(total) + 1);  // a lost round adds a start disk
  std::size_t difficulty = 0;
  for (int i = 0; i < total; ++i) {
    if (i == 0 && (first || !isModeStay_)) {
      chunk.push_back(GetChunkData(Start, AnyOf(Start)));
    } else if (i == total - 1) {
      const int type = setting.IsFinishDiskLuck ? luckTemplate : skillTemplate;
      chunk.push_back(GetChunkData(Finish, type));
    } else if (winds) {
      if (i == total / 2) twist = -twist;
      asmrAngle += twist;
      lastAsmrDisk_ = asmrType;
      chunk.push_back(GetChunkData(Asmr, asmrType, asmrAngle));
    } else {
      while (left[difficulty] <= 0 && difficulty + 1 < left.size()) ++difficulty;
      --left[difficulty];
      const Pool pool = static_cast<Pool>(Begin + static_cast<int>(difficulty));
      chunk.push_back(GetChunkData(pool, AnyOf(pool)));
    }
    const float step = random.Between(setting.minRotation, setting.maxRotation);
    constructAngle_ += random.Between(-5, 5) < 0 ? -step : step;
    currentYOffset_ -= gapDisk_;
  }
  if (!isModeStay_) currentYOffset_ -= gapChunk_;
  AddCollectibles(chunk);
  return chunk;
}

// ---- disks ----

ChunkData ChunkGenerator::GetChunkData(int difficulty, int type) {
  return GetChunkData(difficulty, type, constructAngle_);
}
ChunkData ChunkGenerator::GetChunkData(int difficulty, int type, float angle, float height) {
  const float offset = height == -1 ? currentYOffset_ : height;
  ChunkData data{.difficultyID = difficulty, .diskTypeID = type, .angle = angle, .offset = offset};
  CreateDisk(data);
  return data;
}

void ChunkGenerator::CreateDisk(ChunkData& data) {
  const auto difficulty = static_cast<std::size_t>(data.difficultyID), type = static_cast<std::size_t>(data.diskTypeID);
  const bool hasPool = difficulty < pools.size() && !pools[difficulty].empty();
  const std::vector<Template>& pool = pools[hasPool ? difficulty : Begin];
  if (pool.empty()) return LogError("{}: there are no disk templates to build a chunk", LogName());
  GameObject& disk = pool[hasPool && type < pool.size() ? type : 0].Copy(Place());
  disk.Place().SetPosition({0, data.offset, 0});
  disk.Place().SetRotation(Rotation::Yaw(data.angle));
  data.disk = disk;
  if (data.difficultyID != Finish) GiveMaterial(disk);
}

// Uses the material of the player's island, if it has one.
void ChunkGenerator::GiveMaterial(GameObject& disk) {
  const std::string& material = Dioramas::Instance().At(PlayerInfo::Instance().currentTowerLevel).diskMaterial;
  if (material.empty()) return;
  for (const Ref<Renderer>& look : disk.FindAllBelow<Renderer>()) {
    if (look->Object().Tag() != tags::Fail) look->SetMaterial(Material::Named(material));
  }
}

void ChunkGenerator::DestroyDisk(ChunkData& data) {
  if (data.IsDestroyed || !data.disk) return;
  data.disk->SetActive(false);
  KeepDecals();
  data.disk->Destroy();
  data.disk = nullptr;
}

// ---- collectibles ----

void ChunkGenerator::AddCollectibles(Chunk& chunk) {
  if (collectiblePrefabs.empty()) return;
  std::vector<ChunkData*> places;
  for (ChunkData& data : chunk) {
    if (data.difficultyID != Start && data.difficultyID != Finish) places.push_back(&data);
  }
  const int count = std::min(chunkSetting->collectibleAmount, static_cast<int>(places.size()));
  for (int i = 0; i < count; ++i) {
    const int any = Random::Shared().Between(i, static_cast<int>(places.size()));
    std::swap(places[static_cast<std::size_t>(i)], places[static_cast<std::size_t>(any)]);
    CreateCollectible(*places[static_cast<std::size_t>(i)]);
  }
}

Vec2 ChunkGenerator::RandomPositionOnDisk(float inner, float outer) {
  const float radius = Random::Shared().Between(inner, outer);
  const float angle = Random::Shared().Between(0.0f, 2 * std::numbers::pi_v<float>);
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

void ChunkGenerator::CreateCollectible(ChunkData& data) {
  const Template& source = GetRandom(collectiblePrefabs);
  auto pool = std::ranges::find(collectiblePools_, source, &CollectiblePool::source);
  if (pool == collectiblePools_.end()) pool = collectiblePools_.insert(pool, {source, {}});
  while (!pool->free.empty() && !data.collectible) {
    data.collectible = pool->free.back();
    pool->free.pop_back();
  }
  if (!data.collectible) data.collectible = source.Copy(collectibleContainer);
  const Vec2 aside = RandomPositionOnDisk(innerRadius, outerRadius);
  Transform& place = data.collectible->Place();
  place.SetScale(3);
  place.SetLocalRotation({});
  place.SetPosition({aside.x, data.offset + collectibleHeight, aside.y});
  data.collectible->SetActive(true);
  data.HasCollectible = true;
}

void ChunkGenerator::ReleaseCollectible(ChunkData& data) {
  data.HasCollectible = false;
  const Ref<GameObject> object = std::exchange(data.collectible, nullptr);
  if (!object) return;
  const auto pool = std::ranges::find(collectiblePools_, object->MadeFrom(), &CollectiblePool::source);
  if (pool == collectiblePools_.end() || pool->free.size() >= MaxRetainedCollectiblesPerPrefab) {
    return object->Destroy();
  }
  object->SetActive(false);
  pool->free.push_back(object);
}

void ChunkGenerator::RemoveCollectible(CollectibleItem& item) {
  for (Chunk& chunk : chunkDatas_) {
    for (ChunkData& data : chunk) {
      if (data.HasCollectible && data.collectible == Ref<GameObject>(item.Object())) return ReleaseCollectible(data);
    }
  }
}

// ---- splats ----

void ChunkGenerator::MakeDecals() {
  for (Ref<GameObject>& splat : decals_) {
    if (splat || !decalPrefab) continue;
    splat = decalPrefab.Copy(Place());
    splat->SetActive(false);
  }
}

void ChunkGenerator::SetDecal(const Contact& contact, float x, float z, Color color, const SkinData* skin) {
  if (!contact.other || !decalPrefab) return;
  const SplashParticleConfig& config = Config<SplashParticleConfig>();
  Ref<GameObject>& splat = decals_[nextDecal_];
  Playback& fade = fading_[nextDecal_];
  nextDecal_ = (nextDecal_ + 1) % decals_.size();
  if (!splat) MakeDecals();  // the splats were destroyed together with a disk
  splat->SetActive(false);   // restarts the splat when it becomes active

  Transform& place = splat->Place();
  Transform& touched = contact.other->Place();
  place.SetParent(touched, Transform::Keep::World);
  place.SetRotation(Rotation::Looking(-Vec3::Up, Vec3::Forward) *
                    Rotation::Around(Vec3::Forward, Random::OfDecoration().Between(0.0f, 360.0f)));
  place.SetPosition({x, touched.Position().y + config.YOffset, z});
  const Ref<Renderer> paint = splat->FindBelow<Renderer>();
  if (!paint) return;
  if (skin) paint->overrides.SetColor("_Color", skin->meshSkinData.OverrideColor ? color : Color::White);
  paint->overrides.SetNumber("_Transparency", 1);
  splat->SetActive(true);

  fade.Stop();
  const auto read = [](Renderer& it) { return it.overrides.Number("_Transparency"); };
  const auto write = [](Renderer& it, float part) { it.overrides.SetNumber("_Transparency", part); };
  fade = TweenTo(*paint, read, write, 0.0f, config.Duration).Ease(Ease::InOutSine).Delay(config.Delay).Play(this);
}

void ChunkGenerator::KeepDecals() {
  for (const Ref<GameObject>& splat : decals_) {
    if (!splat || splat->IsActiveInScene()) continue;
    splat->SetActive(false);
    splat->Place().SetParent(Place(), Transform::Keep::Local);
  }
}

}  // namespace game
