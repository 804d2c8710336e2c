/*
 * Puts new tower levels together as lines of stretch names and checks them against the levels
 * already listed. The constructor keeps and sorts by kind those stretches that can follow the
 * start platform fairly, and Add records which tens use them. Compose lets Choose pick the parts,
 * joins them one below the other with AddFairly, and repeats this until IsNew and IsSound both
 * accept the level. Parts point into known_, which grows only in the constructor, so it must not
 * grow once Add has been called.
 */
#include "game/levels/making/TowerComposer.h"

#include <algorithm>
#include <cmath>

#include "base/Random.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelFile.h"
#include "game/levels/Stretch.h"
#include "game/levels/difficulty/LevelAssist.h"
#include "game/levels/difficulty/LevelReport.h"
#include "game/levels/difficulty/StruggleTracker.h"
#include "game/levels/making/RingGaps.h"

namespace game {

namespace {
bool Has(const auto& kinds, const std::string& kind) { return std::ranges::find(kinds, kind) != std::end(kinds); }

float RedArc(const RingData& ring) {
  float arc = 0;
  for (const SegmentData& piece : ring.segments) arc += piece.type == SegmentType::Fail ? piece.arc : 0;
  return arc;
}
float SolidArc(const RingData& ring) {
  float arc = 0;
  for (const SegmentData& piece : ring.segments) arc += piece.arc;
  return arc;
}
// With 300 degrees of solid arc, more than 264 must be deadly. A ring without segments isn't a
// wall, since 0 isn't greater than 0.
bool IsRedWall(const RingData& ring) { return !ring.prefab && RedArc(ring) > 0.88f * SolidArc(ring); }
bool HasStyle(const RingData& ring, const char* style) {
  return std::ranges::find(ring.segments, style, &SegmentData::style) != ring.segments.end();
}
bool GivesWay(const RingData& ring) {
  return ring.prefab && (ring.prefab.Name() == "Ring glass" || ring.prefab.Name() == "Ring cracked");
}

// ---- joins ----

RingData Drawn(std::string_view pieces, float rotation) {
  RingFile ring;
  ring.pieces = pieces;
  ring.rotation = rotation;
  return ring.Read();
}

// Draws a ready-made ring with everything deadly on it, wherever it moves. Other rings stay the same.
RingData WithDanger(const RingData& ring) {
  constexpr std::pair<std::string_view, std::string_view> dangers[] = {{"Ring swinging", "xxxxxxxx################"},
                                                                       {"Ring paddle", "xxxxxx##################"},
                                                                       {"Ring sinking", "....####xx########xx####"},
                                                                       {"Ring button", "#############xx...xx####"}};
  if (!ring.prefab) return ring;
  for (const auto& [name, pieces] : dangers) {
    if (name == ring.prefab.Name()) return Drawn(pieces, ring.rotation);
  }
  // Any other ready-made ring is drawn alike all the way round, so its rotation doesn't matter.
  return Drawn("########################", 0);
}
bool DropsOntoDanger(const RingData& above, const RingData& below) {
  constexpr float touch = 0.5f;  // degrees
  // An overlap of up to half a degree isn't counted as a drop onto danger.
  return RedBelow(above, WithDanger(below)) > touch;
}

// The estimate knows none of these traps.
bool IsFairJoin(const RingData& above, const RingData& first, const RingData& second) {
  if (DropsOntoDanger(above, first)) return false;
  // The ball goes on falling at the same place when the first ring gives way, so the gaps of
  // `above` are checked against the second ring.
  if (GivesWay(first)) return !DropsOntoDanger(above, second);  // the ball falls on where it landed
  // The ball may come from another side than in the hand-made level, and take another gap.
  return first.GetGaps().size() < 2 || !DropsOntoDanger(first, second);
}

const RingData& StartPlatform() {
  static const RingData ring = Drawn("############....########", 0);
  return ring;
}

// Turns the stretch so that its first gap is as far from the gap above as in its hand-made level, or nearly so. Returns
// false if no such turn is fair.
bool AddFairly(Stretch& part, LevelData& level) {
  const RingData above = level.rings.empty() ? StartPlatform() : level.rings.back();
  const std::size_t first = level.rings.size();
  // Goes outwards from 0 in steps of 15 degrees to both sides, so the fair turn nearest to the
  // hand-made one wins.
  for (const int more : {0, 15, -15, 30, -30, 45, -45, 60, -60, 75, -75}) {
    part.turn = RoundToInt(WrapAngle(MainGapCenter(above) + static_cast<float>(more)));
    // Works on a copy, so a turn that isn't fair leaves `level` as it was. After success part.turn
    // holds the turn that was used.
    LevelData longer = level;
    part.AddTo(longer);
    // Reads the first two rings of the stretch, so each stretch must add at least two.
    if (!IsFairJoin(above, longer.rings[first], longer.rings[first + 1])) continue;
    level = std::move(longer);
    return true;
  }
  return false;
}
}  // namespace

// ---- stretches ----

std::string TowerComposer::KindOf(const std::vector<RingData>& rings) {
  constexpr std::pair<std::string_view, const char*> readyMade[] = {
      {"Ring stack", "gold"},    {"Ring glass", "glass"},    {"Ring cracked", "glass"}, {"Ring paddle", "mill"},
      {"Ring button", "button"}, {"Ring swinging", "blade"}, {"Ring sinking", "blade"}};
  for (const RingData& ring : rings) {
    for (const auto& [name, kind] : readyMade) {
      if (ring.prefab && ring.prefab.Name() == name) return kind;
    }
  }
  const auto count = [&](auto&& is) { return std::ranges::count_if(rings, is); };
  // Half is enough: 2 of 4 rings count as mostly, 2 of 5 don't.
  const auto isMostly = [&](auto&& is) { return 2 * count(is) >= std::ssize(rings); };
  if (count(IsRedWall) > 0) return "fire";
  if (count([](const RingData& ring) { return ring.fever; }) >= 3) return "free fall";
  if (isMostly([](const RingData& ring) { return HasStyle(ring, "unbreakable"); })) return "stone";
  if (count([](const RingData& ring) { return ring.spacing >= 25; }) >= 2) return "islands";
  if (isMostly([](const RingData& ring) { return HasStyle(ring, "slim"); })) return "ledges";
  if (isMostly([](const RingData& ring) { return ring.GetGaps().size() > 1; })) return "doors";
  float red = 0, solid = 0;
  for (const RingData& ring : rings) {
    red += RedArc(ring);
    solid += SolidArc(ring);
  }
  if (red > 0.4f * solid) return "thorns";

  int sameWay = 0, otherWay = 0;
  float before = 0;
  for (std::size_t i = 1; i < rings.size(); ++i) {
    const float turn = AngleBetween(MainGapCenter(rings[i]) - MainGapCenter(rings[i - 1]));
    // Turns of up to 10 degrees count as none, and leave `before` as it was.
    if (std::abs(turn) <= 10) continue;
    (turn * before >= 0 ? sameWay : otherWay)++;
    before = turn;
  }
  // The first turn counts as the same way, because `before` is still 0. Turns of 30, -30, 30, -30
  // give 1 same and 3 other, so "zigzag"; 30, 30, -30, 30, 30 give 3 and 2, so "turns". Without
  // any change of side it is "stairs".
  return otherWay == 0 ? "stairs" : sameWay <= otherWay ? "zigzag" : "turns";
}

TowerComposer::TowerComposer(const std::vector<std::string>& stretches, const LevelDataSettings& settings,
                             const VTL_DynamicDifficultyConfig& help)
    : settings_(settings), help_(help) {
  constexpr std::string_view surprises[] = {"fire", "gold", "free fall", "blade", "glass", "mill", "button"};
  for (const std::string& name : stretches) {
    LevelData level;
    Stretch stretch{.name = name};
    // The level is empty here, so the stretch is tried right below the start platform.
    if (!AddFairly(stretch, level)) continue;  // is only fair in the level from which it was cut
    const std::string kind = KindOf(level.rings);
    known_.push_back({.name = name,
                      .kind = kind,
                      .rings = level.rings.size(),
                      .isSurprise = Has(surprises, kind) || !level.boosts.empty()});
  }
}

void TowerComposer::Add(int ten, const std::string& line) {
  Parts parts;
  for (const Stretch& stretch : Stretch::Read(line)) {
    const auto known = std::ranges::find(known_, stretch.name, &Known::name);
    // Names that the constructor left out are skipped, so a level may end up with fewer parts than
    // its line has, or with none.
    if (known == known_.end()) continue;
    known->tens.push_back(ten);
    parts.push_back(&*known);
  }
  levels_.push_back({ten, parts});
}

// ---- composing ----

bool TowerComposer::IsThemeOfTen(int ten, const std::string& kind) const {
  return std::ranges::any_of(levels_, [&](const Level& level) {
    // The first part is the theme, as in each pattern that Choose returns. Levels without parts
    // must be ruled out before front() is called.
    return level.ten == ten && !level.parts.empty() && level.parts.front()->kind == kind;
  });
}

// Prefers stretches that no level near this ten uses. Returns null if none fits.
const TowerComposer::Known* TowerComposer::Pick(int ten, Random& random, const Choice& fits) const {
  constexpr int farAway = 15;  // tens
  const Known* best = nullptr;
  double farthest = 0;
  for (const Known& one : known_) {
    if (!fits(one)) continue;
    int away = farAway;
    for (const int other : one.tens) away = std::min(away, std::abs(other - ten));
    // Distance and luck weigh the same. If Real() runs from 0 to 1, a stretch used in this very
    // ten gets 0 to 15 and an unused one 15 to 30, while one used 10 tens away gets 10 to 25 and
    // may still win.
    const double chance = away + farAway * random.Real();
    // Checking `best` first lets the first fitting stretch in even if its chance is 0.
    if (best && chance <= farthest) continue;
    farthest = chance;
    best = &one;
  }
  return best;
}

// Returns no parts if the choice leads nowhere.
TowerComposer::Parts TowerComposer::Choose(int ten, Random& random) const {
  constexpr std::size_t longestTheme = 8;  // in rings
  const Known* const theme =
      Pick(ten, random, [&](const Known& one) { return one.rings <= longestTheme && !IsThemeOfTen(ten, one.kind); });
  // Compose then gets an empty list, builds a level without rings, which IsSound refuses for its
  // length, and chooses again.
  if (!theme) return {};
  const Known* const answer =
      Pick(ten, random, [&](const Known& one) { return one.rings <= longestTheme && one.kind != theme->kind; });
  if (!answer) return {};
  // Has to differ in kind from both the theme and the answer, but may be longer than longestTheme,
  // as it comes just once.
  const Known* const surprise = Pick(ten, random, [&](const Known& one) {
    return one.isSurprise && one.kind != theme->kind && one.kind != answer->kind;
  });
  if (!surprise) return {};
  switch (random.Below(3)) {
    case 0:
      return {theme, answer, theme, surprise};
    case 1:
      return {theme, theme, answer, surprise};
    default:
      // The answer isn't used in this pattern, though it had to be found and still limits the kind
      // of the surprise.
      return {theme, theme, surprise};
  }
}

// Two levels may share some rings. Turned and mirrored, they look the same.
bool TowerComposer::IsNew(int ten, const Parts& parts) const {
  constexpr int near = 10;  // tens
  constexpr float mostShared = 0.55f, mostSharedWithNear = 0.35f;
  const auto ringsOf = [](const Parts& level) {
    std::size_t rings = 0;
    for (const Known* part : level) rings += part->rings;
    return rings;
  };
  for (const Level& level : levels_) {
    // A copy, from which each match is removed. A stretch that comes twice in the new level counts
    // twice only if the other level has it twice as well.
    Parts left = level.parts;
    std::size_t shared = 0;
    for (const Known* part : parts) {
      const auto same = std::ranges::find(left, part);
      if (same == left.end()) continue;
      shared += part->rings;
      left.erase(same);
    }
    const float most = std::abs(ten - level.ten) <= near ? mostSharedWithNear : mostShared;
    // Measured against the longer level. If levels of 20 and 24 rings share 9, the limit is 0.35 *
    // 24 = 8.4 for a near ten, so the level is refused; farther away it is 13.2, and it passes.
    if (static_cast<float>(shared) > most * static_cast<float>(std::max(ringsOf(parts), ringsOf(level.parts)))) {
      return false;
    }
  }
  return true;
}

// Checks the level as it is, and as players get it who need help: a plain ring in place of a moving one may open a gap
// above something deadly.
bool TowerComposer::IsSound(const LevelData& level) const {
  constexpr std::size_t shortest = 15, longest = 34;  // in rings
  constexpr float easiest = 0.06f, hardest = 0.22f;   // estimated
  // Comes first, so that the report is worked out only for levels of a suitable length.
  if (level.rings.size() < shortest || level.rings.size() > longest) return false;
  const LevelReport report = LevelReport::Of(level, settings_);
  const float failRate = report.score.predictedFailRate;
  if (!report.check.beatable || failRate < easiest || failRate > hardest) return false;
  for (const int assist : {1, 2, 3}) {
    const LevelData easier = LevelAssist::Apply(level, {.assist = assist}, help_, settings_).level;
    // Compares ring by ring at the same index, so Apply must not return more rings than `level`
    // has.
    for (std::size_t i = 1; i < easier.rings.size(); ++i) {
      const float before = RedBelow(level.rings[i - 1], level.rings[i]);
      // The help may add less than one degree of deadly arc under the gaps of the ring above; from
      // one degree on the level is refused.
      if (RedBelow(easier.rings[i - 1], easier.rings[i]) >= before + 1) return false;
    }
  }
  return true;
}

std::string TowerComposer::Compose(int ten, int attempt) const {
  // Gives each pair of ten and attempt its own seed as long as attempts stay below 10,000: ten 2
  // with attempt 5 gives 20,005.
  Random random(10'000 * ten + attempt);
  for (;;) {
    const Parts parts = Choose(ten, random);
    LevelData level;
    std::string line;
    // The check also does the building: it takes the parts from the top down, adds each to `level`
    // and `line`, and stops at the first that can't be joined fairly.
    const bool isFair = std::ranges::all_of(parts, [&](const Known* part) {
      // "button" stretches are never mirrored, and no random number is drawn for them.
      Stretch stretch{.name = part->name, .isMirrored = part->kind != "button" && random.Below(2) == 1};
      if (!AddFairly(stretch, level)) return false;
      // Word() is called after AddFairly because that is where the turn of the stretch is set.
      line += (line.empty() ? "" : " ") + stretch.Word();
      return true;
    });
    if (isFair && IsNew(ten, parts) && IsSound(level)) return line;
  }
}

}  // namespace game
