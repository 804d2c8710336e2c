#include "sdk/ads/AdMediation.h"

namespace sdk {
ENUM_NAMES(MediationType, MaxAds, Lyr)
RECORD_FIELDS(AdMediationConfiguration, mediation)
}  // namespace sdk
