#pragma once
#include "base/Record.h"

namespace sdk {

enum class MediationType { MaxAds = 0, Lyr = 3 };
const base::EnumNames& NamesOf(MediationType);

// Chooses where the adverts come from. The remote tuning can change the choice.
struct AdMediationConfiguration {
  MediationType mediation = MediationType::MaxAds;
  static const base::Record& Fields();
};

}  // namespace sdk
