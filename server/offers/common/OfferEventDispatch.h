#pragma once
#include "server/core/tracking/RaiseLogged.h"
#include "server/offers/common/OffersLogger.h"

namespace server {

class OfferEventDispatch {
 public:
  // Calls each subscriber. If one throws, this is logged with `errorMessage`, and the others are still called.
  template <class... Args>
  static void InvokeSafely(const base::SharedEvent<void(Args...)>& event, const char* errorMessage,
                           std::type_identity_t<Args>... args) {
    RaiseLogged(event, OffersLog(), errorMessage, std::forward<Args>(args)...);
  }
};

}  // namespace server
