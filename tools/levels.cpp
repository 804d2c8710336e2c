// Judges the levels of assets/levels, and makes new ones. See the script ./levels.
#include "scenes/levels/Levels.h"

#include <cstdio>
#include <cstdlib>

#include "base/Log.h"
#include "base/MainThread.h"
#include "game/config/ExoticLevelSchedule.h"
#include "game/levels/LevelDataGenerator.h"
#include "game/levels/LevelDataGeneratorSettings.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelFile.h"
#include "game/levels/LevelLibrary.h"
#include "game/levels/LevelReport.h"
#include "scenes/Authored.h"

using namespace game;

namespace {

// The rules for ordinary levels.
constexpr int easyLevels = 5;
constexpr float mostAtFirst = 0.01f;
constexpr float mostEver = 0.35f;

class Listing {
 public:
  void Add(const std::string& number, const LevelScriptableObject& level, bool isOrdinary) {
    const LevelData* const data = scenes::LevelSettings().TryGetLevel(level);
    if (!data) return Complain("%s has no rings\n", level.name);
    const LevelReport report = LevelReport::Of(*data, scenes::LevelSettings());
    const float failRate = report.score.predictedFailRate;
    std::printf("%6s  %-14s %3zu rings  %4.1f %% danger  %5.2f %% fail\n", number.c_str(), level.name.c_str(),
                data->rings.size(), 100.0 * report.dangerShare, 100.0 * failRate);
    if (!report.check.beatable) Complain("%s cannot be won\n", level.name);
    if (failRate > mostEver) Complain("%s is too hard\n", level.name);
    if (isOrdinary) AddOrdinary(level.name, failRate);
  }

  bool IsSound() const { return isSound; }

 private:
  void AddOrdinary(const std::string& name, float failRate) {
    if (++count <= easyLevels && failRate >= mostAtFirst) Complain("%s is too hard for a beginner\n", name);
    sumOfTen += failRate;
    if (count % 10 != 0) return;
    const float mean = sumOfTen / 10;
    std::printf("        levels %d to %d: %.2f %% fail\n", count - 9, count, 100.0 * mean);
    if (mean <= meanBefore) Complain("%s ends ten levels that are no harder than the ten before\n", name);
    meanBefore = mean;
    sumOfTen = 0;
  }

  void Complain(const char* pattern, const std::string& name) {
    std::printf(pattern, name.c_str());
    isSound = false;
  }

  int count = 0;
  float sumOfTen = 0, meanBefore = 0;
  bool isSound = true;
};

int ListAll() {
  const LevelGroupScriptableObject &journey = LevelLibrary::Group("journey"), &bosses = LevelLibrary::Group("bosses"),
                                   &bonuses = LevelLibrary::Group("bonuses");
  Listing listing;
  int boss = 0, bonus = 0;
  for (int i = 0; i < journey.GetLevelsCount(); ++i) {
    if (ExoticLevelSchedule::IsScheduled(i, LevelType::ASRM)) {
      listing.Add("bonus", *bonuses.GetLevelByIndex(bonus++), false);
    }
    if (ExoticLevelSchedule::IsScheduled(i, LevelType::BOSS)) {
      listing.Add("boss", *bosses.GetLevelByIndex(boss++), false);
    }
    listing.Add(std::to_string(i + 1), *journey.GetLevelByIndex(i), true);
  }
  return listing.IsSound() ? 0 : 1;
}

void PrintRings(const LevelData& level) {
  const LevelReport report = LevelReport::Of(level, scenes::LevelSettings());
  for (std::size_t i = 0; i < level.rings.size(); ++i) {
    const RingFile ring = RingFile::Draw(level.rings[i]);
    const RingCheck& check = report.check.rings[i];
    std::printf("%3zu  %-24s turned %3.0f  score %.2f  turn %3.0f  exits %3.0f%s%s%s\n", i,
                ring.prefab ? ring.prefab.Name().c_str() : ring.pieces.c_str(), static_cast<double>(ring.rotation),
                static_cast<double>(report.score.rings[i]), static_cast<double>(check.turnNeeded),
                static_cast<double>(check.exitArc), ring.fever ? "  fever" : "", check.trapUnderGap ? "  trap" : "",
                check.reachable ? "" : "  NO WAY OUT");
  }
  std::printf("%.2f %% fail\n", 100.0 * report.score.predictedFailRate);
}

int ShowOne(const std::string& name) {
  const std::size_t slash = name.find('/');
  const std::string levelName = name.substr(0, slash) + " " + name.substr(slash + 1);
  for (const LevelScriptableObject* level : LevelLibrary::Group(name.substr(0, slash)).levels) {
    const LevelData* const data = scenes::LevelSettings().TryGetLevel(*level);
    if (level->name != levelName || !data) continue;
    PrintRings(*data);
    return 0;
  }
  std::printf("There is no level %s.\n", name.c_str());
  return 1;
}

int Make(int rings, float difficulty, int seed) {
  const LevelDataGeneratorSettings& making = scenes::RingMaking();
  const LevelDataGenerator generator(making, making.CreateBallModel(), scenes::LevelSettings().CreateEstimator());
  const LevelData level = generator.Generate({.ringCount = rings, .difficulty = difficulty, .seed = seed});
  PrintRings(level);
  for (const RingData& data : level.rings) {
    const RingFile ring = RingFile::Draw(data);
    std::printf(R"(    {"pieces": "%s", "rotation": %.0f%s},)"
                "\n",
                ring.pieces.c_str(), static_cast<double>(ring.rotation), ring.fever ? R"(, "fever": true)" : "");
  }
  return 0;
}

}  // namespace

int main(int count, char** words) {
  MainThread::Adopt();
  scenes::AddAll();
  if (count == 5 && std::string(words[1]) == "make") {
    return Make(std::atoi(words[2]), static_cast<float>(std::atof(words[3])), std::atoi(words[4]));
  }
  return count == 2 ? ShowOne(words[1]) : ListAll();
}
