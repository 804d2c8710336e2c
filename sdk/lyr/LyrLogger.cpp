#include "sdk/lyr/LyrLogger.h"

namespace sdk {

LogCategory& AdsLog() {
  static LogContext& context = *new LogContext("MorvikTevla");
  static LogCategory& ads = context.GetOrCreateCategory("Ads");
  return ads;
}

}  // namespace sdk
