#include "server/core/QuitDrain.h"

#include <chrono>
#include <thread>

#include "base/Errors.h"
#include "base/Time.h"
#include "server/core/InFlightRequestGate.h"
#include "server/core/NakamaLogger.h"
#include "server/core/NakamaQuitWork.h"

namespace server {

void QuitDrain::Attach(const std::shared_ptr<sdk::OstraLifecycleService>& lifecycle) {
  const auto before = lifecycle_.lock();
  if (!lifecycle || lifecycle == before) return;
  if (before) before->OnApplicationQuitEvent.Remove(onQuit_);
  lifecycle_ = lifecycle;
  onQuit_ = lifecycle->OnApplicationQuitEvent.Add([] { Run(); });
}

void QuitDrain::Run() {
  if (std::exchange(isDone_, true)) return;
  NakamaLogger::Server().Info("Nakama quit: draining after the application-quit event.");
  std::string problem;
  try {
    problem = DrainRequests();
  } catch (...) {
    problem = "drain failed: " + base::Describe(std::current_exception());
  }
  if (!problem.empty()) NakamaLogger::Server().Warn("Nakama quit shutdown: {}", problem);
}

std::string QuitDrain::DrainRequests() {
  const double start = base::Uptime();
  InFlightRequestGate& gate = InFlightRequestGate::Process();
  const bool isWorkDone = NakamaQuitWork::WaitForPending(FinishTimeout);
  gate.WaitForShortRequests(std::max(FinishTimeout - (base::Uptime() - start), 0.0));
  if (gate.HasOpenLongLived()) std::this_thread::sleep_for(std::chrono::duration<double>(StreamWriteGrace));
  NakamaQuitWork::MarkNetworkClosed();
  const DrainOutcome outcome = gate.CloseAndCancel(CancelTimeout);
  if (outcome.CancelError) return "cancelling failed: " + base::Describe(outcome.CancelError);
  if (outcome.StillAlive > 0) return base::Format("{} response(s) still not released", outcome.StillAlive);
  return isWorkDone ? "" : "the quit-time storage flush did not finish in time";
}

}  // namespace server
