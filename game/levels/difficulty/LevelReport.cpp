/*
 * Checks the level with the ball model of its generator settings, scores it from that check, and
 * separately adds up the lengths of all pieces. Rings without pieces add nothing to these sums.
 */
#include "game/levels/difficulty/LevelReport.h"

#include "game/levels/LevelData.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"

namespace game {

LevelReport LevelReport::Of(const LevelData& level, const LevelDataSettings& settings) {
  LevelReport report;
  report.check = LevelDataValidator::Check(level, settings.Generator().CreateBallModel());
  report.score = settings.CreateEstimator().ScoreLevel(report.check);
  float solid = 0, deadly = 0;
  for (const RingData& ring : level.rings) {
    for (const SegmentData& segment : ring.segments) {
      solid += segment.arc;
      if (segment.type == SegmentType::Fail) deadly += segment.arc;
    }
  }
  // 90 deadly degrees among 600 solid ones give 0.15. A level without pieces gets 0 instead of a
  // division by zero.
  report.dangerShare = solid > 0 ? deadly / solid : 0;
  return report;
}

}  // namespace game
