#pragma once

namespace server {

// What the server tells about an offer, whatever its kind.
struct IOfferServerConfig {
  bool operator==(const IOfferServerConfig&) const = default;
};

}  // namespace server
