#pragma once
#include "base/Record.h"

namespace server {

// Settings of chained offers. Has no effect: this kind of offer does not exist yet.
struct ChainedOffersSettingsAsset {
  bool enabled = false;
  static const base::Record& Fields();
};

}  // namespace server
