#pragma once
#include <map>
#include <string>

#include "base/SharedTask.h"

namespace sdk {

// Adds parameters to those by which the game's server chooses settings and offers for the player. Register the
// generator with MtParamsBridge, which calls it on the main thread, once for each call of GetMtParamsAsync.
class IMtParamsGenerator {
 public:
  virtual ~IMtParamsGenerator() = default;
  virtual std::map<std::string, std::string> GetParameters() = 0;
};

// The same for values that take time. A value that comes too late is left out.
class IMtParamsGeneratorAsync {
 public:
  virtual ~IMtParamsGeneratorAsync() = default;
  virtual std::map<std::string, base::SharedTask<std::string>> GetParametersAsync() = 0;
};

}  // namespace sdk
