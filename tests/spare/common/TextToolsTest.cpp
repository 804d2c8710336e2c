// JSON files, compressed texts, and other helpers of the kits.
#include <fstream>

#include "base/Errors.h"
#include "base/Log.h"
#include "game/common/helpers/Collections.h"
#include "spare/common/CompressionUtils.h"
#include "spare/common/JsonHelper.h"
#include "spare/common/PackageStore.h"
#include "spare/common/Utility.h"
#include "spare/common/Vectors.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using packages::Release;
using testing::ElementsAre;

TEST(JsonHelper, StoresAndReadsListsInFiles) {
  const std::string path = testing::TempDir() + "list.json";
  // A file left by an earlier run would spoil the checks for a missing one. Loading a missing file
  // must give an empty value and must not create the file.
  std::remove(path.c_str());
  EXPECT_TRUE(JsonHelper::LoadArray<int>(path).empty());
  EXPECT_TRUE(JsonHelper::Load<packages::Plan>(path).name.empty());
  EXPECT_FALSE(std::ifstream(path));

  JsonHelper::SaveArray<int>(path, {3, 1, 2});
  EXPECT_THAT(JsonHelper::LoadArray<int>(path), ElementsAre(3, 1, 2));
  EXPECT_THAT(JsonHelper::FromJsonArray<std::string>(R"(["a", "b"])"), ElementsAre("a", "b"));
  // The list is wrapped in an object with the key array, although FromJsonArray also accepts a
  // bare list.
  EXPECT_EQ(JsonHelper::ToJsonArray<int>({7}), "{\n    \"array\": [\n        7\n    ]\n}");

  JsonHelper::Save(path, packages::Plan{"free"});
  EXPECT_EQ(JsonHelper::Load<packages::Plan>(path).name, "free");
  // The last argument appends to the file instead of replacing it, so two values stand one after
  // the other.
  JsonHelper::Save(path, packages::Plan{"free"}, true);
  EXPECT_THROW(JsonHelper::Load<packages::Plan>(path), FormatError) << "a file with two values must be refused";
  EXPECT_THROW(JsonHelper::Save("/no such folder/file", 1), std::exception);
}

TEST(CompressionUtils, UncompressReturnsTheCompressedText) {
  std::string noise, ring;
  // The fixed seed gives the same noise in every run, so a failure can be repeated.
  Random random(1);
  for (int i = 0; i < 20000; ++i) noise += static_cast<char>(random.Below(256));
  for (int i = 0; i < 3000; ++i) ring += "ring " + std::to_string(i % 7);
  // Noise hardly gets shorter, the repeated words do, and the last text repeats its first 300
  // bytes at a distance of 8190. The empty text and letters of several bytes must survive as well.
  for (const std::string& text : {std::string(), std::string("a"), std::string("Füße, Füße, 球"), noise, ring,
                                  std::string(1000, 'x'), noise.substr(0, 8190) + noise.substr(0, 300)}) {
    EXPECT_EQ(CompressionUtils::Uncompress(CompressionUtils::Compress(text)), text);
  }
  // The text has 3000 times 6 bytes, so fewer than 900 may be left of its 18000.
  EXPECT_LT(CompressionUtils::Compress(ring).size(), ring.size() / 20);
}

TEST(CompressionUtils, UncompressReadsTheFormatAndRefusesDamagedData) {
  // The bytes are written out because a round trip would not notice if both directions changed the
  // format together.
  EXPECT_EQ(CompressionUtils::Uncompress({2, 'a', 'b', 'c', 0x20, 2, 0xE0, 1, 0}), "abcabc" + std::string(10, 'c'));
  for (const std::vector<std::uint8_t>& damaged :
       {std::vector<std::uint8_t>{5, 'a'}, {0, 'a', 0x20}, {0, 'a', 0x20, 1}, {0xE0}}) {
    EXPECT_THROW(CompressionUtils::Uncompress(damaged), InvalidData);
  }
}

TEST(PackageStore, ReadsReleases) {
  Release release;
  const LogCapture log;
  ASSERT_TRUE(base::FromJson(R"({"id": 5000000000, "draft": true, "name": null, "author": {"login": "ann"}, "assets": [
      {"name": "notes.txt", "label": null}, {"name": "kit.enginepackage", "uploader": {"login": "bob"}}]})",
                             release));
  EXPECT_EQ(release.name, "");
  // The number does not fit into 32 bits, so the id needs a wider type.
  EXPECT_EQ(release.id, 5000000000);
  EXPECT_EQ(release.author.login, "ann");
  // The package is the second asset, so the first one must be passed over. The pointer is used
  // below, so the test stops here if it is null.
  ASSERT_TRUE(release.GetOstraPackage());
  EXPECT_EQ(release.GetOstraPackage()->uploader.login, "bob");
  EXPECT_FALSE(Release().GetOstraPackage());
  EXPECT_EQ((packages::ListContainer{{"a", "b"}}.ToString()), "[a, b]");
  EXPECT_EQ((packages::ListContainer{{"", "b"}}.ToString()), "[, b]");
  EXPECT_EQ(packages::ListContainer().ToString(), "[]");
}

TEST(PackageStore, RecordsHaveAllTheirFields) {
  EXPECT_EQ(base::UnlistedFields(packages::User()), "");
  EXPECT_EQ(base::UnlistedFields(packages::Content()), "");
  EXPECT_EQ(base::UnlistedFields(packages::Asset()), "");
  EXPECT_EQ(base::UnlistedFields(Release()), "");
}

TEST(Utility, FindsTheLayersOfAMask) {
  // The highest layer of the mask wins, and an empty mask gives -1.
  EXPECT_EQ(GetSelectedLayer(1 << 3 | 1 << 8), 8);
  EXPECT_EQ(GetSelectedLayer(0), -1);
  EXPECT_EQ(GetSelectedLayer(-1), 31);
  // The layer wraps around at 32, so 35 means layer 3.
  EXPECT_TRUE(IsInMask(35, 1 << 3));
  EXPECT_FALSE(IsInMask(2, 1 << 3));
}

TEST(Utility, ReturnsTheTextAfterTheLastSeparator) {
  const struct {
    // When the separator is missing, its index counts as -1 and its length is still added: for
    // "abc" and "--" the result begins at -1 + 2 = 1, which gives "bc". A start past the end gives
    // an empty text. Lengths are counted in characters and not in bytes, as the cases with umlauts
    // show.
    const char *text, *separator, *after;
  } cases[] = {{"a/b/c", "/", "c"}, {"abc", "/", "abc"}, {"abc", "--", "bc"}, {"a", "----", ""},
               {"a/", "/", ""},     {"öäü", "é", "öäü"}, {"öäü", "--", "äü"}};
  for (const auto& test : cases) EXPECT_EQ(SubstringAfterLastIndexOf(test.text, test.separator), test.after);
}

TEST(Utility, DividesANumberIntoChunks) {
  // The results are the ends of the chunks, rounded down: 11 in 4 parts gives 2.75, 5.5, 8.25 and
  // 11, so 2, 5, 8 and 11. The last end is the number itself.
  EXPECT_THAT(Utility::GetEqualChunks(10, 3), ElementsAre(3, 6, 10));
  EXPECT_THAT(Utility::GetEqualChunks(11, 4), ElementsAre(2, 5, 8, 11))
      << "all chunks must have nearly the same length";
  EXPECT_THROW(Utility::GetEqualChunks(10, 0), ArgumentRangeError);
  for (int i = 0; i < 50; ++i) {
    const std::vector<int> ends = Utility::GetRandomChunksFOrLoop(20, 4);
    EXPECT_TRUE(std::ranges::is_sorted(ends));
    EXPECT_EQ(ends.back(), 20);
    EXPECT_GT(ends.front(), 0);
  }
  // With fewer items than chunks some chunks are empty, and the ends are spread evenly: 0.5, 1,
  // 1.5 and 2, rounded down.
  EXPECT_THAT(Utility::GetRandomChunksFOrLoop(2, 4), ElementsAre(0, 1, 1, 2));
}

TEST(Utility, ShufflesAlikeForTheSameSeed) {
  std::vector<int> one{1, 2, 3, 4, 5, 6, 7, 8}, same = one;
  // The array is shuffled in place and also returned, so the next check can look at the same
  // vector for lost or doubled numbers.
  EXPECT_EQ(Utility::ShuffleArray(one, 4), Utility::ShuffleArray(same, 4));
  EXPECT_THAT(one, testing::UnorderedElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
}

TEST(Vectors, RandomValuesLieInTheirRange) {
  Random generator(3);
  for (int i = 0; i < 100; ++i) {
    // The upper end of a whole range is excluded, so 4 must not come up.
    EXPECT_THAT(RandomBetween(WholeRange{2, 4}), testing::AnyOf(2, 3));
    EXPECT_NEAR(RandomBetween(Vec2{2, 4}, generator), 3, 1);
    // The old x of 9 is replaced and not shifted, or the result would lie between 7 and 11.
    EXPECT_NEAR(RandomizeX({9, 1, 1}, 2).x, 0, 2);
  }
  // An empty component keeps its old value, here the red of white.
  EXPECT_EQ(With(Color::White, {}, 0.5f), (Color{1, 0.5f, 1, 1}));
  EXPECT_EQ(NearestPointOnAxis({0, 2, 0}, {1, 3, 0}), (Vec3{0, 3, 0}));
  // The product of axis and point is 2 * 3 = 6, and 6 times the axis of length 2 gives 12. With a
  // normalized axis it is 3.
  EXPECT_EQ(NearestPointOnAxis({0, 2, 0}, {1, 3, 0}, true), (Vec3{0, 12, 0}))
      << "an axis that counts as normalized must not be normalized";
}

TEST(Vectors, LerpIsClampedAndMapIsNot) {
  EXPECT_EQ(Lerp({10, 20}, 0.25f), 12.5f);
  EXPECT_EQ(Lerp({10, 20}, 3), 20);
  EXPECT_EQ(InverseLerp({10, 20}, 12.5f), 0.25f);
  EXPECT_EQ(InverseLerp({10, 20}, 0), 0);
  // A range without length would divide by zero, so the result is fixed at 0.
  EXPECT_EQ(InverseLerp({10, 10}, 15), 0);
  // The target range may run downwards: 15 is halfway, and halfway from 2 to 0 is 1.
  EXPECT_EQ(Map(15, 10, 20, 2, 0), 1);
  EXPECT_EQ(Map(30, 10, 20, 0, 2), 4) << "Map must not clamp its result";
}

TEST(Vectors, FindTheNearestPointOnALine) {
  EXPECT_EQ(NearestPointOnLine({0, 5, 0}, {3, 7, 4}), (Vec3{0, 7, 0}));
  // The line runs through the third argument. The length and sign of the direction do not matter,
  // so z still reaches 4.
  EXPECT_EQ(NearestPointOnLine({0, 0, -2}, {3, 7, 4}, {1, 1, 1}), (Vec3{1, 1, 4}));
  // A direction of zero length gives no line, so the point it starts from is returned.
  EXPECT_EQ(NearestPointOnLine({}, {3, 7, 4}, {1, 1, 1}), (Vec3{1, 1, 1}));
  // The height is ignored, so just 3 and 4 count, which gives 5.
  EXPECT_EQ(DistanceFlat({3, 7, 4}, {0, -7, 0}), 5);
}

}  // namespace
}  // namespace game
