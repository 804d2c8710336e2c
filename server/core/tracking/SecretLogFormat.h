#pragma once
#include <optional>
#include <string>

namespace server {

// Tokens and keys never stand in the log: what is written tells only whether two are the same.
class SecretLogFormat {
 public:
  static std::string Describe(const std::optional<std::string>& secret);  // "len=212 sha8=0a1b2c3d"
  static std::string ComputeFingerprint(const std::string& secret);       // "0a1b2c3d"
};

}  // namespace server
