#include "server/core/QuitDrain.h"

#include <chrono>
#include <thread>

#include "base/Time.h"
#include "server/core/InFlightRequestGate.h"
#include "server/core/NakamaLogger.h"
#include "server/core/NakamaQuitWork.h"

namespace server {

void QuitDrain::Attach(sdk::OstraLifecycleService& lifecycle) {
  lifecycle.OnApplicationQuitEvent.Add([] { Run(); });
}

void QuitDrain::Run() {
  constexpr double finishSeconds = 0.3, cancelSeconds = 0.2;
  constexpr auto streamGrace = std::chrono::milliseconds(50);
  if (std::exchange(isDone_, true)) return;
  const double start = base::Uptime();
  InFlightRequestGate& gate = InFlightRequestGate::Process();
  const bool isWorkDone = NakamaQuitWork::WaitForPending(finishSeconds);
  gate.WaitForShortRequests(std::max(finishSeconds - (base::Uptime() - start), 0.0));
  if (gate.HasOpenLongLived()) std::this_thread::sleep_for(streamGrace);
  NakamaQuitWork::MarkNetworkClosed();
  const int stillAlive = gate.CloseAndCancel(cancelSeconds);
  if (stillAlive > 0) {
    NakamaLogger::Server().Warn("Nakama quit shutdown: {} response(s) still not released", stillAlive);
  } else if (!isWorkDone) {
    NakamaLogger::Server().Warn("Nakama quit shutdown: the quit-time storage flush did not finish in time");
  }
}

}  // namespace server
