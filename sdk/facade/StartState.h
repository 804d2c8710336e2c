#pragma once
#include <optional>

#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/Vendors.h"

namespace sdk {

// How far the start-up has come. Shared by those who start the SDK and those who answer for it.
struct StartState {
  static StartState& Get();
  void Finish(MorvikTevlaInitCallbackResult result);

  bool started = false;
  std::optional<MorvikTevlaInitCallbackResult> result;  // from the moment when init has finished
  base::Event<const MorvikTevlaInitCallbackResult&> initFinished;
  Vendors vendors;
};

}  // namespace sdk
