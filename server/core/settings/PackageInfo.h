#pragma once

namespace server {

// The server client as others know it.
struct PackageInfo {
  static constexpr const char* Version = "0.11.2";
};

}  // namespace server
