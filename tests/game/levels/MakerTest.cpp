// Generated rings and levels.
#include <gtest/gtest.h>

#include <set>

#include "engine/physics/Collider.h"
#include "engine/scene/GameObject.h"
#include "game/levels/LevelFile.h"
#include "game/levels/making/LevelDataGenerator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/making/RingGaps.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/Tags.h"

namespace game {
namespace {

class MakerTest : public testing::Test {
 protected:
  LevelDataGenerator Maker() const {
    return {settings_, settings_.CreateBallModel(), DifficultyEstimator({}, &settings_)};
  }
  static LevelRequest Request(int rings, float difficulty, int seed = 1) {
    LevelRequest request;
    request.ringCount = rings;
    request.difficulty = difficulty;
    request.seed = seed;
    return request;
  }
  LevelDataGeneratorSettings settings_;
};

int Count(const RingData& ring, SegmentType type) {
  return static_cast<int>(std::count_if(ring.segments.begin(), ring.segments.end(),
                                        [&](const SegmentData& segment) { return segment.type == type; }));
}

TEST_F(MakerTest, EveryLevelIsBeatableAndRepeatableFromItsSeed) {
  const LevelDataGenerator maker = Maker();
  for (int seed = 1; seed <= 40; ++seed) {
    const float difficulty = 0.025f * static_cast<float>(seed);
    const LevelData level = maker.Generate(Request(25, difficulty, seed));
    ASSERT_EQ(level.rings.size(), 25u);
    EXPECT_TRUE(LevelDataValidator::Check(level, settings_.CreateBallModel()).beatable) << seed;
    EXPECT_EQ(Count(level.rings.front(), SegmentType::Fail), 0);
    if (seed % 10 == 0) {
      EXPECT_EQ(ToJson(maker.Generate(Request(25, difficulty, seed))), ToJson(level));
      EXPECT_NE(ToJson(maker.Generate(Request(25, difficulty, seed + 1))), ToJson(level));
    }
  }
}

TEST_F(MakerTest, HarderRequestsGiveHarderLevels) {
  const DifficultyEstimator judge({}, &settings_);
  float before = 0;
  for (const float difficulty : {0.1f, 0.25f, 0.4f}) {
    float sum = 0;
    for (int seed = 1; seed <= 5; ++seed) {
      const LevelData level = Maker().Generate(Request(25, difficulty, seed));
      sum += judge.ScoreLevel(LevelDataValidator::Check(level, settings_.CreateBallModel())).predictedFailRate;
    }
    EXPECT_GT(sum, before * 1.5f);
    before = sum;
  }
}

TEST_F(MakerTest, PlansAStretchOfFeverRings) {
  std::set<int> starts;
  for (int seed = 1; seed <= 200; ++seed) {
    const std::vector<RingTarget> plan = Maker().PlanLevel(Request(25, 0.5f, seed));
    const auto first = std::find_if(plan.begin(), plan.end(), [](const RingTarget& target) { return target.fever; });
    const int start = static_cast<int>(first - plan.begin());
    starts.insert(start);
    for (int i = 0; i < 25; ++i) {
      const RingTarget& target = plan[static_cast<std::size_t>(i)];
      EXPECT_EQ(target.fever, i >= start && i < start + 3);
      if (target.fever) EXPECT_LE(target.difficulty, 0.1f);
    }
  }
  EXPECT_EQ(*starts.begin(), 2);
  EXPECT_EQ(*starts.rbegin(), 20);

  const std::vector<RingTarget> shortOne = Maker().PlanLevel(Request(6, 0.5f));
  EXPECT_TRUE(std::none_of(shortOne.begin(), shortOne.end(), [](const RingTarget& target) { return target.fever; }));
}

TEST_F(MakerTest, PlansEasierRingsAfterHardOnesAndAtTheEnd) {
  const std::vector<RingTarget> plan = Maker().PlanLevel(Request(6, 0.7f));
  const float expected[] = {0.7f, 0.7f, 0.7f, 0.7f, 0.35f, 0.42f};
  for (std::size_t i = 0; i < 6; ++i) EXPECT_NEAR(plan[i].difficulty, expected[i], 0.0001) << i;

  LevelRequest rising = Request(11, 0.3f);
  rising.useCurve = true;
  EXPECT_FLOAT_EQ(rising.DifficultyAt(0), 0.15f);
  EXPECT_FLOAT_EQ(rising.DifficultyAt(10), 0.3f);
}

TEST_F(MakerTest, PlanAsBuiltFindsTheFeverStretch) {
  LevelData level = Maker().Generate(Request(12, 0.3f));
  for (RingData& ring : level.rings) ring.fever = false;
  for (const int i : {1, 2, 5, 6, 7, 8}) level.rings[static_cast<std::size_t>(i)].fever = true;
  const std::vector<RingTarget> plan = Maker().PlanAsBuilt(level, Request(12, 0.3f));
  for (int i = 0; i < 12; ++i) EXPECT_EQ(plan[static_cast<std::size_t>(i)].fever, i >= 5 && i <= 8) << i;
}

TEST_F(MakerTest, ReplacesOneRingAndKeepsTheLevelBeatable) {
  const LevelDataGenerator maker = Maker();
  LevelData level = maker.Generate(Request(20, 0.4f, 5));
  for (int i = 0; i < 20; ++i) {
    Random random(i);
    LevelData changed = level;
    changed.rings[static_cast<std::size_t>(i)] = maker.RegenerateRing(level, i, Request(20, 0.4f, 5), random);
    EXPECT_TRUE(LevelDataValidator::Check(changed, settings_.CreateBallModel()).beatable) << i;
  }

  const LevelData around = maker.Generate(
      Request(20, 0.4f, 6), [&](int i) { return i % 4 == 1 ? &level.rings[static_cast<std::size_t>(i)] : nullptr; });
  for (const std::size_t i : {1u, 5u, 17u}) EXPECT_EQ(ToJson(around.rings[i]), ToJson(level.rings[i]));
}

TEST_F(MakerTest, GeneratesTheEasiestAndTheHardestRing) {
  Random random(3);
  RingContext easiest{.random = random};
  const RingData wide = Maker().GenerateRing(easiest);
  ASSERT_EQ(wide.GetGaps().size(), 3u);
  for (const Arc& gap : wide.GetGaps()) EXPECT_EQ(gap.Width(), 75);

  RingContext hardest{.random = random};
  hardest.targetDifficulty = 1;
  hardest.spikes = false;
  const RingData narrow = Maker().GenerateRing(hardest);
  std::vector<float> arcs;
  for (const SegmentData& segment : narrow.segments) arcs.push_back(segment.arc);
  EXPECT_EQ(arcs, (std::vector<float>{90, 90, 75, 75}));
}

TEST_F(MakerTest, PlacesDeadlyPiecesAwayFromGaps) {
  Random random(1);
  for (int i = 0; i < 200; ++i) {
    const RingData above = Maker().GenerateRing({.targetDifficulty = 0.29f, .random = random});
    const RingData ring = Maker().GenerateRing({.targetDifficulty = 0.29f, .previousRing = &above, .random = random});
    const std::string pieces = RingFile::Draw(ring).pieces;
    for (std::size_t cell = 0; cell < pieces.size(); ++cell) {
      if (pieces[cell] != 'x') continue;
      EXPECT_NE(pieces[(cell + 1) % 24], '.') << pieces;
      EXPECT_NE(pieces[(cell + 23) % 24], '.') << pieces;
      const float place = 15 * (static_cast<float>(cell) + 0.5f) + ring.rotation;
      for (const Arc& gap : WorldGaps(above)) {
        EXPECT_GE(std::abs(AngleBetween(place - gap.Center())), (gap.Width() + 15) / 2) << pieces;
      }
    }
  }
}

TEST(PieceSet, CutsRunsIntoFewLargePieces) {
  const PieceSet normal({30, 45, 60, 75, 90}, 6), spikes({30, 45, 60}, 6);
  EXPECT_EQ(normal.Cut(7), (std::vector{4, 3}));
  EXPECT_EQ(normal.Cut(13), (std::vector{5, 4, 4}));
  EXPECT_EQ(normal.Cut(22), (std::vector{6, 6, 5, 5}));
  EXPECT_EQ(normal.Cut(1), (std::vector{1}));
  EXPECT_FALSE(normal.Fits(1));
  EXPECT_EQ(spikes.Cut(5), (std::vector{3, 2}));
  EXPECT_TRUE(normal.CanSplit(9, 3));
  EXPECT_FALSE(normal.CanSplit(5, 3));
}

// ---- special rings and pieces ----

TEST(FeatureRule, LimitsAFeaturePerLevel) {
  FeatureRule rule;
  const auto cap = [&](int most, int rings) {
    rule.maxPerLevel = most;
    return rule.Cap(rings);
  };
  EXPECT_EQ(cap(1, 25), 1);
  EXPECT_EQ(cap(1, 60), 2);
  EXPECT_EQ(cap(1, 10), 1);
  EXPECT_EQ(cap(0, 60), 0);
}

TEST(FeatureRule, ReadyMadeRingsRestyleNoPieces) {
  const FeatureRule glass{.kind = FeatureKind::Glass}, slim{.kind = FeatureKind::SlimNormal};
  const SegmentData piece{0, 45, SegmentType::Safe, ""};
  EXPECT_FALSE(glass.CanStyle(false, false));
  EXPECT_FALSE(glass.Restylable(piece));
  EXPECT_TRUE(slim.Restylable(piece));
}

TEST_F(MakerTest, SaysWhyALevelLacksAFeature) {
  const FeatureRule good{
      .kind = FeatureKind::SlimSpike, .chance = Curve::Linear(0, 1, 1, 1), .maxPerLevel = 25, .share = 1};
  const auto with = [&](const std::function<void(FeatureRule&, LevelRequest&)>& change) {
    FeatureRule rule = good;
    LevelRequest request = Request(25, 0.5f, 9);
    request.include = {FeatureKind::SlimSpike, FeatureKind::SlimSpike};
    change(rule, request);
    settings_.features = {rule};
    const LevelDataGenerator maker = Maker();
    return maker.FeatureSummary(maker.Generate(request), request);
  };
  const struct {
    std::function<void(FeatureRule&, LevelRequest&)> change;
    const char* summary;
  } cases[] = {
      {[](auto& rule, auto&) { rule.kind = FeatureKind::Glass; }, "SlimSpike 0 (No rule in the generator settings)"},
      {[](auto&, auto& request) { request.spikes = false; }, "SlimSpike 0 (Needs Spike: no red pieces to restyle)"},
      {[](auto& rule, auto& request) {
         rule.kind = FeatureKind::Glass;
         request.include = {FeatureKind::Glass};
       },
       "Glass 0 (No enabled variant)"},
      {[](auto& rule, auto&) { rule.maxPerLevel = 0; }, "SlimSpike 0 (maxPerLevel is 0)"},
      {[](auto& rule, auto&) { rule.chance = Curve::Linear(0, 0, 1, 0); },
       "SlimSpike 0 (Chance is 0 at every difficulty)"},
      {[](auto&, auto& request) { request.ringCount = 2; }, "SlimSpike 0 (Level too short: no ring can take it)"},
      {[](auto& rule, auto&) { rule.fromDifficulty = 0.754f; },
       "SlimSpike 0 (Starts at difficulty 0.75; this level's rings reach 0.5)"},
      {[](auto& rule, auto&) { rule.arcs = {5}; }, "SlimSpike 0 (No red pieces to restyle at this level's difficulty)"},
      {[](auto& rule, auto&) { rule.maxPerLevel = 1; }, "SlimSpike 1 (cap)"},
      {[](auto& rule, auto&) { rule.chance = Curve::Linear(0, 0.0001f, 1, 0.0001f); }, "SlimSpike 0 (chance)"},
  };
  for (const auto& [change, summary] : cases) EXPECT_EQ(with(change), summary);
}

TEST_F(MakerTest, PieceLengthsAreRoundedToExistingOnes) {
  settings_.pieceArcs = {{PieceKind::Normal, {50, 53, 100, 5}}, {PieceKind::Gap, {200}}};
  settings_.SnapArcs();
  EXPECT_EQ(settings_.pieceArcs[0].arcs, (std::vector{45, 60, 90, 15}));
  EXPECT_EQ(settings_.pieceArcs[1].arcs, (std::vector{180}));
}

TEST_F(MakerTest, PlacesFeaturesOnlyWhereAllowed) {
  FeatureRule unbreakable{.kind = FeatureKind::Unbreakable, .chance = Curve::Linear(0, 1, 1, 1)};
  unbreakable.maxPerLevel = 4;
  unbreakable.minRingsApart = 3;
  unbreakable.share = 0.1f;
  FeatureRule slim{.kind = FeatureKind::SlimSpike, .chance = Curve::Linear(0, 1, 1, 1)};
  slim.maxPerLevel = 25;
  slim.share = 1;
  settings_.features = {unbreakable, slim};
  LevelRequest request = Request(25, 0.5f, 9);
  request.include = {FeatureKind::Unbreakable, FeatureKind::SlimSpike};
  const LevelData level = Maker().Generate(request);
  int last = -10, found = 0;
  for (int i = 0; i < 25; ++i) {
    const RingData& ring = level.rings[static_cast<std::size_t>(i)];
    EXPECT_EQ(ring.indestructible, unbreakable.Has(ring));
    if (!unbreakable.Has(ring)) continue;
    EXPECT_GE(i - last, 3);
    EXPECT_FALSE(level.rings[static_cast<std::size_t>(i) - 1].fever)
        << "the ball arrives in fever and would break this ring";
    last = i;
    ++found;
  }
  EXPECT_EQ(found, 4);
  EXPECT_FALSE(unbreakable.Has(level.rings.back()));
  EXPECT_TRUE(
      std::any_of(level.rings.begin(), level.rings.end(), [&](const RingData& ring) { return slim.Has(ring); }));

  request.spikes = false;
  const LevelData mild = Maker().Generate(request);
  for (const RingData& ring : mild.rings) EXPECT_EQ(Count(ring, SegmentType::Fail), 0);
}

TEST_F(MakerTest, PlacesReadyMadeRingsOnlyWhereAllowed) {
  Templates().Add("Tough ring", [](GameObject& ring) { ring.Add<GamePlatformView>().IsDestructible = false; });
  Templates().Add("Deadly ring", [](GameObject& ring) {
    GameObject& blade = ring.AddChild("Blade");
    blade.SetTag(tags::Fail);
    blade.Add<engine::SphereCollider>();
    blade.SetActive(false);  // appears later during the run
  });
  FeatureRule rule{.kind = FeatureKind::Glass, .chance = Curve::Linear(0, 1, 1, 1), .maxPerLevel = 25};
  rule.minRingsApart = 2;
  rule.variants.resize(2);
  rule.variants[0].prefab = Template::Named("Tough ring");
  rule.variants[0].spacing = 20;
  rule.variants[1].prefab = Template::Named("Deadly ring");
  settings_.features = {rule};

  std::map<std::string, int> found, belowFever;
  LevelRequest request = Request(25, 0.5f);
  request.include = {FeatureKind::Glass};
  for (request.seed = 1; request.seed <= 20; ++request.seed) {
    request.spikes = request.seed <= 10;
    const std::vector<RingData> rings = Maker().Generate(request).rings;
    EXPECT_FALSE(rings.front().prefab || rings.back().prefab);
    for (std::size_t i = 1; i + 1 < rings.size(); ++i) {
      if (!rings[i].prefab) continue;
      EXPECT_FALSE(rings[i].fever || rings[i + 1].fever || rings[i + 1].prefab) << i;
      const std::string& name = rings[i].prefab.Name();
      EXPECT_EQ(rings[i].spacing, name == "Tough ring" ? 20 : 15);
      EXPECT_TRUE(request.spikes || name != "Deadly ring") << "without spikes, no ring may be deadly";
      ++found[name];
      if (rings[i - 1].fever) ++belowFever[name];
    }
  }
  EXPECT_GT(found["Tough ring"], 0);
  EXPECT_EQ(belowFever["Tough ring"], 0) << "the ball arrives in fever and would break this ring";
  EXPECT_GT(belowFever["Deadly ring"], 0);
}

}  // namespace
}  // namespace game
