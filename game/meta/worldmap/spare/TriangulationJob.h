#pragma once
#include <future>
#include <vector>

#include "base/Maths.h"

namespace game {

// A Triangulator on another thread. Whoever began it asks once a frame whether it has ended.
class TriangulationJob {
 public:
  void TriangulateWithJob(std::vector<base::Vec2> points);
  // True once, when the result is in `indexes`. The fourth call waits for it, and so does `forceComplete`.
  bool UpdateJobStatus(bool forceComplete);
  bool IsTriangulating() const { return job_.valid(); }
  void Dispose();  // nobody wants the result

  std::vector<int> indexes;

 private:
  std::future<std::vector<int>> job_;
  int frameCounter_ = 0;
};

}  // namespace game
