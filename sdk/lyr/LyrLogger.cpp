#include "sdk/lyr/LyrLogger.h"

namespace sdk {

LogCategory& AdsLog() {
  static LogCategory& ads = *new LogCategory("MorvikTevla.Ads");
  return ads;
}

}  // namespace sdk
