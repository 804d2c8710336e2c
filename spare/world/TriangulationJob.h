#pragma once
#include <future>
#include <vector>

#include "base/Maths.h"

namespace game {

// Runs a Triangulator on another thread. Poll it once per frame.
class TriangulationJob {
 public:
  void TriangulateWithJob(std::vector<base::Vec2> points);
  // Returns true once, when `indexes` is filled. Blocks in the fourth call, and with `forceComplete`.
  bool UpdateJobStatus(bool forceComplete);
  bool IsTriangulating() const { return job_.valid(); }
  void Dispose();  // drops the result without waiting for it

  std::vector<int> indexes;

 private:
  std::future<std::vector<int>> job_;
  int frameCounter_ = 0;
};

}  // namespace game
