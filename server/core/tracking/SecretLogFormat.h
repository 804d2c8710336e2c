#pragma once
#include <optional>
#include <string>

namespace server {

// Describes tokens and keys for the log without revealing them: by their length, and a short hash that shows whether
// two are equal.
class SecretLogFormat {
 public:
  static std::string Describe(const std::optional<std::string>& secret);  // "len=212 sha8=0a1b2c3d"
  static std::string ComputeFingerprint(const std::string& secret);       // "0a1b2c3d"
};

}  // namespace server
