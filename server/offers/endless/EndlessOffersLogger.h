#pragma once
#include "server/offers/common/OffersLogger.h"

namespace server {

inline const sdk::LogCategory& EndlessOffersLog() { return OffersLog(); }  // all offers share their log

}  // namespace server
