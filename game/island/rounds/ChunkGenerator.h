#pragma once
#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/island/rounds/ChunkSetting.h"

namespace game {
class CollectibleItem;
class SkinData;

// A generated disk, with everything needed to create it again.
struct ChunkData {
  int difficultyID = 0;         // the template pool; see ChunkGenerator::Pool
  int diskTypeID = 0;           // index in the pool
  float angle = 0, offset = 0;  // rotation and height
  Ref<GameObject> disk = nullptr;
  bool IsDestroyed = false;  // the ball has passed or broken the disk
  bool HasCollectible = false;
  Ref<GameObject> collectible = nullptr;
};

// Creates the disks of the second mode's tower: the current chunk and the next two. A chunk is one round: a start disk,
// disks of increasing difficulty, and a reward disk.
class ChunkGenerator : public Component {
 public:
  // ---- set in the scene ----
  enum Pool { Start, Begin, Easy, Mid, Hard, Finish, Asmr, PoolCount };
  // The disks to copy. Finish has the FinalDiskSkill, then the FinalDiskLuck. If it has only one disk, this disk serves
  // as both.
  std::array<std::vector<Template>, PoolCount> pools;
  const ChunkSetting* chunkSetting = &ChunkSetting::Instance();  // default: the game's setting
  Ref<Material> obstacleMaterial, diskBreakMaterial;             // use the colours of the player's island
  Ref<Transform> collectibleContainer;
  std::vector<Template> collectiblePrefabs;
  float innerRadius = 28, outerRadius = 30;  // distances of collectibles from the axis
  Template decalPrefab;                      // a splat; its renderer is on a child

  using Chunk = std::vector<ChunkData>;
  const std::vector<Chunk>& Chunks() const { return chunkDatas_; }
  // True if chunks follow each other without a gap, and only the first one has a start disk.
  bool IsModeStay() const { return isModeStay_; }
  static bool isAsmr();  // each chunk has a spiral of equal disks above its reward disk

  void Reset();          // creates a new tower
  void ResetPosition();  // moves the tower so that its first remaining disk is at the top
  // Call ResetPosition after each of these two functions.
  void ResetNextChunk();     // replaces the disk below the ball, usually the reward disk, by a start disk
  void ResetCurrentChunk();  // call after a lost round: restores broken disks

  Ref<GameObject> GetLastDisk() const;    // the next disk below the ball
  void AddDiskIndex();                    // call when the ball has passed a disk
  int GetDiskCount() const;               // of the current chunk
  float GetCurrentDiskDragValue() const;  // progress of the ball in the chunk, 0 to 1

  // Creates a disk from a pool, by default at the end of the tower. Uses the pool's first disk if the type is unknown,
  // and the pool Begin if the pool is empty.
  ChunkData GetChunkData(int difficulty, int type);
  ChunkData GetChunkData(int difficulty, int type, float angle, float height = -1);  // -1: at the end
  static Vec2 RandomPositionOnDisk(float inner, float outer);                        // distances from the middle

  void SetDecal(const Contact& contact, float x, float z, Color color, const SkinData* skin);
  // Takes the splats off all hidden disks, so that they can be used again. Call after hiding a disk and before
  // destroying it.
  void KeepDecals();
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

  void MakeDecals();  // creates missing splats
  void AddCollectibles(Chunk& chunk);
  void CreateCollectible(ChunkData& data);
  void ReleaseCollectible(ChunkData& data);

  static constexpr std::size_t MaxRetainedCollectiblesPerPrefab = 4;
  std::vector<Chunk> chunkDatas_;  // the first chunk is the current one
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
  std::array<Ref<GameObject>, 20> decals_;  // used in turn
  std::array<Playback, 20> fading_;
  std::size_t nextDecal_ = 0;
};

}  // namespace game
