#include "spare/world/TriangulationJob.h"

#include <chrono>
#include <thread>
#include <utility>

#include "game/world/map/Triangulator.h"

namespace game {

void TriangulationJob::TriangulateWithJob(std::vector<base::Vec2> points) {
  frameCounter_ = 0;
  std::packaged_task<std::vector<int>()> work([points = std::move(points)] {
    return points.size() < 3 ? std::vector<int>() : Triangulator(points).Triangulate();
  });
  job_ = work.get_future();
  std::thread(std::move(work)).detach();  // an abandoned job must not block
}

bool TriangulationJob::UpdateJobStatus(bool forceComplete) {
  if (!IsTriangulating()) return false;
  constexpr int patience = 3;
  const bool isReady = job_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  if (++frameCounter_ <= patience && !isReady && !forceComplete) return false;
  indexes = job_.get();
  return true;
}

void TriangulationJob::Dispose() { job_ = {}; }

}  // namespace game
