/*
 * Forwards each call to one ChunkGenerator and keeps no state besides that reference.
 * chunkGenerator must be set before the first call, because no function tests it.
 */
#pragma once
#include "game/common/Game.h"
#include "game/island/rounds/ChunkGenerator.h"

namespace game {

// Gives VortelMasterCore access to the second mode's tower. ChunkGenerator explains each function.
class Tower : public Component {
 public:
  Ref<ChunkGenerator> chunkGenerator;

  Ref<GameObject> GetLastDisk() const { return chunkGenerator->GetLastDisk(); }
  // Only advances the generator's disk index through AddDiskIndex, so look there for the effect on
  // the disk itself.
  void RemoveLastDisk() { chunkGenerator->AddDiskIndex(); }
  void ResetPosition() { chunkGenerator->ResetPosition(); }
  void ResetNextChunk() { chunkGenerator->ResetNextChunk(); }
  void ResetCurrentChunk() { chunkGenerator->ResetCurrentChunk(); }
  void Reset() { chunkGenerator->Reset(); }
  float GetCurrentDiskDragValue() const { return chunkGenerator->GetCurrentDiskDragValue(); }
  int GetDiskCount() const { return chunkGenerator->GetDiskCount(); }
  void SetDecal(const Contact& contact, float x, float z, Color color, const SkinData* skin) {
    chunkGenerator->SetDecal(contact, x, z, color, skin);
  }
  void RemoveCollectible(CollectibleItem& item) { chunkGenerator->RemoveCollectible(item); }
  // Forwards to IsModeStay; the answer describes the generator's mode and not this component.
  bool IsStay() const { return chunkGenerator->IsModeStay(); }
};

}  // namespace game
