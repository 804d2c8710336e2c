#include "SaveTest.h"
#include "game/save/CollectionsData.h"
#include "game/save/Estate.h"

namespace game {
namespace {
using engine::Preferences;

const std::string noIsland = R"({"attackTutorial":"core_1","currentTowerLevel":0})";
std::string Island(int level, int cash) {
  return R"({"attackTutorial":"DONE","currentTowerLevel":)" + std::to_string(level) +
         R"(,"currentTowerSegmentLevels":[2,1,0,0,0],"cashResource":{"amount":)" + std::to_string(cash) + "}}";
}
std::string World(const std::string& countries) {
  return R"({"checksum":"x","WorldV3State":{"localPlayer":{"countries":[)" + countries + "]}}}";
}

// A phone of the player. All phones share one cloud.
class EstateTest : public SaveTest {
 protected:
  void Own(const std::string& island, const std::string& world, float progress) {
    Preferences::Set("VM_PLAYER", island);
    Preferences::Set("Morvik_WorldV3_SaveFile", world);
    Preferences::Set("Morvik_WorldV3_CurrentCountryProgress", progress);
    Preferences::Set("Morvik_WorldV3_QuestIndex", 4);
  }
  // Exchanges the copies with the cloud, and starts the game again.
  void Visit() {
    SaveData::Load();
    SaveData::Collections().MergeWith(&cloud);
    SaveData::Commit(SaveData::Collections());
    cloud.ReadJson(SaveData::Collections().Json());
    SaveData::Unload();
    Estate::Settle();
  }
  void TakeNewPhone() {
    SaveData::Unload();
    std::filesystem::remove_all(Folder());
    Preferences::DeleteAll();
  }
  static std::string Owned() { return Preferences::GetText("VM_PLAYER"); }

  CollectionsData cloud;
};
}  // namespace

TEST_F(EstateTest, ANewPhoneGetsTheIslandAndTheCountries) {
  Own(Island(2, 500), World(R"("US","CA")"), 0.35f);
  Visit();
  TakeNewPhone();
  Own(noIsland, World(""), 0);
  Preferences::Set("VM_PLAYER_SNAPSHOT", noIsland);
  Visit();
  EXPECT_EQ(Owned(), Island(2, 500));
  EXPECT_FALSE(Preferences::Has("VM_PLAYER_SNAPSHOT")) << "the lessons would begin again";
  EXPECT_EQ(Preferences::GetText("Morvik_WorldV3_SaveFile"), World(R"("US","CA")"));
  EXPECT_EQ(Preferences::GetFloat("Morvik_WorldV3_CurrentCountryProgress"), 0.35f);
  EXPECT_EQ(Preferences::GetInt("Morvik_WorldV3_QuestIndex"), 4);
}

TEST_F(EstateTest, APhoneKeepsItsOwnIsland) {
  Own(Island(2, 500), World(""), 0);
  Visit();
  TakeNewPhone();
  Own(Island(1, 90), World(""), 0);
  Visit();
  EXPECT_EQ(Owned(), Island(1, 90));

  // The cloud still has the furthest island, for the next phone.
  TakeNewPhone();
  Visit();
  EXPECT_EQ(Owned(), Island(2, 500));
  now += 60;
  Own(Island(2, 40), World(""), 0);  // the player has built, and won a level
  Preferences::Set("Morvik_Last_Collected_Letter_Level", 30);
  Visit();
  TakeNewPhone();
  Visit();
  EXPECT_EQ(Owned(), Island(2, 40));
}

// Otherwise the phones would replace each other's copy, and restart the game, at each visit.
TEST_F(EstateTest, ACopyAloneIsNoNewsForOtherPhones) {
  Own(Island(2, 500), World(R"("US")"), 0);
  SaveData::Load();
  const CollectionsData none;
  EXPECT_FALSE(SaveData::Collections().Island.empty());
  EXPECT_TRUE(SaveData::Collections().ContentEquals(&none));

  const std::int64_t last = SaveData::Collections().LastUpdateTime();
  now += 60;
  Preferences::Set("VM_PLAYER", Island(2, 700));
  SaveData::FlushLocal(true);
  EXPECT_EQ(SaveData::Collections().LastUpdateTime(), last) << "the keys of this phone would count as the latest";
}

}  // namespace game
