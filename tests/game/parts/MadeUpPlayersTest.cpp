#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "base/Log.h"
#include "game/parts/namesandphotos/PicturesPool.h"
#include "game/parts/namesandphotos/PseudoPool.h"

namespace game {
using testing::AnyOf;
using testing::SizeIs;

TEST(PseudoPool, KeepsToTheRequestedLength) {
  const PseudoPool pool{.name = "names", ._strings = {"A", "Bo", "Zoë", "Anna"}};
  for (int i = 0; i < 20; ++i) {
    EXPECT_THAT(pool.GetRandomString(1, -1), AnyOf("Bo", "Zoë", "Anna"));
    EXPECT_EQ(pool.GetRandomString(2, 4), "Zoë");
  }
  const base::LogCapture log;
  EXPECT_EQ(pool.GetRandomString(5, 3), "");
  EXPECT_EQ(pool.GetRandomString(8, -1), "");
  EXPECT_TRUE(log.Has("Error string size asked with min:5 max:3 return empty"));
  EXPECT_TRUE(log.Has("No string selection found with min:8 max:-1 return empty"));
}

TEST(PseudoPool, GivesSeveralNamesWithoutDuplicatesIfPossible) {
  const PseudoPool pool{.name = "names", ._strings = {"Ann", "Bob", "Cleo"}};
  const std::vector<std::string> all = RandomizePseudo::GetRandomPseudos(&pool, 3, false);
  EXPECT_THAT(std::set(all.begin(), all.end()), SizeIs(3));

  const base::LogCapture log;
  EXPECT_THAT(RandomizePseudo::GetRandomPseudos(&pool, 5, true), SizeIs(5));
  EXPECT_EQ(log.text, "");
  EXPECT_THAT(RandomizePseudo::GetRandomPseudos(&pool, 5, false, 9, 9), SizeIs(5));
  EXPECT_THAT(RandomizePseudo::GetRandomPseudos(nullptr, 5, false), SizeIs(0));
  EXPECT_TRUE(log.Has("Info: Not enough element in names to have no duplicate"));
}

TEST(PseudoPool, DrawsFromSeveralPools) {
  const PseudoPool few{.name = "few", ._strings = {"A", "Bo"}}, more{.name = "more", ._strings = {"Zoë", "Anna"}};
  const std::vector<const PseudoPool*> both = {&few, &more};
  const std::vector<std::string> names = RandomizePseudo::GetRandomPseudos(both, 3, false, 1, -1);
  EXPECT_THAT(names, testing::UnorderedElementsAre("Bo", "Zoë", "Anna"));
  EXPECT_THAT(RandomizePseudo::GetRandomPseudos(both, 3, true, 0, 2), testing::ElementsAre("A", "A", "A"));
  EXPECT_EQ(RandomizePseudo::GetRandomPseudo(std::vector<const PseudoPool*>{&more}, 3, -1), "Anna");
  EXPECT_EQ(RandomizePseudo::GetRandomPseudo(std::vector<const PseudoPool*>{}, 1, -1), "");

  const base::LogCapture log;
  EXPECT_THAT(RandomizePseudo::GetRandomPseudos(both, 4, false, -1, -5), SizeIs(4));
  EXPECT_TRUE(log.Has("Error string size asked with min:-1 max:-5 set _maxCharacterCount to -1 (infini)"));
  EXPECT_TRUE(log.Has("Error _minCharacterCount can't be equal to -1 (infiny) set to 1"));
  EXPECT_TRUE(log.Has("Not enough element in _lists to have no duplicate"));
  EXPECT_THAT(RandomizePseudo::GetRandomPseudos(both, 2, true, 9, -1), testing::ElementsAre("", ""))
      << "no name has so many letters";
  EXPECT_TRUE(log.Has("No string selection found with min:9 max:-1 return empty"));
}

TEST(PicturesPool, EndsWithTheAnonymousPicture) {
  PicturesPool pool;
  pool._pictureAnonym = "nobody";
  EXPECT_EQ(pool.GetRandomPicture(), "nobody");
  pool._pictures = {"fox", "owl"};
  for (const char* expected : {"fox", "fox", "nobody"}) EXPECT_EQ(pool.GetRandomPicture(), expected);
  pool.ClearPick();
  EXPECT_EQ(pool.GetRandomPicture(), "fox");
}

}  // namespace game
