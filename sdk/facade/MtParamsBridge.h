#pragma once
#include <map>
#include <memory>
#include <string>

#include "sdk/facade/IMtParamsGenerator.h"

namespace sdk {

// What requests for remote tuning say about player and device: counters, "level", "best_score", "win_rate", ids, and
// what the generators add, NakamaMtParamsGenerator first. What is not known is left out. Main thread only.
struct MtParamsBridge {
  // A new map each time. It waits for slow values, though never longer than this.
  static base::SharedTask<std::map<std::string, std::string>> GetMtParamsAsync(std::int64_t patienceMs = 5000);

  // For modules of the game, at their start. Later ones overrule earlier ones.
  static void Register(std::shared_ptr<IMtParamsGenerator> generator);
  static void RegisterAsync(std::shared_ptr<IMtParamsGeneratorAsync> generator);
  static void Close();  // for the end of the program: forgets them
};

}  // namespace sdk
