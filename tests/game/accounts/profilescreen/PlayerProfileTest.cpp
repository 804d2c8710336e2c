#include <gtest/gtest.h>

#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Photo.h"
#include "game/accounts/profilescreen/PlayerProfileStats.h"
#include "game/home/leagues/League.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/parts/namesandphotos/PlayerProfileData.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"

namespace game {
namespace {

struct PlayerProfileTest : testing::Test {
  PlayerProfileTest() {
    Device::Pretend("en", true);
    Files::SetPlayerFolder(testing::TempDir() + "profile");
    Preferences::DeleteAll();
    PlayerProfileData::Changed = {};
    PlayerProfileData::Changed.Add([this] { ++changes; });
  }
  ~PlayerProfileTest() override { PlayerProfileData::Changed = {}; }
  int changes = 0;
};

TEST_F(PlayerProfileTest, ANameIsTrimmedAndShortened) {
  EXPECT_EQ(PlayerProfileData::Name(), "You");
  const struct {
    const char *written, *kept;
  } cases[] = {
      {"  Mia ", "Mia"},
      {" ", "You"},
      {"", "You"},
      {"　まり　", "まり"},
      {" abcdefghijklmnopqrst ", "abcdefghijklmnop"},
      {"abcdefghijklmno pq", "abcdefghijklmno"},
      {"ボールボールボールボールボールボール", "ボールボールボールボールボールボ"},
      {"abcdefghijklmno🦊", "abcdefghijklmno"},  // a character is never cut in half
      {"abcdefghijklmn🦊", "abcdefghijklmn🦊"},
  };
  for (const auto& [written, kept] : cases) {
    changes = 0;
    PlayerProfileData::SetName(written);
    EXPECT_EQ(PlayerProfileData::Name(), kept);
    EXPECT_EQ(changes, 1);
  }
}

// A sister signs out, and gives her phone to her brother.
TEST_F(PlayerProfileTest, ANewNameAfterASignOutIsAnotherPersons) {
  PlayerProfileData::SetName("Mia");
  DevicePlayers::SetCurrent({.login = "mia", .account = "7", .signIn = DevicePlayer::SignIn::SignedOut});
  PlayerProfileData::SetName("Mia");
  EXPECT_EQ(DevicePlayers::Current().account, "7");
  CurrentPlayer::Choose(ProgressPlan::Keep, "7");  // she signs in again, and the server is slow
  PlayerProfileData::SetName("Mia Maria");
  EXPECT_EQ(DevicePlayers::Current().account, "7");
  CurrentPlayer::ForgetChoice();
  PlayerProfileData::SetName("Ben");
  EXPECT_TRUE(DevicePlayers::Current().HasNoAccount());
}

TEST_F(PlayerProfileTest, TheDefaultNameIsStoredUntranslated) {
  Device::Pretend("de", true);
  PlayerProfileData::SetName("Du");
  EXPECT_EQ(PlayerProfileData::Name(), "Du");
  EXPECT_EQ(Preferences::GetText(PlayerProfileData::NameKey), "You");
}

TEST_F(PlayerProfileTest, APictureIsStoredUntilItIsCleared) {
  EXPECT_EQ(PlayerProfileData::GetPicture(), "");
  const std::optional<Photo> photo = Photo::Read(Files::ReadAsset("avatars/panda.png"));
  ASSERT_TRUE(photo);
  PlayerProfileData::SetPicture(*photo);
  EXPECT_TRUE(PlayerProfileData::HasPicture());
  EXPECT_NE(PlayerProfileData::GetPicture(), "");
  const std::string stored = Preferences::GetText(PlayerProfileData::PictureKey);
  EXPECT_TRUE(stored.starts_with("iVBORw0KGgo")) << "a PNG";

  Preferences::Set(PlayerProfileData::PictureKey, std::string("no picture"));
  EXPECT_EQ(PlayerProfileData::GetPicture(), "");
  EXPECT_TRUE(PlayerProfileData::HasPicture()) << "a text that is not a picture must stay stored";
  Preferences::Set(PlayerProfileData::PictureKey, stored);
  EXPECT_NE(PlayerProfileData::GetPicture(), "");

  PlayerProfileData::ClearPicture();
  EXPECT_FALSE(PlayerProfileData::HasPicture());
  EXPECT_EQ(PlayerProfileData::GetPicture(), "");
  EXPECT_EQ(changes, 2);
}

TEST_F(PlayerProfileTest, AnInvalidLeagueIndexIsClamped) {
  const std::vector<League>& leagues = LeagueLadder::Get().leagues;
  Preferences::Set(LeaguesManager::CurrentLeagueKey, 99);
  EXPECT_EQ(&PlayerProfileStats::CurrentLeague(), &leagues.back());
  Preferences::Set(LeaguesManager::CurrentLeagueKey, -3);
  EXPECT_EQ(&PlayerProfileStats::CurrentLeague(), &leagues.front());
}

TEST_F(PlayerProfileTest, AnUntranslatedLeagueKeepsItsName) {
  League league;
  league.leagueName = "Titan";
  EXPECT_EQ(league.NameInWords(), "TITAN LEAGUE");
  Device::Pretend("de", true);
  EXPECT_EQ(league.NameInWords(), "TITANLIGA");
}

}  // namespace
}  // namespace game
