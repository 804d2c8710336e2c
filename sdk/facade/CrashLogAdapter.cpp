/*
 * Passes a logged exception through base::FromAnyThread and then WhenConsentIsKnown, so the crash
 * service and the player's choice are looked up when it is sent, not when it is logged.
 */
#include "sdk/facade/CrashLogAdapter.h"

#include "base/FromAnyThread.h"
#include "sdk/facade/StartState.h"

namespace sdk {

static void Report(const std::exception_ptr& error) {
  const Vendors& vendors = StartState::Get().vendors;
  if (vendors.crashReports && vendors.MayShareUsage()) vendors.crashReports->LogException(error);
}

void CrashLogAdapter::Exception(const LogCategory&, const std::exception_ptr& error) {
  const auto report = [error] { MorvikTevla::WhenConsentIsKnown([error] { Report(error); }); };
  base::FromAnyThread(report)();
}

}  // namespace sdk
