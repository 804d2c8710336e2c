#include "sdk/facade/CrashLogAdapter.h"

#include "base/MainThread.h"
#include "sdk/facade/StartState.h"

namespace sdk {

static void Report(const std::exception_ptr& error) {
  const Vendors& vendors = StartState::Get().vendors;
  if (vendors.crashReports && vendors.MayShareUsage()) vendors.crashReports->LogException(error);
}

void CrashLogAdapter::Exception(const LogCategory&, const std::exception_ptr& error) {
  if (base::MainThread::IsCurrent()) return Report(error);
  base::MainThread::Post([error] { Report(error); });
}

}  // namespace sdk
