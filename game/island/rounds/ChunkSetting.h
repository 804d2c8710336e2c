#pragma once
#include "base/Record.h"

namespace game {

// How towers of the second mode are built, and how the ball falls in automatic play. From "tables/island/rounds.json".
class ChunkSetting {
 public:
  static ChunkSetting& Instance();

  int difficultyBegin = 1, difficultyEasy = 1, difficultyMid = 1, difficultyHard = 1;  // relative shares of a chunk
  float minRotation = 0, maxRotation = 0;                                              // degrees between two disks
  float diskGap = 15;
  float chunkGap = 150;  // additional distance between chunks; ignored if `IsEndChunkStay` is true
  // A chunk has `minDiskAmount` to `maxDiskAmount` - 1 disks. The last one is its reward disk.
  int minDiskAmount = 10, maxDiskAmount = 20;
  int collectibleAmount = 5;
  // True: the reward disk spins like a wheel (FinalDiskLuck). False: the player wins the reward on which the ball lands
  // (FinalDiskSkill).
  bool IsFinishDiskLuck = false;
  bool IsEndChunkStay = false;  // true: a round ends with its chunk; false: the ball falls into the next chunk

  float autoPlayMaxSpeed = 0;
  float autoPlayStartDrag = 1.7f, autoPlayStopDrag = 1.4f;  // air damping at the top and at the bottom of a chunk
  int autoPlayTokenPassAmount = 0;                          // the player wins a token for each so many disks in a row

  // For towers with a spiral of equal disks. A chunk has `minAsmrDiskAmount` to `maxAsmrDiskAmount` - 1 disks.
  int minAsmrDiskAmount = 10, maxAsmrDiskAmount = 20;
  float asmrMinDiskRotation = 10, asmrMaxDiskRotation = 20;
  float asmrDiskGap = 5;
  float asmrFirstDiskOffset = 8;  // replaces `asmrDiskGap` below the first and the last disk

  // Parts of `total` disks. Rounding may make their sum larger.
  int GetBeginDiskAmount(int total) const { return Share(difficultyBegin, total); }
  int GetEasyDiskAmount(int total) const { return Share(difficultyEasy, total); }
  int GetMidDiskAmount(int total) const { return Share(difficultyMid, total); }
  int GetHardDiskAmount(int total) const { return Share(difficultyHard, total); }
  int GetTotalDiskAmountSet() const { return difficultyBegin + difficultyEasy + difficultyMid + difficultyHard; }

  static const base::Record& Fields();

 private:
  int Share(int weight, int total) const;
};

}  // namespace game
