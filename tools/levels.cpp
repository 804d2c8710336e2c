// Rates the levels of assets/levels, and makes new ones. Used by the script ./levels.
#include "scenes/levels/Levels.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>
#include <span>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Random.h"
#include "base/Text.h"
#include "engine/platform/Files.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/helpers/Table.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelFile.h"
#include "game/levels/LevelGeneratorSettings.h"
#include "game/levels/LevelLibrary.h"
#include "game/levels/difficulty/LevelAssist.h"
#include "game/levels/difficulty/LevelReport.h"
#include "game/levels/difficulty/StruggleTracker.h"
#include "game/levels/making/LevelDataGenerator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/making/LevelMaker.h"
#include "game/levels/making/LevelTemplateScriptableObject.h"
#include "game/levels/making/RingGaps.h"
#include "game/levels/making/TowerComposer.h"
#include "game/levels/nextlevel/ExoticLevelSchedule.h"
#include "scenes/Authored.h"
#include "scenes/run/Ball.h"
#include "scenes/run/Rings.h"
#include "tools/FirstPlayers.h"

using namespace game;

namespace {

// The rules for ordinary levels.
constexpr int easyLevels = 5;
constexpr float mostAtFirst = 0.01f;
constexpr float mostEver = 0.35f;

constexpr Vec3 ballPath = {0, 0, -8.6f};  // where the ball falls: at 90 degrees of the tower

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

  bool IsSound() const { return isSound_; }

 private:
  void AddOrdinary(const std::string& name, float failRate) {
    if (++count_ <= easyLevels && failRate >= mostAtFirst) Complain("%s is too hard for a beginner\n", name);
    sumOfTen_ += failRate;
    if (count_ % 10 != 0) return;
    const float mean = sumOfTen_ / 10;
    std::printf("        levels %d to %d: %.2f %% fail\n", count_ - 9, count_, 100.0 * mean);
    if (mean <= meanBefore_) Complain("%s: the last ten levels are no harder than the ten before\n", name);
    meanBefore_ = mean;
    sumOfTen_ = 0;
  }

  void Complain(const char* pattern, const std::string& name) {
    std::printf(pattern, name.c_str());
    isSound_ = false;
  }

  int count_ = 0;
  float sumOfTen_ = 0, meanBefore_ = 0;
  bool isSound_ = true;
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

struct LevelTemplates {
  std::vector<LevelTemplateScriptableObject> templates;
  static const base::Record& Fields();
};
RECORD_FIELDS(LevelTemplates, templates)

// ---- one level ----

// The reason why the level is not acceptable; empty if it is fine.
std::string FaultOf(const LevelReport& report) {
  if (!report.check.beatable) return "the level cannot be won";
  return report.score.predictedFailRate > mostEver ? "the level is too hard" : "";
}

// Returns a place for a pick-up in the widest gap of a ring at this height, as text. The text also says how many of the
// ways through the ring touch the pick-up.
std::string PickUpIn(const RingData& ring, float height, const AngleSet& exits) {
  constexpr float reach = 3 + scenes::footRadius;  // reach of most pick-ups, plus that of the ball
  constexpr float belowCoin = 2;                   // the game places some pick-ups slightly above the gaps
  if (ring.GetGaps().empty() || exits.none()) return "";
  const float middle = MainGapCenter(ring);
  int touching = 0;
  for (std::size_t angle = 0; angle < exits.size(); ++angle) {
    const float off = static_cast<float>(angle) + 0.5f - middle;
    touching += exits[angle] && (Rotation::Yaw(off) * ballPath - ballPath).Length() < reach ? 1 : 0;
  }
  const Vec3 place = Rotation::Yaw(middle - 90) * ballPath;
  return Format("{:5.1f} {:7.1f} {:5.1f} {:7} %", place.x, height - belowCoin, place.z,
                100 * touching / static_cast<int>(exits.count()));
}

constexpr const char* columns = R"(
needed      degrees to turn, from where the ball arrives to a way through
open        degrees at which the ball can fall through
pick-up at  x, y and z for a pick-up in the list "boosts" of the file: in the widest gap, below a coin in the same gap
taken       share of the ways through the ring that touch the pick-up. A ball in the middle of the gap always does
others      the ring has pieces that letters cannot describe, because of their angles or styles
fever       the gap is below the one before. After three such rings, the ball is in fever and breaks the next ring
trap        a deadly piece lies under a gap of the ring above

)";

int Show(const LevelData& level) {
  const LevelReport report = LevelReport::Of(level, scenes::LevelSettings());
  std::puts("ring                            turned  score  needed  open      pick-up at            taken");
  float height = 0;
  for (std::size_t i = 0; i < level.rings.size(); ++i) {
    const RingFile ring = RingFile::Draw(level.rings[i]);
    const RingCheck& check = report.check.rings[i];
    std::printf("%3zu  %-26s %6.0f %6.2f %7.0f %5.0f    %-28s%s%s%s%s\n", i,
                ring.prefab ? ring.prefab.Name().c_str() : ring.pieces.c_str(), static_cast<double>(ring.rotation),
                static_cast<double>(report.score.rings[i]), static_cast<double>(check.turnNeeded),
                static_cast<double>(check.exitArc), PickUpIn(level.rings[i], height, check.exits).c_str(),
                ring.segments.empty() ? "" : "  others", ring.fever ? "  fever" : "",
                check.trapUnderGap ? "  trap" : "", check.reachable ? "" : "  NO WAY OUT");
    height -= ring.spacing;
  }
  std::fputs(columns, stdout);
  const std::string fault = FaultOf(report);
  std::printf("%.2f %% fail%s%s\n", 100.0 * report.score.predictedFailRate, fault.empty() ? "" : "; ", fault.c_str());
  return fault.empty() ? 0 : 1;
}

std::string ToText(const BoostData& boost) {
  const Vec3 place = boost.Position();
  const std::string what = boost.BoostPrefab() ? Format(R"("boostPrefab": "{}", )", boost.BoostPrefab().Name()) : "";
  return Format(R"({{{}"x": {:.1f}, "y": {:.1f}, "z": {:.1f}, "turnY": {:.0f}}})", what, place.x, place.y, place.z,
                boost.Rotation().ToEuler().y);
}

std::string ToText(const RingData& data) {
  const RingFile ring = RingFile::Draw(data), usual;
  std::string text =
      ring.prefab ? Format(R"({{"prefab": "{}")", ring.prefab.Name()) : Format(R"({{"pieces": "{}")", ring.pieces);
  std::string others;  // all segments that letters cannot describe
  for (const SegmentData& piece : ring.segments) others += (others.empty() ? "" : ", ") + ToJson(piece);
  if (!others.empty()) text += Format(R"(, "segments": [{}])", others);
  text += Format(R"(, "rotation": {:.4g})", ring.rotation);
  if (ring.spacing != usual.spacing) text += Format(R"(, "spacing": {:.4g})", ring.spacing);
  return text + (ring.fever ? R"(, "fever": true})" : "}");
}

template <class Part>
std::string ToList(const char* name, const std::vector<Part>& parts) {
  std::string lines;
  for (const Part& part : parts) lines += (lines.empty() ? "\n    " : ",\n    ") + ToText(part);
  return Format("  \"{}\": [{}\n  ]", name, lines);
}

// Shows the level like an existing one. If the level is good enough, also prints its file for assets/levels.
int ShowNew(const LevelData& level) {
  if (Show(level) != 0) return 1;
  const std::string boosts = level.boosts.empty() ? "" : ToList("boosts", level.boosts) + ",\n";
  std::printf("{\n  \"idea\": \"\",\n%s%s\n}\n", boosts.c_str(), ToList("rings", level.rings).c_str());
  return 0;
}

const LevelData& Find(const std::string& name) {
  const std::size_t slash = name.find('/');
  const LevelGroupScriptableObject& group = LevelLibrary::Group(name.substr(0, slash));
  const std::string levelName = group.folderName + " " + name.substr(slash + 1);
  for (const LevelScriptableObject* level : group.levels) {
    const LevelData* const data = scenes::LevelSettings().TryGetLevel(*level);
    if (level->name == levelName && data) return *data;
  }
  throw std::invalid_argument("Unknown level " + name +
                              ". The list of its group, such as journey.json, must contain the level.");
}

// ---- new levels ----

LevelData Make(int rings, float difficulty, int seed) {
  const LevelDataGeneratorSettings& making = scenes::RingMaking();
  const LevelDataGenerator generator(making, making.CreateBallModel(), scenes::LevelSettings().CreateEstimator());
  return generator.Generate({.ringCount = rings, .difficulty = difficulty, .seed = seed});
}

// ---- new levels of ready-made rings ----

// The maker only sets the height of a boost. This places the boost where the ball falls through the gap of the ring
// above.
BoostData BelowGap(const BoostData& boost, const std::vector<RingData>& rings) {
  const float height = boost.Position().y;
  const RingData& above = rings.at(static_cast<std::size_t>(-height / rings.front().spacing));
  const float angle = MainGapCenter(above);
  return {boost.BoostID(), Rotation::Yaw(angle - 90) * ballPath + Vec3{0, height, 0}, Rotation::Yaw(angle + 90)};
}

LevelData InPieces(const LevelScriptableObject& level) {
  LevelData data;
  for (const PlatformData& platform : level.GetPlatforms()) {
    const auto& pool = scenes::RingPools()[static_cast<std::size_t>(platform.PlatformDifficulty())]->platforms;
    const std::string& ring = pool[static_cast<std::size_t>(platform.PlatformID())].Name();
    RingFile drawn;
    drawn.pieces = scenes::PiecesOf(ring);
    drawn.rotation = WrapAngle(platform.platformAngle);
    drawn.spacing = -platform.GetOffset();
    data.rings.push_back(drawn.Read());
  }
  for (const BoostData& boost : level.GetBoosts()) data.boosts.push_back(BelowGap(boost, data.rings));
  return data;
}

// Makes levels until one is good enough, with easier rings if necessary.
int Mix(int seed, const std::function<LevelScriptableObject(LevelMaker&)>& make) {
  constexpr int mostTries = 100;
  constexpr AssistDecision easier{.assist = 3};
  const LevelDataSettings& settings = scenes::LevelSettings();
  Random::Shared() = Random(seed);
  LevelMaker maker(scenes::RingPools(), scenes::RingBands());
  for (int i = 0; i < mostTries; ++i) {
    LevelData level = InPieces(make(maker));
    if (level.rings.empty()) break;
    const LevelReport report = LevelReport::Of(level, settings);
    if (!report.check.beatable) continue;
    if (!FaultOf(report).empty()) {
      level = LevelAssist::Apply(level, easier, VTL_DynamicDifficultyConfig(), settings).level;
    }
    if (FaultOf(LevelReport::Of(level, settings)).empty()) return ShowNew(level);
  }
  std::printf("No level of this kind was good enough.\n");
  return 1;
}

const LevelTemplateScriptableObject& FindTemplate(const std::string& name) {
  static const auto& all = ReadTable<LevelTemplates>("tables/leveltemplates.json").templates;
  const auto found = std::ranges::find(all, name, &LevelTemplateScriptableObject::name);
  if (found != all.end()) return *found;
  std::string names;
  for (const LevelTemplateScriptableObject& one : all) names += " " + one.name;
  throw std::invalid_argument("Unknown kind. The kinds are:" + names);
}

// Makes many levels, and chooses the one whose failure rate is closest to the wanted one.
int Search(int rings, float wantedPercent) {
  constexpr int seeds = 8;
  LevelData best;
  float nearest = 100;
  for (int step = 1; step <= 20; ++step) {
    for (int seed = 1; seed <= seeds; ++seed) {
      const LevelData level = Make(rings, 0.05f * static_cast<float>(step), seed);
      const LevelReport report = LevelReport::Of(level, scenes::LevelSettings());
      const float off = std::abs(100 * report.score.predictedFailRate - wantedPercent);
      if (!report.check.beatable || off >= nearest) continue;
      nearest = off;
      best = level;
    }
  }
  return ShowNew(best);
}

int Adapt(const std::string& name, int assist) {
  const LevelAssist::Result result = LevelAssist::Apply(Find(name), {.assist = assist}, VTL_DynamicDifficultyConfig(),
                                                        scenes::LevelSettings(), name.starts_with("bonuses/"));
  const int outcome = ShowNew(result.level);
  std::printf("%.2f %% before, %.2f %% wanted; changed:", 100.0 * result.baseFail, 100.0 * result.target);
  for (const std::string& lever : result.levers) std::printf(" %s", lever.c_str());
  std::printf("%s\n", result.levers.empty() ? " nothing" : "");
  return outcome;
}

int Slice(const std::string& name, int index) {
  LevelData level = Find(name);
  const std::size_t ring = static_cast<std::size_t>(index);
  if (index < 1 || ring >= level.rings.size())
    throw std::invalid_argument("The ring must be 1 or higher, and below the number of rings.");
  for (const bool atEdge : {false, true}) {
    LevelData cut = level;
    const float halfBall = scenes::RingMaking().ballWidth / 2;
    const auto edit =
        LevelAssist::Slice(level.rings[ring], level.rings[ring - 1], halfBall, scenes::LevelSettings(), atEdge);
    if (!edit) continue;
    cut.rings[ring] = *edit;
    if (FaultOf(LevelReport::Of(cut, scenes::LevelSettings())).empty()) return ShowNew(cut);
  }
  const bool others = LevelAssist::CanSlice(level, scenes::LevelSettings());
  std::printf("No deadly piece can be added fairly to this ring%s.\n",
              others ? ", only to other rings of the level" : ", nor to another ring of the level");
  return 1;
}

// ---- levels after the end of the path ----

// Prints rings `first` to `last` as a stretch, for a file in assets/levels/stretches. Turns them so that the gap above
// is at 0 degrees.
int Cut(const LevelData& level, int first, int last) {
  constexpr float startGap = 210, usualTurn = 85, leastTurn = 40;
  if (first < 0 || last <= first || last >= std::ssize(level.rings)) {
    throw std::invalid_argument("The level does not have these rings.");
  }
  const auto top = level.rings.begin() + first;
  const float above = first == 0 ? startGap : MainGapCenter(*(top - 1));
  float turn = -above;
  // Without a turn, the ball would fall on through a stretch that does not begin with a free fall.
  const float entry = AngleBetween(MainGapCenter(*top) - above);
  if (!top->prefab && !top->fever && std::abs(entry) < leastTurn) turn += (entry < 0 ? -usualTurn : usualTurn) - entry;

  LevelData cut{.rings = {top, level.rings.begin() + last + 1}, .boosts = {}};
  for (RingData& ring : cut.rings) {
    ring.rotation = std::round(10 * WrapAngle(ring.rotation + turn)) / 10;
    // The estimate rounds angles: at half a degree, a level would be as hard as written or harder, by chance.
    if (std::abs(ring.rotation - std::floor(ring.rotation) - 0.5f) < 0.01f) ring.rotation -= 0.1f;
  }
  for (BoostData boost : level.boosts) {
    const int ring = static_cast<int>(boost.RingAbove(level.rings));
    if (ring < first || ring > last) continue;
    boost.TurnAroundTower(turn);
    for (int i = 0; i < first; ++i) boost.Move(level.rings[static_cast<std::size_t>(i)].spacing);
    cut.boosts.push_back(boost);
  }
  return ShowNew(cut);
}

VTL_DynamicDifficultyConfig HelpForPlayers() {
  VTL_DynamicDifficultyConfig help;
  for (const auto& [name, values] : JsonMembers(Files::ReadAsset("tuning/live.json"))) {
    if (name == "VTL_DynamicDifficultyConfig") FromJson(values, help);
  }
  return help;
}

std::vector<std::string> NamesOfStretches() {
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(Files::AssetFolder() + "/levels/stretches")) {
    names.push_back(file.path().stem());
  }
  std::ranges::sort(names);
  return names;
}

// ---- ten levels in a row ----

constexpr int tries = 40;  // of simulated players, at each level
struct Place {
  int least, most;  // how many of the tries may be lost
  bool Suits(int lost) const { return lost >= least && lost <= most; }
  int Distance(int lost) const { return std::abs(2 * lost - least - most); }  // from the middle
};
// The first and the sixth are calm, and hard ones come before the boss level and at the end. Players lose about as many
// tries as in the last hand-made levels.
constexpr Place placesOfTen[] = {{0, 5}, {2, 11}, {4, 13}, {0, 9},  {9, 16},
                                 {0, 6}, {2, 11}, {5, 14}, {0, 10}, {10, 17}};
constexpr int ten = std::size(placesOfTen);

using Places = std::vector<int>;  // from 0 to 9

// Returns the place in `open` that suits a level of these stretches best; empty if it suits none.
std::optional<int> FindPlace(const std::string& line, const Places& open, FirstPlayers& players) {
  constexpr int atOnce = 8;
  int lost = 0;
  for (int played = 0; played < tries;) {
    lost += players.CountLost(line, played, played + atOnce);
    played += atOnce;
    // Most levels suit no place, which shows long before the last try.
    const bool mayFit = std::ranges::any_of(open, [&](int place) {
      const auto [least, most] = placesOfTen[place];
      return lost <= most && (played <= atOnce || 2 * lost * tries >= least * played);
    });
    if (!mayFit) return {};
  }
  std::optional<int> best;
  for (const int place : open) {
    if (!placesOfTen[place].Suits(lost)) continue;
    if (!best || placesOfTen[place].Distance(lost) < placesOfTen[*best].Distance(lost)) best = place;
  }
  return best;
}

// Makes levels for the places `open` of the ten with this number. `lines` are those of the ten.
void MakeLevels(int number, Places open, TowerComposer& composer, FirstPlayers& players,
                std::span<std::string, ten> lines) {
  for (int attempt = 0; !open.empty(); ++attempt) {
    const std::string line = composer.Compose(number, attempt);
    const std::optional<int> place = FindPlace(line, open, players);
    if (!place) continue;
    composer.Add(number, line);
    lines[static_cast<std::size_t>(*place)] = line;
    std::erase(open, *place);
  }
}

// Returns the places of the levels that are missing up to `count`, and of those that are `bad`, by the number of the
// ten.
std::map<int, Places> FindOpenPlaces(int made, int count, const std::vector<int>& bad) {
  std::map<int, Places> open;
  for (int i = made; i < count || i % ten != 0; ++i) open[i / ten].push_back(i % ten);
  for (const int line : bad) {
    if (line < 1 || line > made) throw std::invalid_argument(Format("towers.txt has no line {}.", line));
    open[(line - 1) / ten].push_back((line - 1) % ten);
  }
  return open;
}

// Adds levels to towers.txt until it has at least `count`, and replaces those of the lines `bad`, which count from 1.
// Stores each ten at once. If the call is stopped while it adds levels, the next call goes on there.
int MakeTowers(int count, const std::vector<int>& bad, FirstPlayers& players) {
  constexpr int nowhere = -1000;  // the ten of replaced levels: new ones are unlike them, but may have their themes
  const std::string file = Files::AssetFolder() + "/levels/towers.txt";
  TowerComposer composer(NamesOfStretches(), scenes::LevelSettings(), HelpForPlayers());
  std::istringstream text(Files::Read(file));
  std::vector<std::string> lines;
  for (std::string line; std::getline(text, line);) {
    const int i = static_cast<int>(lines.size());
    composer.Add(std::ranges::count(bad, i + 1) > 0 ? nowhere : i / ten, line);
    lines.push_back(line);
  }
  for (const auto& [number, places] : FindOpenPlaces(static_cast<int>(lines.size()), count, bad)) {
    const std::size_t first = static_cast<std::size_t>(number * ten);
    lines.resize(std::max(lines.size(), first + ten));
    MakeLevels(number, places, composer, players, std::span<std::string, ten>(&lines[first], ten));
    for (const int place : places) {
      std::printf("%4d  %s\n", number * ten + place + 1, lines[first + static_cast<std::size_t>(place)].c_str());
    }
    std::fflush(stdout);
    std::string all;
    for (const std::string& line : lines) all += line + "\n";
    Files::Write(file, all);
  }
  std::printf("%s has %zu levels.\n", file.c_str(), lines.size());
  return 0;
}

// Runs before the game's scenes exist, since the players load them by themselves.
std::optional<FirstPlayers> CallPlayers(const std::vector<std::string>& words) {
  constexpr int usual = 2;
  if (words.empty() || words[0] != "towers") return {};
  const char* const jobs = std::getenv("JOBS");
  return std::optional<FirstPlayers>(std::in_place, jobs ? std::max(std::atoi(jobs), 1) : usual);
}

int Run(const std::vector<std::string>& words, std::optional<FirstPlayers>& players) {
  const std::string command = words.empty() ? "" : words[0];
  const auto number = [&](std::size_t index) {
    float value = 0;
    if (!FromJsonValue(words[index], value)) throw std::invalid_argument(words[index] + " is not a number.");
    return value;
  };
  const auto whole = [&](std::size_t index) { return RoundToInt(number(index)); };
  if (words.empty()) return ListAll();
  if (command == "towers" && words.size() >= 2) {
    std::vector<int> bad;
    for (std::size_t i = 2; i < words.size(); ++i) bad.push_back(whole(i));
    return MakeTowers(whole(1), bad, *players);
  }
  if (command == "cut" && words.size() == 4) return Cut(Find(words[1]), whole(2), whole(3));
  if (command == "make" && words.size() == 4) return ShowNew(Make(whole(1), number(2), whole(3)));
  if (command == "search" && words.size() == 3) return Search(whole(1), number(2));
  if (command == "template" && words.size() == 3) {
    return Mix(whole(2), [&](LevelMaker& maker) { return maker.FromTemplate(FindTemplate(words[1])); });
  }
  if (command == "curve" && words.size() == 3) {
    return Mix(whole(2), [&](LevelMaker& maker) { return maker.Legacy(whole(1) - 1); });
  }
  if (command == "boss" && words.size() == 2) return Mix(whole(1), [](LevelMaker& maker) { return maker.Boss(); });
  if (command == "bonus" && words.size() == 2) return Mix(whole(1), [](LevelMaker& maker) { return maker.Bonus(); });
  if (command == "ease" && words.size() == 3) return Adapt(words[1], std::clamp(whole(2), 1, 3));
  if (command == "harden" && words.size() == 3) return Adapt(words[1], -std::clamp(whole(2), 1, 3));
  if (command == "slice" && words.size() == 3) return Slice(words[1], whole(2));
  if (words.size() == 1 && command.find('/') != std::string::npos) return Show(Find(command));
  throw std::invalid_argument("Unknown command or wrong number of arguments.");
}

}  // namespace

int main(int count, char** words) {
  const std::vector<std::string> arguments(words + 1, words + count);
  try {
    std::optional<FirstPlayers> players = CallPlayers(arguments);
    MainThread::Adopt();
    scenes::AddAll();
    scenes::LevelThemes();  // some levels refer to them by name
    return Run(arguments, players);
  } catch (const std::exception& error) {
    std::printf("%s\n./levels help lists all commands.\n", error.what());
    return 2;
  }
}
