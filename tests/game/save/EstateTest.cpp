#include "SaveTest.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/islandandcountries/Estate.h"
#include "game/save/merging/CloudReconcile.h"
#include "game/save/sections/CollectionsData.h"
#include "sdk/core/Compression.h"
#include "sdk/core/Crypto.h"
#include "sdk/identity/IdentityService.h"

namespace game {
namespace {
using engine::Preferences;

const std::string noIsland = R"({"attackTutorial":"core_1","currentTowerLevel":0})";
std::string Island(int level, int cash) {
  return R"({"attackTutorial":"DONE","currentTowerLevel":)" + std::to_string(level) +
         R"(,"currentTowerSegmentLevels":[2,1,0,0,0],"cashResource":{"amount":)" + std::to_string(cash) + "}}";
}
// `known`: all countries that the player has ever won. `owned`: those that no rival has taken since.
std::string World(const std::string& known, const std::string& owned) {
  return R"({"checksum":"x","WorldV3State":{"localPlayer":{"countries":[)" + owned + R"(]},"countryUpgradeStates":[)" +
         known + "]}}";
}
const std::string us = R"({"country":"US"})", usAndCanada = us + R"(,{"country":"CA"})";

// A phone of the player. All phones share one cloud.
class EstateTest : public SaveTest {
 protected:
  static void Own(const std::string& island, const std::string& world) {
    Preferences::Set("VM_PLAYER", island);
    Preferences::Set("Morvik_WorldV3_SaveFile", world);
  }
  // Opens the world map, and fills the first country.
  static void Fill(float share) {
    Own("", World("", ""));
    Preferences::Set("Morvik_WorldV3_CurrentCountryProgress", share);
  }
  static float Filled() { return Preferences::GetFloat("Morvik_WorldV3_CurrentCountryProgress"); }
  // Starts the game, exchanges the save with the cloud, plays `run`, and puts the phone away. Returns true if the
  // running game had to restart.
  bool Visit(const std::function<void()>& run = [] {}) {
    Start();
    const auto restored = CloudReconcile::Restore(SaveData::Collections(), &cloud, !cloud.IsEmpty(), false, false);
    if (restored.LocalChanged) Start();
    run();
    SaveData::FlushLocal(true);
    const auto upload = CloudReconcile::MergeForUpload(SaveData::Collections(), &cloud, !cloud.IsEmpty());
    if (upload) cloud.ReadJson(upload->Json());
    uploads += upload != nullptr;
    return restored.LocalChanged;
  }
  static void Start() {
    SaveData::Load();
    Estate::Settle();
  }
  static void TakeNewPhone() {
    SaveData::Unload();
    std::filesystem::remove_all(Folder());
    std::filesystem::remove(Earlier());
    Preferences::DeleteAll();
  }
  static std::string Earlier() { return Files::PlayerFolder() + "/WorldMap.json"; }
  static std::string Owned() { return Preferences::GetText("VM_PLAYER"); }
  static std::string OwnedWorld() { return Preferences::GetText("Morvik_WorldV3_SaveFile"); }

  CollectionsData cloud;
  int uploads = 0;
};
}  // namespace

TEST_F(EstateTest, ANewPhoneGetsTheIslandAndTheCountries) {
  Own(Island(2, 500), World(usAndCanada, R"("US","CA")"));
  Preferences::Set("Morvik_WorldV3_CurrentCountryProgress", 0.35f);
  Preferences::Set("Morvik_WorldV3_QuestIndex", 4);
  Preferences::Set("VM_OWED_ROUND", "steal");
  Visit();
  TakeNewPhone();
  Own(noIsland, World("", ""));
  Preferences::Set("VM_PLAYER_SNAPSHOT", noIsland);
  Preferences::Set("VM_OWED_ROUND", "fall");
  EXPECT_TRUE(Visit()) << "the running game would go on without them";
  EXPECT_EQ(Owned(), Island(2, 500));
  EXPECT_FALSE(Preferences::Has("VM_PLAYER_SNAPSHOT")) << "the lessons would begin again";
  EXPECT_EQ(Preferences::GetText("VM_OWED_ROUND"), "steal");
  EXPECT_EQ(OwnedWorld(), World(usAndCanada, R"("US","CA")"));
  EXPECT_EQ(Preferences::GetFloat("Morvik_WorldV3_CurrentCountryProgress"), 0.35f);
  EXPECT_EQ(Preferences::GetInt("Morvik_WorldV3_QuestIndex"), 4);
}

TEST_F(EstateTest, APhoneKeepsItsOwnIsland) {
  Own(Island(2, 500), "");
  Visit();
  TakeNewPhone();
  Own(Island(1, 90), "");
  Visit();
  EXPECT_EQ(Owned(), Island(1, 90));

  // The cloud still has the furthest island, for the next phone. If two are equal, the later one counts.
  TakeNewPhone();
  Visit();
  EXPECT_EQ(Owned(), Island(2, 500));
  now -= 300;  // the clock was ahead
  Visit([] { Own(Island(2, 40), ""); });
  TakeNewPhone();
  Visit();
  EXPECT_EQ(Owned(), Island(2, 40));
}

// The old phone was played after its backup. The new phone has another installation id, a phone that was reset the
// same.
TEST_F(EstateTest, APhoneSetUpFromABackupGetsWhatHappenedSince) {
  for (const auto& [id, playsFirst] : {std::pair("old", false), {"new", false}, {"new", true}}) {
    cloud = {};
    TakeNewPhone();
    Preferences::Set(sdk::IdentityService::InstallationKey, "old");
    Own(Island(2, 500), World(us, ""));
    Visit();
    std::map<std::string, std::string> backup;
    for (const std::string& key : Preferences::Keys()) backup[key] = Preferences::GetText(key);
    now += 60;
    Visit([] { Own(Island(2, 9000), World(usAndCanada, "")); });

    TakeNewPhone();
    for (const auto& [key, text] : backup) Preferences::Set(key, text);
    Preferences::Set(sdk::IdentityService::InstallationKey, id);
    now += 60;
    if (playsFirst) Own(Island(2, 400), World(us + R"(,{"country":"MX"})", ""));
    EXPECT_EQ(Visit(), !playsFirst) << "the player would play on with the old state";
    EXPECT_EQ(Owned(), playsFirst ? Island(2, 400) : Island(2, 9000));
    EXPECT_THAT(OwnedWorld(), testing::HasSubstr(playsFirst ? "MX" : "CA"));
    Visit([] { Own(Island(2, 300), World(us, "")); });
    EXPECT_FALSE(Visit());
    EXPECT_EQ(Owned(), Island(2, 300));
  }
}

TEST_F(EstateTest, CountriesThatRivalsHaveTakenDoNotReturn) {
  Own("", World(us, R"("US")"));
  Visit();
  Visit([] { Own("", World(us, "")); });
  Visit();
  EXPECT_EQ(OwnedWorld(), World(us, ""));
  TakeNewPhone();
  Visit();
  EXPECT_EQ(OwnedWorld(), World(us, ""));
}

// A phone without a won country takes over a first country that is filled further, also if its last win still waits for
// the player to come home.
TEST_F(EstateTest, TheFirstCountryCountsWhileItFills) {
  Fill(0.6f);
  Visit([] { Preferences::Set("Morvik_WorldV3_IsWinWaiting", 1); });
  for (const float own : {0.0f, 0.2f, 0.6f, 0.7f}) {
    TakeNewPhone();
    Fill(own);
    Visit();
    Start();
    EXPECT_EQ(Filled(), std::max(own, 0.6f));
    EXPECT_EQ(Preferences::GetInt("Morvik_WorldV3_IsWinWaiting"), own < 0.7f);
  }
}

// Rivals take countries, and the player fills them again. So a later country may be less filled, and yet be further.
TEST_F(EstateTest, OfTheSameCountriesTheLatestCopyCounts) {
  Own("", World(us, ""));
  for (const float filled : {0.9f, 0.0f}) {
    Visit([&] { Preferences::Set("Morvik_WorldV3_CurrentCountryProgress", filled); });
  }
  TakeNewPhone();
  Fill(0.8f);
  Visit();
  Start();
  EXPECT_EQ(OwnedWorld(), World(us, ""));
  EXPECT_EQ(Filled(), 0);
}

// A player may play nothing but the island. Two phones in turn must not restart the game at each visit, and a visit
// without any change uploads nothing.
TEST_F(EstateTest, ACopyIsUploadedAndIsNoNewsForOtherPhones) {
  Visit([] { Preferences::Set(PlayerPrefsKeys::LETTERS, 2); });
  Visit([] { Own(Island(2, 500), ""); });
  now += 60;
  Visit([] { Own(Island(2, 600), ""); });
  EXPECT_EQ(uploads, 3);
  EXPECT_LT(SaveData::Collections().LastUpdateTime(), now) << "the keys of this phone would count as the latest";
  Visit();
  EXPECT_EQ(uploads, 3);

  TakeNewPhone();
  Own(Island(1, 90), "");
  Preferences::Set(PlayerPrefsKeys::LETTERS, 2);
  EXPECT_FALSE(CloudReconcile::HasNews(SaveData::Collections(), &cloud));
  EXPECT_FALSE(Visit());
  EXPECT_FALSE(Visit([] { Own(Island(1, 80), ""); }));
  EXPECT_EQ(uploads, 3);
}

TEST_F(EstateTest, ADamagedCopyChangesNothing) {
  const auto pack = [](const std::string& json) {
    return sdk::Crypto::ToBase64(sdk::Compress(sdk::CompressionAlgo::GZip, json));
  };
  Own(Island(2, 500), "");
  Visit();
  const std::string whole = cloud.Island;
  for (const std::string& damaged :
       {std::string("?"), whole.substr(0, whole.size() / 2), pack("[]"), pack(R"({"time":900000000000000000})"),
        pack(R"({"texts":{"VM_PLAYER":"{\"attackTut"}})"), pack(std::string(5'000'000, ' '))}) {
    EXPECT_EQ(Estate::Further(damaged, whole), whole);
    EXPECT_EQ(Estate::Further(whole, damaged), whole);
    Own(noIsland, "");
    Preferences::Set(Estate::IslandCopy, damaged);
    Estate::Settle();
    EXPECT_EQ(Owned(), noIsland) << damaged.substr(0, 40);
  }
  // A copy cannot change what belongs to other parts of the game.
  Preferences::Set(Estate::IslandCopy,
                   pack(R"({"texts":{"VM_PLAYER":"{\"attackTutorial\":\"DONE\"}"},"numbers":{"currency":9}})"));
  Estate::Settle();
  EXPECT_NE(Owned(), noIsland);
  EXPECT_FALSE(Preferences::Has("currency"));
}

TEST_F(EstateTest, WhatThePlayerHasBoughtOnTheNewPhoneIsAdded) {
  Own(Island(2, 500), "");
  Visit();
  TakeNewPhone();
  Own(R"({"attackTutorial":"core_1","cashResource":{"amount":6000},"energyResource":{"amount":4550}})", "");
  Visit();
  EXPECT_THAT(Owned(), testing::HasSubstr(R"("cashResource":{"amount":5500,"visibleAmount":5500})"));
  EXPECT_THAT(Owned(), testing::HasSubstr(R"("energyResource":{"amount":4500,"visibleAmount":4500})"));
}

// Earlier releases stored the world map in a file, which the game has not read yet when the copy arrives.
TEST_F(EstateTest, APhoneKeepsTheCountriesOfAnEarlierRelease) {
  Own("", World(us, R"("US")"));
  Visit();
  TakeNewPhone();
  Files::Write(Earlier(), World(usAndCanada, ""));
  Visit();
  EXPECT_FALSE(Preferences::Has("Morvik_WorldV3_SaveFile"));
  std::filesystem::remove(Earlier());
}

}  // namespace game
