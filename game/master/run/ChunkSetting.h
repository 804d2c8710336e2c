#pragma once
#include "base/Record.h"

namespace game {

// How the second mode's towers are made, and how the ball falls when it plays by itself. From "tables/run.json".
class ChunkSetting {
 public:
  static ChunkSetting& Instance();

  int difficultyBegin = 1, difficultyEasy = 1, difficultyMid = 1, difficultyHard = 1;  // shares of a chunk
  float minRotation = 0, maxRotation = 0;  // degrees from one disk to the next
  float diskGap = 15;
  float chunkGap = 150;                        // more between two chunks, unless the ball stays at the end of each
  int minDiskAmount = 10, maxDiskAmount = 20;  // below the second one
  int collectibleAmount = 5;
  bool IsFinishDiskLuck = false;  // a wheel of rewards at the end, otherwise a disk of them
  bool IsEndChunkStay = false;    // a round ends with its chunk; otherwise the ball falls on into the next one

  float autoPlayMaxSpeed = 0;
  float autoPlayStartDrag = 1.7f, autoPlayStopDrag = 1.4f;  // air damping at the top and at the bottom of a chunk
  int autoPlayTokenPassAmount = 0;                          // disks passed in a row that bring a token

  // Towers of one kind of disk that winds down.
  int minAsmrDiskAmount = 10, maxAsmrDiskAmount = 20;
  float asmrMinDiskRotation = 10, asmrMaxDiskRotation = 20;
  float asmrDiskGap = 5;
  float asmrFirstDiskOffset = 8;  // below the first and the last disk

  // Of so many disks; together they may be some more.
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
