#pragma once
#include "server/offers/common/OffersLogger.h"

namespace server {

inline const sdk::LogCategory& EndlessOffersLog() { return OffersLog(); }  // all kinds of offers share one log category

}  // namespace server
