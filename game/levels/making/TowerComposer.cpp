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
// The shape of ten levels. A ten has a guest, such as fire or glass: the guest introduces itself in the third level,
// returns within the seventh, and rules the last one. A boss level follows on the fifth level, a bonus level on the
// last.
enum class Theme { Calm, Any, Guest, Wild };
struct Place {
  float lossRate;
  Theme theme;
};
constexpr Place places[] = {
    {0.34f, Theme::Guest},  // the last level of a ten
    {0.12f, Theme::Calm},  {0.18f, Theme::Any}, {0.22f, Theme::Guest}, {0.18f, Theme::Any}, {0.3f, Theme::Wild},
    {0.12f, Theme::Calm},  {0.22f, Theme::Any}, {0.26f, Theme::Wild},  {0.18f, Theme::Any},
};

constexpr int guestAnswers = 7;  // the last digit of the level in which the guest answers another theme
constexpr std::string_view guests[] = {"fire",  "islands", "glass", "thorns", "mill", "free fall",
                                       "blade", "doors",   "gold",  "ledges", "stone"};
constexpr std::string_view calmKinds[] = {"free fall", "stairs", "turns", "doors", "islands"};
constexpr std::string_view wildKinds[] = {"fire", "mill", "blade", "thorns", "glass", "gold", "button"};

bool Has(const auto& kinds, const std::string& kind) { return std::ranges::find(kinds, kind) != std::end(kinds); }
const Place& PlaceOf(int number) { return places[number % 10]; }
std::string_view GuestOf(int number) { return guests[static_cast<std::size_t>((number - 1) / 10) % std::size(guests)]; }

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
  return Drawn("########################", 0);
}
bool DropsOntoDanger(const RingData& above, const RingData& below) {
  constexpr float touch = 0.5f;  // degrees
  return RedBelow(above, WithDanger(below)) > touch;
}

// The estimate knows none of these traps.
bool IsFairJoin(const RingData& above, const RingData& first, const RingData& second) {
  if (DropsOntoDanger(above, first)) return false;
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
  for (const int more : {0, 15, -15, 30, -30, 45, -45, 60, -60, 75, -75}) {
    part.turn = RoundToInt(WrapAngle(MainGapCenter(above) + static_cast<float>(more)));
    LevelData longer = level;
    part.AddTo(longer);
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
    if (std::abs(turn) <= 10) continue;
    (turn * before >= 0 ? sameWay : otherWay)++;
    before = turn;
  }
  return otherWay == 0 ? "stairs" : sameWay <= otherWay ? "zigzag" : "turns";
}

std::string TowerComposer::Alone(const std::string& stretch) {
  LevelData level;
  Stretch part{.name = stretch};
  return AddFairly(part, level) ? part.Word() : "";
}

TowerComposer::TowerComposer(const std::map<std::string, float>& lossRates, const LevelDataSettings& settings,
                             const VTL_DynamicDifficultyConfig& help)
    : settings_(settings), help_(help) {
  constexpr std::string_view surprises[] = {"fire", "gold", "free fall", "blade", "glass", "mill", "button"};
  for (const auto& [name, lossRate] : lossRates) {
    LevelData level;
    Stretch{.name = name}.AddTo(level);
    const std::string kind = KindOf(level.rings);
    known_.push_back({.name = name,
                      .kind = kind,
                      .rings = level.rings.size(),
                      .lossRate = lossRate,
                      .isSurprise = Has(surprises, kind) || !level.boosts.empty()});
  }
}

void TowerComposer::Add(const std::string& line) {
  Parts& parts = levels_.emplace_back();
  for (const Stretch& stretch : Stretch::Read(line)) {
    const auto known = std::ranges::find(known_, stretch.name, &Known::name);
    if (known == known_.end()) continue;
    known->lastUse = static_cast<int>(levels_.size());
    parts.push_back(&*known);
  }
}

// ---- composing ----

float TowerComposer::WantedLossRate(int number) { return PlaceOf(number).lossRate; }

// Prefers stretches that were not used for long. Returns null if none fits.
const TowerComposer::Known* TowerComposer::Pick(Random& random, const Choice& fits) const {
  constexpr int longAgo = 150;  // levels
  const Known* best = nullptr;
  int longest = 0;
  for (const Known& one : known_) {
    if (!fits(one)) continue;
    const int unused = std::min(static_cast<int>(levels_.size()) - one.lastUse, longAgo) + random.Below(longAgo);
    if (best && unused <= longest) continue;
    longest = unused;
    best = &one;
  }
  return best;
}

// Returns no parts if there are none for this place.
TowerComposer::Parts TowerComposer::Choose(Random& random, bool anyTheme) const {
  constexpr std::size_t longestTheme = 8;  // in rings
  const int number = static_cast<int>(levels_.size()) + 1;
  const Theme wanted = anyTheme ? Theme::Any : PlaceOf(number).theme;
  const std::string_view guest = GuestOf(number);
  const std::string before = levels_.empty() || levels_.back().empty() ? "" : levels_.back().front()->kind;

  const Known* const theme = Pick(random, [&](const Known& one) {
    if (one.rings > longestTheme || one.kind == before) return false;
    return wanted == Theme::Any || (wanted == Theme::Guest && one.kind == guest) ||
           (wanted == Theme::Calm && Has(calmKinds, one.kind)) || (wanted == Theme::Wild && Has(wildKinds, one.kind));
  });
  if (!theme) return {};
  const bool answersWithGuest = !anyTheme && number % 10 == guestAnswers && theme->kind != guest;
  const Known* const answer = Pick(random, [&](const Known& one) {
    return one.rings <= longestTheme && one.kind != theme->kind && (!answersWithGuest || one.kind == guest);
  });
  if (!answer) return {};
  const Known* const surprise = Pick(
      random, [&](const Known& one) { return one.isSurprise && one.kind != theme->kind && one.kind != answer->kind; });
  if (!surprise) return {};
  const int form = answersWithGuest || wanted == Theme::Guest ? random.Below(2) : random.Below(3);
  if (form == 0) return {theme, answer, theme, surprise};
  if (form == 1) return {theme, theme, answer, surprise};
  return {theme, theme, surprise};
}

// Two levels may share some rings. Turned and mirrored, they look the same.
bool TowerComposer::IsNew(const Parts& parts) const {
  constexpr std::size_t recent = 100;
  constexpr float mostShared = 0.55f, mostSharedWithRecent = 0.35f;
  const auto ringsOf = [](const Parts& level) {
    std::size_t rings = 0;
    for (const Known* part : level) rings += part->rings;
    return rings;
  };
  for (std::size_t i = 0; i < levels_.size(); ++i) {
    Parts left = levels_[i];
    std::size_t shared = 0;
    for (const Known* part : parts) {
      const auto same = std::ranges::find(left, part);
      if (same == left.end()) continue;
      shared += part->rings;
      left.erase(same);
    }
    const float most = levels_.size() - i <= recent ? mostSharedWithRecent : mostShared;
    if (static_cast<float>(shared) > most * static_cast<float>(std::max(ringsOf(parts), ringsOf(levels_[i])))) {
      return false;
    }
  }
  return true;
}

// A plain ring in place of a moving one may open a gap above something deadly.
bool TowerComposer::IsHelpFair(const LevelData& level) const {
  for (const int assist : {1, 2, 3}) {
    const LevelData easier = LevelAssist::Apply(level, {.assist = assist}, help_, settings_).level;
    for (std::size_t i = 1; i < easier.rings.size(); ++i) {
      const float before = RedBelow(level.rings[i - 1], level.rings[i]);
      if (RedBelow(easier.rings[i - 1], easier.rings[i]) >= before + 1) return false;
    }
  }
  return true;
}

std::string TowerComposer::Compose(int attempt) const {
  constexpr std::size_t shortest = 15, longest = 34;  // in rings
  constexpr float usualMiss = 0.03f, moreMiss = 0.0002f;
  constexpr int triesWithTheme = 300;  // some kinds have few stretches
  const int number = static_cast<int>(levels_.size()) + 1;
  Random random(1000 * number + attempt);
  for (int tries = 0;; ++tries) {
    const Parts parts = Choose(random, tries >= triesWithTheme);
    float winRate = 1;
    for (const Known* part : parts) winRate *= 1 - part->lossRate;
    const float miss = std::abs(1 - winRate - WantedLossRate(number));
    if (parts.empty() || miss > usualMiss + moreMiss * static_cast<float>(tries)) continue;

    LevelData level;
    std::string line;
    const bool isFair = std::ranges::all_of(parts, [&](const Known* part) {
      Stretch stretch{.name = part->name, .isMirrored = part->kind != "button" && random.Below(2) == 1};
      if (!AddFairly(stretch, level)) return false;
      line += (line.empty() ? "" : " ") + stretch.Word();
      return true;
    });
    if (!isFair || level.rings.size() < shortest || level.rings.size() > longest) continue;
    if (IsNew(parts) && LevelReport::Of(level, settings_).check.beatable && IsHelpFair(level)) return line;
  }
}

}  // namespace game
