#pragma once
#include <cstdint>
#include <functional>

namespace base::detail {

// Runs an action on a background thread after so many seconds; those that are due run in that order. An action may
// block: when all threads do, others are added. At the end of the program waiting actions are dropped.
std::uint64_t RunOnWorker(std::function<void()> action, double seconds = 0);

// Drops an action that is not due yet, by the number that RunOnWorker gave it.
void DropWork(std::uint64_t number);

void StartWorkers();  // unless they run already: else the first call of any function here does it

// See StepTasks and ReleaseTasks in base/Task.h.
void StepWork(double seconds);
void ReleaseWork();
double SecondsToNextWork();  // until the next action is due; negative when none waits
double WorkClock();          // see Uptime in base/Time.h

}  // namespace base::detail
