#pragma once
#include "base/Record.h"

namespace server {

// Of offers that follow upon one another. There are none yet, so it has no effect.
struct ChainedOffersSettingsAsset {
  bool enabled = false;
  static const base::Record& Fields();
};

}  // namespace server
