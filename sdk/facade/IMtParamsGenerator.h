#pragma once
#include <map>
#include <string>

#include "base/SharedTask.h"

namespace sdk {

// What a module of the game adds to requests for remote tuning. Asked on the main thread, once for each request, when
// it has been registered with MtParamsBridge.
class IMtParamsGenerator {
 public:
  virtual ~IMtParamsGenerator() = default;
  virtual std::map<std::string, std::string> GetParameters() = 0;
};

// The same for what takes a while. A value that does not come in time is left out.
class IMtParamsGeneratorAsync {
 public:
  virtual ~IMtParamsGeneratorAsync() = default;
  virtual std::map<std::string, base::SharedTask<std::string>> GetParametersAsync() = 0;
};

}  // namespace sdk
