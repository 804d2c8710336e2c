#pragma once

namespace server {

// The version of the server client.
struct PackageInfo {
  static constexpr const char* Version = "0.11.2";
};

}  // namespace server
