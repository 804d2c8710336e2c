#pragma once

namespace server {

// The server's description of an offer. Base of all kinds.
struct IOfferServerConfig {
  bool operator==(const IOfferServerConfig&) const = default;
};

}  // namespace server
