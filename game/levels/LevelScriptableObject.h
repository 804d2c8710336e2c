#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/common/config/LevelType.h"
#include "game/levels/BoostData.h"
#include "game/levels/ColorTheme.h"
#include "game/levels/PlatformData.h"

namespace game {

// A level as it is listed and chosen. Its `platforms` describe the rings in the older way: each is a whole ring
// template. If LevelDataSettings has data for the level, the data replaces these rings, unless the tuning disables that
// (VTL_DataDrivenLevelsConfig).
struct LevelScriptableObject {
  std::string name;
  bool isBonus = false;
  const ColorTheme* customColorTheme = nullptr;
  game::LevelType LevelType = game::LevelType::NORMAL;
  std::string stretches;  // the rings of a level that was put together, see Stretch; otherwise empty

  void AddPlatform(const PlatformData& platform) { platforms.push_back(platform); }
  void AddBoost(const BoostData& boost) { boosts.push_back(boost); }
  const std::vector<PlatformData>& GetPlatforms() const { return platforms; }
  const std::vector<BoostData>& GetBoosts() const { return boosts; }
  std::vector<PlatformData>& GetPlatforms() { return platforms; }
  std::vector<BoostData>& GetBoosts() { return boosts; }

  static const base::Record& Fields();

  // ---- for callers outside this game ----
  void SetAllPlatformsAngle();  // sets the angle of all rings to that of the first one

 private:
  std::vector<PlatformData> platforms;
  std::vector<BoostData> boosts;
};

}  // namespace game
