// Complete rings, described by texts: each letter is 15 degrees, from +X towards -Z. If a ring is not turned, the ball
// is at the seventh letter.
//   #  safe      x  deadly      X  a deadly wall      F  the finish      .  a gap
#include "scenes/run/Rings.h"

#include <span>

#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/levels/ASMRPlatform.h"
#include "game/levels/LevelGeneratorSettings.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/PlatformGap.h"
#include "game/levels/rings/TowerConfig.h"
#include "scenes/run/Segments.h"

namespace scenes {
using namespace game;

namespace {
constexpr float stepAngle = 15;
constexpr int longestPiece = 4;  // in letters; longer stretches are made of several pieces
constexpr float middleOfRing = 9.2f;
constexpr float coinHeight = 3.2f;

struct Ring {
  const char* name;
  std::string_view pieces;
};
constexpr Ring others[] = {
    {"Start platform", "############....########"},
    {"Finish ring", "FFFFFFFFFFFFFFFFFFFFFFFF"},
    {"Revive ring", "##################......"},
};
constexpr Ring beginRings[] = {
    {"Ring begin 1", "....####################"}, {"Ring begin 2", "......##################"},
    {"Ring begin 3", "....########....########"}, {"Ring begin 4", ".....#########xx########"},
    {"Ring begin 5", "....####....####....####"},
};
constexpr Ring beginAdded[] = {
    {"Ring begin 6", "....######xx############"},
    {"Ring begin 7", "....###xx###....########"},
};
constexpr Ring easyRings[] = {
    {"Ring easy 1", "....##########xxx#######"}, {"Ring easy 2", "....######....####xx####"},
    {"Ring easy 3", "....###xx######xx#######"}, {"Ring easy 4", "...########...##xx######"},
    {"Ring easy 5", "....####xxx####....#####"},
};
constexpr Ring easyAdded[] = {
    {"Ring easy 6", "...####xx####...####xx##"},
    {"Ring easy 7", "....xx########xx########"},
};
constexpr Ring midRings[] = {
    {"Ring mid 1", "...####xxx######xxx#####"}, {"Ring mid 2", "...xx#####...#####xx####"},
    {"Ring mid 3", "...#####xxxx######xxx###"}, {"Ring mid 4", "....xxx#####xx####xx####"},
    {"Ring mid 5", "...####xx###...xx###xx##"},
};
constexpr Ring midAdded[] = {
    {"Ring mid 6", "...xx####xx###xx####xx##"},
    {"Ring mid 7", "...###xx...###xx...###xx"},
};
constexpr Ring hardRings[] = {
    {"Ring hard 1", "...xxx####...xxx###xxx##"}, {"Ring hard 2", "...###xxxx###xxx###xxx##"},
    {"Ring hard 3", "...xx###xx###xx###xx##xx"}, {"Ring hard 4", "...xxxx######xxxx####xxx"},
    {"Ring hard 5", "...##xxx...##xxx...##xxx"},
};
// Rings with upright deadly walls, which stop a rolling ball.
constexpr Ring wallRings[] = {
    {"layer begin", "......##################"},        {"layer begin 1", ".....########....#######"},
    {"layer begin 2", "....####....####....####"},      {"Add__layer begin 3", ".....######X############"},
    {"Add__layer begin 4", "....###X####....#####X##"}, {"layer easy", "....####X########X######"},
    {"layer easy1", "....########...###X#####"},        {"layer easy 2", ".....#X####xx####...####"},
    {"layer easy 1", "....###xx####X##########"},       {"Add__layer easy 3", "...####X####...####X####"},
    {"Add__layer easy 4", "....##X###xx###X##...###"},  {"layer mid", "...###XX#####xx####X####"},
    {"layer mid 1", "...#X####...##X###xx####"},        {"layer mid 2", "....xxX####...###X##xx##"},
    {"layer mid 1 (1)", "...##X##xx###X##...##X##"},    {"layer mid 3", "...####XX...####XX######"},
    {"layer mid 4", "....##xxX###xx##X###xx##"},        {"layer mid 5", "...#XX#xx###XX#xx###X###"},
    {"Add__layer mid 6", "...##X##...##X##...##X##"},   {"Add__layer mid 7", "...xx###XX##xx###XX#####"},
    {"layer hard", "...xXx###...xXx###xXx###"},         {"layer hard (2)", "...##XXxx##XX##xx##XX###"},
    {"layer hard (3)", "...X##xx#X##xx#X##xx#X##"},     {"layer hard (4)", "...xxXX####xxXX####xxXX#"},
    {"layer hard 5", "...##xXx...##xXx..##xXx#"},       {"layer hard 6", "..###XXx##XXx..###XXx###"},
    {"Add__layer hard 7", "...XxXx###XxXx####XxXx##"},  {"Add__layer hard 4", "...#xXx#...#xXx#..#xXx##"},
};
constexpr Ring hardAdded[] = {
    {"Ring hard 6", "..###xxx##xxx..###xxx###"},
    {"Ring hard 7", "...xxxx###xxxx###xxxx###"},
};

constexpr Ring stairRings[] = {
    {"Ring stair 1", "......##################"},
    {"Ring stair 2", "......####xx####xx######"},
};
constexpr Ring bonusRings[] = {
    {"Ring bonus 1", "......##################"},
    {"Ring bonus 2", "......######......######"},
    {"Ring bonus 3", "........################"},
};
constexpr Ring gateRings[] = {
    {"Ring gate 1", "....XX####XX####XX######"},
    {"Ring gate 2", "....XXXX########XXXX####"},
};
constexpr std::span<const Ring> allRings[] = {others,     beginRings, beginAdded, easyRings, easyAdded,
                                              midRings,   midAdded,   hardRings,  hardAdded, wallRings,
                                              stairRings, bonusRings, gateRings};

// For analytics: older levels refer to rings by name.
PlatformType TypeOf(std::string_view name) {
  constexpr std::pair<std::string_view, PlatformType> types[] = {
      {"easy", PlatformType::Easy},     {"mid", PlatformType::Mid},    {"hard", PlatformType::Hard},
      {"bonus", PlatformType::Asmr},    {"stair", PlatformType::Boss}, {"gate", PlatformType::Boss},
      {"Finish", PlatformType::Special}};
  for (const auto& [part, type] : types) {
    if (name.find(part) != std::string_view::npos) return type;
  }
  return PlatformType::Begin;
}

Piece PieceFor(char letter) {
  return letter == 'x' ? Piece::Fail : letter == 'X' ? Piece::BossFail : letter == 'F' ? Piece::Finish : Piece::Safe;
}

// Marks the middle of a gap, where a coin can be placed.
void AddGap(GameObject& ring, float from, float arc) {
  GameObject& gap = ring.AddChild("Gap", {.rotation = Rotation::Yaw(from + arc / 2)});
  gap.AddChild("Coin place", {.position = {middleOfRing, coinHeight, 0}});
  ring.Get<GamePlatformView>()->gaps.push_back(gap.Add<PlatformGap>());
}

std::vector<Template> Named(std::span<const Ring> rings) {
  std::vector<Template> all;
  for (const Ring& ring : rings) all.push_back(Template::Named(ring.name));
  return all;
}

// Counts of rings, times three, for each level. Levels get longer, and harder bands replace easier ones.
void FillCounts(TowerConfig& config) {
  for (int level = 0; level <= 90; ++level) {
    const int rings = std::min(10 + level / 2, 34);
    const int hard = std::clamp(level - 12, 0, 60) * rings / 100, mid = std::clamp(level - 3, 0, 40) * rings / 120;
    const int easy = level == 0 ? 2 : std::min(3 + level / 2, rings / 2);
    config.hardCount.push_back(3 * hard);
    config.midCount.push_back(3 * mid);
    config.easyCount.push_back(3 * std::min(easy, rings - hard - mid));
    config.beginCount.push_back(3 * std::max(rings - hard - mid - easy, 0));
  }
}

TowerConfig* MakeBands() {
  TowerConfig& config = *new TowerConfig;  // never destroyed
  config.reviveBlockPrefab = Template::Named("Revive ring");
  config.finishPrefab = Template::Named("Finish ring");
  config.BonusEnd30Platforms = Template::Named("Bonus end");
  config.BonusEndRace = Template::Named("Bonus end race");
  config.BonusEndRaceWithoutMults = Template::Named("Bonus end without multipliers");
  config.begin = Named(beginRings);
  config.easy = Named(easyRings);
  config.mid = Named(midRings);
  config.hard = Named(hardRings);
  config.beginAddnew = Named(beginAdded);
  config.easyAddnew = Named(easyAdded);
  config.midAddnew = Named(midAdded);
  config.hardAddnew = Named(hardAdded);
  FillCounts(config);
  return &config;
}
}  // namespace

void AddPieces(GameObject& ring, std::string_view pieces, const std::function<void(float from, float arc)>& addGap) {
  for (std::size_t from = 0; from < pieces.size();) {
    const char letter = pieces[from];
    const std::size_t end = std::min(pieces.find_first_not_of(letter, from), pieces.size());
    const int steps = static_cast<int>(end - from);
    const float start = stepAngle * static_cast<float>(from), arc = stepAngle * static_cast<float>(steps);
    if (letter == '.') {
      if (addGap) addGap(start, arc);
    } else {
      const int count = (steps + longestPiece - 1) / longestPiece;
      for (int i = 0; i < count; ++i) {
        const int first = steps * i / count, last = steps * (i + 1) / count;
        AddSegment(ring, PieceFor(letter), start + stepAngle * static_cast<float>(first),
                   stepAngle * static_cast<float>(last - first));
      }
    }
    from = end;
  }
}

void BuildRing(GameObject& ring, std::string_view pieces, PlatformType type) {
  ring.Add<GamePlatformView>().platformType = type;
  ring.Add<ASMRPlatform>();
  AddPieces(ring, pieces, [&ring](float from, float arc) { AddGap(ring, from, arc); });
}

void AddRingTemplates(Templates& list) {
  for (const std::span<const Ring> rings : allRings) {
    for (const Ring& ring : rings) {
      list.Add(ring.name, [&ring](GameObject& object) { BuildRing(object, ring.pieces, TypeOf(ring.name)); });
    }
  }
}

std::string_view PiecesOf(std::string_view name) {
  for (const std::span<const Ring> rings : allRings) {
    for (const Ring& ring : rings) {
      if (ring.name == name) return ring.pieces;
    }
  }
  return "";
}

TowerConfig& RingBands() {
  static TowerConfig* const config = MakeBands();
  return *config;
}

const std::vector<const PlatformsPoolScriptableObject*>& RingPools() {
  static const auto pools = [] {
    const TowerConfig& bands = RingBands();
    std::vector<const PlatformsPoolScriptableObject*> all;  // never destroyed
    for (const auto& rings :
         {bands.begin, bands.easy, bands.mid, bands.hard, Named(stairRings), Named(bonusRings), Named(gateRings)}) {
      all.push_back(new PlatformsPoolScriptableObject{.ID = static_cast<int>(all.size()), .platforms = rings});
    }
    return all;
  }();
  return pools;
}

}  // namespace scenes
