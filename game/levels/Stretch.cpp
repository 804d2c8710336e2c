#include "game/levels/Stretch.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "base/Log.h"
#include "game/common/helpers/Table.h"
#include "game/levels/LevelFile.h"

namespace game {

namespace {
constexpr char asItIs = '@', mirrored = '~';

// Returns an empty level if the file cannot be read.
const LevelFile& FileOf(const std::string& stretch) {
  static std::map<std::string, LevelFile>& files = *new std::map<std::string, LevelFile>;  // at most 1 MB for all
  const auto [entry, isNew] = files.try_emplace(stretch);
  if (isNew) ReadFile("levels/stretches/" + stretch + ".json", entry->second);
  return entry->second;
}

// A ready-made ring looks the same if it is mirrored around the middle of its gap. Rings without a gap look the same
// everywhere. The ring with a button has two different gaps, so do not mirror it.
float MiddleOf(const Template& ring) {
  constexpr std::pair<std::string_view, float> middles[] = {
      {"Ring swinging", 60}, {"Ring stack", 45}, {"Ring paddle", 45}, {"Ring sinking", 30}};
  const auto found = std::ranges::find(middles, ring.Name(), &std::pair<std::string_view, float>::first);
  return found == std::end(middles) ? 0 : found->second;
}

void Mirror(RingFile& ring) {
  ring.rotation = -ring.rotation - (ring.prefab ? 2 * MiddleOf(ring.prefab) : 0);
  std::ranges::reverse(ring.pieces);
  for (SegmentData& piece : ring.segments) piece.start = WrapAngle(-piece.start - piece.arc);
}
}  // namespace

std::string Stretch::Word() const { return Format("{}{}{}", name, isMirrored ? "~" : "@", turn); }

void Stretch::AddTo(LevelData& level) const {
  float height = 0;
  for (const RingData& ring : level.rings) height -= ring.spacing;
  const LevelFile& file = FileOf(name);
  int number = 0;
  for (RingFile drawn : file.rings) {
    if (isMirrored) Mirror(drawn);
    RingData& ring = level.rings.emplace_back(drawn.Read());
    ring.rotation = WrapAngle(ring.rotation + static_cast<float>(turn));
    ring.sourceId = Format("{}_{}", name, number++);
  }
  for (BoostData boost : file.boosts) {
    if (isMirrored) boost.Mirror();
    boost.TurnAroundTower(static_cast<float>(turn));
    boost.Move(height);
    level.boosts.push_back(boost);
  }
}

std::vector<Stretch> Stretch::Read(const std::string& line) {
  std::vector<Stretch> stretches;
  std::istringstream words(line);
  for (std::string word; words >> word;) {
    const std::size_t mark = word.find_first_of({asItIs, mirrored});
    Stretch stretch{.name = word.substr(0, mark)};
    if (mark != std::string::npos && FromJsonValue(word.substr(mark + 1), stretch.turn)) {
      stretch.isMirrored = word[mark] == mirrored;
      stretches.push_back(stretch);
    } else {
      LogError("[Stretch] \"{}\" is no stretch with a turn, such as 020-16@210. The level is built without it.", word);
    }
  }
  return stretches;
}

}  // namespace game
