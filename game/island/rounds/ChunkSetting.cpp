#include "game/island/rounds/ChunkSetting.h"

#include <cmath>

#include "game/common/helpers/Table.h"

namespace game {

RECORD_FIELDS(ChunkSetting, difficultyBegin, difficultyEasy, difficultyMid, difficultyHard, minRotation, maxRotation,
              diskGap, chunkGap, minDiskAmount, maxDiskAmount, collectibleAmount, IsFinishDiskLuck, IsEndChunkStay,
              autoPlayMaxSpeed, autoPlayStartDrag, autoPlayStopDrag, autoPlayTokenPassAmount, minAsmrDiskAmount,
              maxAsmrDiskAmount, asmrMinDiskRotation, asmrMaxDiskRotation, asmrDiskGap, asmrFirstDiskOffset)

ChunkSetting& ChunkSetting::Instance() {
  static ChunkSetting& setting = ReadTable<ChunkSetting>("tables/island/rounds.json");
  return setting;
}

int ChunkSetting::Share(int weight, int total) const {
  const auto sum = static_cast<float>(GetTotalDiskAmountSet());
  return sum <= 0 ? 0 : static_cast<int>(std::ceil(static_cast<float>(weight) / sum * static_cast<float>(total)));
}

}  // namespace game
