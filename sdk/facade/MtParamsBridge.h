#pragma once
#include <map>
#include <memory>
#include <string>

#include "sdk/facade/IMtParamsGenerator.h"

namespace sdk {

// Parameters about player and device, by which the game's server chooses settings and offers: counters, "level",
// "best_score", "win_rate", ids, and the values of all registered generators. NakamaMtParamsGenerator is always the
// first of them. Unknown values are omitted. Main thread only.
struct MtParamsBridge {
  // Returns a new map. Waits about `patienceMs` for slow values, and omits those that are still missing.
  static base::SharedTask<std::map<std::string, std::string>> GetMtParamsAsync(std::int64_t patienceMs = 5000);

  // Adds a generator. Its values replace those of the same name from earlier generators. Nothing in this game calls it.
  static void Register(std::shared_ptr<IMtParamsGenerator> generator);
  static void Close();  // at the end of the program: forgets the generators

  // ---- for callers outside this game ----
  // Like Register, for values that take time. They replace all values of the same name from Register.
  static void RegisterAsync(std::shared_ptr<IMtParamsGeneratorAsync> generator);
};

}  // namespace sdk
