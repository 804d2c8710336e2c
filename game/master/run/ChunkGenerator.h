#pragma once
#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/master/run/ChunkSetting.h"

namespace game {
class CollectibleItem;
class SkinData;

// A disk as it was drawn, to make it again.
struct ChunkData {
  int difficultyID = 0;         // the pool of templates, see ChunkGenerator::Pool
  int diskTypeID = 0;           // the template in it
  float angle = 0, offset = 0;  // its turn and its height
  Ref<GameObject> disk = nullptr;
  bool IsDestroyed = false;  // the ball has passed or broken it
  bool HasCollectible = false;
  Ref<GameObject> collectible = nullptr;
};

// Makes the disks of the second mode's tower, three chunks ahead. A chunk is a round: from a start disk through harder
// and harder ones down to the rewards.
class ChunkGenerator : public Component {
 public:
  // ---- placed by the author ----
  enum Pool { Start, Begin, Easy, Mid, Hard, Finish, Asmr, PoolCount };
  std::array<std::vector<Template>, PoolCount> pools;  // of disks; Finish: only one, or that of skill and that of luck
  const ChunkSetting* chunkSetting = &ChunkSetting::Instance();  // that of the game
  Ref<Material> obstacleMaterial, diskBreakMaterial;             // take the colours of the player's island
  Ref<Transform> collectibleContainer;
  std::vector<Template> collectiblePrefabs;
  float innerRadius = 28, outerRadius = 30;  // where they lie
  Template decalPrefab;                      // a splat: the renderer is below it

  using Chunk = std::vector<ChunkData>;
  const std::vector<Chunk>& Chunks() const { return chunkDatas_; }
  bool IsModeStay() const { return isModeStay_; }
  static bool isAsmr();  // all disks are of one kind, and wind down

  void Reset();              // a new tower
  void ResetPosition();      // the first disk that still stands comes to the top
  void ResetNextChunk();     // the disk under the ball, usually that of the rewards, becomes a start disk
  void ResetCurrentChunk();  // after a lost round: what was broken is there again

  Ref<GameObject> GetLastDisk() const;    // the next one below the ball
  void AddDiskIndex();                    // the ball has passed it
  int GetDiskCount() const;               // of the chunk
  float GetCurrentDiskDragValue() const;  // how far the ball has come in it, 0 to 1

  // Makes a disk of a pool, at the end of the tower or where it is said. A pool that lacks it gives its first one, an
  // empty one that of Begin.
  ChunkData GetChunkData(int difficulty, int type);
  ChunkData GetChunkData(int difficulty, int type, float angle, float height = -1);  // -1: at the end
  static Vec2 RandomPositionOnDisk(float inner, float outer);                        // so far from its middle

  void SetDecal(const Contact& contact, float x, float z, Color color, const SkinData* skin);
  void KeepDecals();  // before disks are destroyed: takes those away that nobody sees any more
  void RemoveCollectible(CollectibleItem& item);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnSymbolEventStarted();

  Chunk GenerateChunk(bool first);
  std::array<int, 4> CountDisks(int total) const;
  void TakeColours();
  void CreateDisk(ChunkData& data);
  static void GiveMaterial(GameObject& disk);
  void DestroyDisk(ChunkData& data);
  int AnyOf(Pool pool) const;

  void MakeDecals();  // those that are missing
  void AddCollectibles(Chunk& chunk);
  void CreateCollectible(ChunkData& data);
  void ReleaseCollectible(ChunkData& data);

  static constexpr std::size_t MaxRetainedCollectiblesPerPrefab = 4;
  std::vector<Chunk> chunkDatas_;  // the first one is being played
  std::size_t currentDisk_ = 0;
  int lastAsmrDisk_ = 0;
  float constructAngle_ = 0, currentYOffset_ = 0;  // of the next disk
  float gapChunk_ = 150, gapDisk_ = 15;
  bool isModeStay_ = false;

  struct CollectiblePool {
    Template source;
    std::vector<Ref<GameObject>> free;
  };
  std::vector<CollectiblePool> collectiblePools_;
  std::array<Ref<GameObject>, 20> decals_;  // used again in turn
  std::array<Playback, 20> fading_;
  std::size_t nextDecal_ = 0;
};

}  // namespace game
