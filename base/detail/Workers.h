#pragma once
#include <cstdint>
#include <functional>

namespace base::detail {

// Runs an action on a background thread after `seconds`. Actions start in the order in which they are due. An action
// may block: if all threads are blocked, new ones are added, up to 64 in all. Waiting actions are dropped at the end of
// the program.
std::uint64_t RunOnWorker(std::function<void()> action, double seconds = 0);

// Drops an action that is not due yet. `number` is the result of RunOnWorker.
void DropWork(std::uint64_t number);

void StartWorkers();  // optional: the first call of another function here starts the threads, too

// See StepTasks and ReleaseTasks in base/SharedTask.h.
void StepWork(double seconds);
void ReleaseWork();
double SecondsToNextWork();  // until the next action is due; negative if no action waits
double WorkClock();          // see Uptime in base/Time.h

}  // namespace base::detail
