// The rules of the world map, without graphics.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Text.h"
#include "base/Time.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/parts/analytics/Analytics.h"
#include "game/save/CurrencyManager.h"
#include "game/world/ServiceLocator.h"
#include "game/world/map/WorldV3Outlines.h"
#include "game/world/map/WorldV3PlayerProfilePictureController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/rules/WorldV3BoundsModel.h"
#include "game/world/rules/WorldV3ContinentSegmentationController.h"
#include "game/world/rules/WorldV3EconomyController.h"
#include "game/world/rules/WorldV3PersistenceController.h"
#include "game/world/rules/WorldV3SaveFile.h"
#include "game/world/rules/WorldV3UsaStatesAsCountriesController.h"
#include "tests/game/parts/AnalyticsEvents.h"

namespace game {
namespace {

const WorldV3CountryModel& Land(const char* code) { return *WorldV3Atlas::Find(code); }

class World : public testing::Test {
 protected:
  World() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "world");
    Preferences::DeleteAll();
    Date::Pretend(now_);
    Begin();
    WorldV3SaveFile::Delete("WorldV3State");
  }
  ~World() override { Loop::Quit(); }

  void Begin() {
    PlayerTurn::Next();
    GameObject& object = Scenes::Active().AddObject("World");
    simulation_ = object.Add<WorldV3SimulationController>();
    continents_ = object.Add<WorldV3ContinentSegmentationController>();
    economy_ = object.Add<WorldV3EconomyController>();
    states_ = object.Add<WorldV3UsaStatesAsCountriesController>();
    simulation_->nicknames = {"rivals", {"Ann", "Ben", "Cleo"}};
    Loop::RunFrame(0.01);
  }
  void BeginAgain() {
    simulation_->Object().Destroy();
    Loop::RunFrame(0.01);
    Begin();
    states_->SetActivated(Config<WorldV3Config>().isUsaDividedInStates);
    simulation_->Load();
  }
  void Create(const char* start) {
    WorldV3PersistenceController().SetCurrentCountryCode(start);
    simulation_->Create(Land(start));
  }
  void Take(const char* code) { simulation_->SetCountryOwner(Land(code), &simulation_->ChangeState().localPlayer); }
  void Pass(double hours) { Date::Pretend(now_ = now_.AddSeconds(hours * 3600)); }
  int Logged(WorldV3AttackLogEntryTypes type) const {
    int count = 0;
    for (const auto& entry : simulation_->StateModel().attackLogPendingEntries) count += entry.type == type;
    return count;
  }

  Date now_ = Date::Parse("2026-03-01 10:00:00");
  Ref<WorldV3SimulationController> simulation_;
  Ref<WorldV3ContinentSegmentationController> continents_;
  Ref<WorldV3EconomyController> economy_;
  Ref<WorldV3UsaStatesAsCountriesController> states_;
};

TEST_F(World, EachCountryIsConnectedToAllOthersAndHasAContinent) {
  for (const bool inStates : {false, true}) {
    const ConfigOverride<WorldV3Config> usa({.isUsaDividedInStates = inStates});
    std::set<const WorldV3CountryModel*> reached = {&Land("FR")};
    std::vector<const WorldV3CountryModel*> next = {&Land("FR")};
    while (!next.empty()) {
      const WorldV3CountryModel& country = *next.back();
      next.pop_back();
      for (const WorldV3NearestCountryModel& near : country.nearestCountries) {
        if (near.countryModel->IsActive() && reached.insert(near.countryModel).second)
          next.push_back(near.countryModel);
      }
    }
    for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
      EXPECT_TRUE(reached.contains(country)) << "no other country lists " << country->code << " as a neighbour";
      EXPECT_TRUE(country->Continent) << country->code;
    }
  }
}

TEST_F(World, EachCountryHasAnOutlineAFlagAndAName) {
  const std::string texts = engine::Files::ReadAsset("texts/Localization.csv");
  for (const WorldV3CountryModel* country : WorldV3Atlas::Countries()) {
    EXPECT_TRUE(WorldV3Outlines::Of(WorldV3Outlines::Detail::Near).Find(*country))
        << "outlines.json lacks " << country->code;
    EXPECT_FALSE(engine::Files::ReadAsset(country->Flag() + ".png").empty()) << country->code;
    EXPECT_NE(texts.find("\nCOUNTRY_" + country->code + ","), std::string::npos) << "a text for " << country->code;
  }
}

TEST_F(World, OffersNearbyCountries) {
  const auto notFrance = [](const WorldV3CountryModel& country) { return country.code != "FR"; };
  const WorldV3Countries offered = GetPickableCountries(Land("fr"), notFrance);
  EXPECT_EQ(offered.size(), 10u);
  const std::set<std::string> far = {"PT", "PL"};
  const auto isFar = [&far](const WorldV3CountryModel& country) { return far.contains(country.code); };
  EXPECT_EQ(GetPickableCountries(Land("BE"), isFar).size(), 2u);  // searches further away

  WorldV3CountryModel atlantis;
  atlantis.nearestCountries = {{&Land("PT"), 3}, {&Land("ES"), 1}, {&Land("IE"), 2}, {&Land("PT"), 0.5f}};
  EXPECT_EQ(GetPickableCountries(atlantis, notFrance), (WorldV3Countries{&Land("PT"), &Land("ES"), &Land("IE")}));

  const WorldV3Countries besideAState = WorldV3PlayerModel().GetPickableCountries(Land("US-CA"), false, false);
  EXPECT_FALSE(besideAState.empty());
  EXPECT_TRUE(std::ranges::all_of(besideAState, &WorldV3CountryModel::IsActive))
      << "the whole USA must not be offered beside its states";
}

TEST_F(World, OffersTheNearestCountriesAndTinyOnesLast) {
  Create("US");
  Take("US");
  std::string codes;
  for (const WorldV3CountryModel* country : simulation_->GetPickableCountries(false, true))
    codes += country->code + " ";
  EXPECT_EQ(codes, "MX CA GL PM BM ");
}

TEST_F(World, TheUsaIsEitherOneCountryOrItsStates) {
  Create("CA");
  Take("CA");
  Take("US");
  simulation_->Save();
  WorldV3PersistenceController stored;
  stored.SetCurrentCountryCode("US");
  stored.SetAccurateRegionName("New York");
  const auto divided = std::make_unique<ConfigOverride<WorldV3Config>>(WorldV3Config{.isUsaDividedInStates = true});
  BeginAgain();
  EXPECT_EQ(stored.CurrentCountryCode(), "US-NY");
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), 51u);
  EXPECT_FALSE(simulation_->LocalPlayer().Owns(&Land("US")));
  WorldV3PlayerModel ann;
  ann.playerName = "Ann";
  stored.SetCurrentStealingFromOpponent(&ann);  // the former owner of the player's state
  Loop::RunFrame(0.01);
  {
    const ConfigOverride<WorldV3Config> whole({.isUsaDividedInStates = false});
    BeginAgain();
    EXPECT_EQ(simulation_->LocalPlayer().countries.size(), 2u);
    EXPECT_TRUE(simulation_->LocalPlayer().Owns(&Land("US")));
    EXPECT_EQ(stored.CurrentCountryCode(), "MX");  // an owned country is not filled again
    EXPECT_FALSE(simulation_->GetCountryOwner(Land("MX")));
    EXPECT_FALSE(stored.CurrentStealingFromOpponent());  // MX has no owner
  }
}

TEST_F(World, TheRivalWithTheFewestStatesGetsTheUsa) {
  Create("FR");
  for (const int count : {5, 3}) {
    simulation_->ChangeState().attackPools.push_back({{WorldV3PlayerModel()}});
    WorldV3PlayerModel& rival = *simulation_->AllOpponents().back();
    rival.playerName = std::to_string(count);
    for (const WorldV3CountryModel* country : WorldV3Atlas::Countries()) {
      if (country->IsUsaState() && !simulation_->GetCountryOwner(*country) && std::ssize(rival.countries) < count) {
        simulation_->SetCountryOwner(*country, &rival);
      }
    }
  }
  WorldV3PersistenceController stored;
  stored.SetCurrentCountryCode("US-NY");
  simulation_->Save();
  Loop::RunFrame(0.01);
  BeginAgain();
  EXPECT_TRUE(simulation_->AllOpponents()[0]->countries.empty());
  ASSERT_EQ(simulation_->AllOpponents()[1]->countries.size(), 1u);
  EXPECT_EQ(simulation_->AllOpponents()[1]->countries[0]->code, "US");
  ASSERT_TRUE(stored.CurrentStealingFromOpponent());  // the player is filling this country
  EXPECT_EQ(stored.CurrentStealingFromOpponent()->playerName, "3");
}

TEST_F(World, AUsStateIsFoundByTheNameOfTheRegion) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.isUsaDividedInStates = true});
  const std::pair<const char*, const char*> regions[] = {
      {"", "US-CA"}, {"new  york", "US-NY"}, {"Bavaria", "US-CA"}, {"connecticut", "US-MA"}};
  for (const auto& [name, code] : regions) {
    WorldV3PersistenceController().SetAccurateRegionName(name);
    EXPECT_EQ(states_->GetUserStateOrFallback()->code, code) << name;
  }
  EXPECT_EQ(LettersOf("Türkiye & 2 Ålands-öar"), "TürkiyeÅlandsöar");
}

TEST_F(World, APlayerStartsInTheOwnStateOnceItIsKnown) {
  const ConfigOverride<WorldV3Config> on(WorldV3Config{.isUsaDividedInStates = true});
  WorldV3PersistenceController stored;
  Create("US-CA");
  stored.SetCurrentCountryProgress(0.1f);
  states_->OnRegionFound("New York");
  EXPECT_EQ(stored.CurrentCountryCode(), "US-CA") << "the player has already filled a part of this state";
  stored.SetCurrentCountryProgress(0);
  states_->OnRegionFound("New York");
  EXPECT_EQ(stored.CurrentCountryCode(), "US-NY");
  stored.SetCurrentCountryCode("US-CA");
  Take("US-NV");
  states_->OnRegionFound("Texas");
  EXPECT_EQ(stored.CurrentCountryCode(), "US-CA") << "the player has chosen this state";
}

TEST_F(World, TheStatesAreMergedAlsoWhileTheirComponentIsDisabled) {
  Create("FR");
  Take("US-TX");
  simulation_->Save();
  Loop::RunFrame(0.01);
  simulation_->Object().Destroy();
  Loop::RunFrame(0.01);
  Begin();
  states_->Destroy();
  simulation_->Object().Add<WorldV3UsaStatesAsCountriesController>().SetEnabled(false);
  simulation_->Load();
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(&Land("US")));
}

TEST_F(World, PaysForWholeHoursOnly) {
  EXPECT_EQ(economy_->ClaimState().YieldPerHour(), 10);
  Create("FR");
  EXPECT_EQ(economy_->YieldPerHour(), 10);
  EXPECT_EQ(economy_->ClaimState().LastClaim(), now_);
  Take("FR");
  Take("DE");
  Take("IT");
  CurrencyManager::AddGem(25);
  for (int i = 0; i < 4; ++i) economy_->Upgrade(Land("IT"));  // enough gems for two upgrades
  EXPECT_EQ(economy_->YieldPerHour(), 10 + 10 + 30);
  const int coins = CurrencyManager::GetCurrency();
  Pass(0.98);
  EXPECT_EQ(economy_->ClaimableAmount(), 0);
  Pass(48);
  economy_->Claim();
  EXPECT_EQ(CurrencyManager::GetCurrency(), coins + 50);
  simulation_->SetCountryOwner(Land("IT"), nullptr);
  EXPECT_EQ(economy_->YieldPerHour(), 20);
  Take("IT");
  EXPECT_EQ(economy_->YieldPerHour(), 50);  // upgrades are kept

  Pass(1000);  // the clock was ahead
  economy_->Claim();
  Pass(-900);
  Loop::RunFrame(0.01);
  Pass(1.1);
  EXPECT_GT(economy_->ClaimableAmount(), 0);
  const ConfigOverride<WorldV3Config> off({.isEnabled = false});
  EXPECT_EQ(economy_->YieldPerHour(), 10);
  EXPECT_EQ(economy_->ClaimableAmount(), 0);
}

TEST_F(World, GiftsAreReportedInTheirOwnCurrency) {
  const AnalyticsEvents sent;
  const auto expect = [&](const char* item, int balance) {
    const std::string event = sent.Last("item_transaction");
    EXPECT_THAT(event, testing::HasSubstr(base::Format(R"("item":"{}")", item)));
    EXPECT_THAT(event, testing::HasSubstr(base::Format(R"("balance":{}.0)", balance)));
  };
  WorldV3EconomyController::AddGems(3, TransactionPlacementID::MAP_GIFT_CLAIM);
  expect("GEM", CurrencyManager::GetGem());
  WorldV3EconomyController::AddCoins(20, TransactionPlacementID::MAP_GIFT_CLAIM);
  expect("COIN", CurrencyManager::GetCurrency());
}

TEST_F(World, TheLimitForUnclaimedCoinsGrowsWithTheYield) {
  economy_->mostHours = 4;
  economy_->mostWaiting = 100;
  Create("FR");
  const auto waiting = [this](double hours) {
    economy_->Claim();
    Pass(hours);
    return economy_->ClaimableAmount();
  };
  Take("FR");
  EXPECT_EQ(waiting(3.5), 30);
  EXPECT_EQ(waiting(48), 100);
  for (const char* code : {"DE", "IT", "ES"}) Take(code);
  EXPECT_EQ(waiting(3.5), 120);
  EXPECT_EQ(waiting(48), 160);
}

TEST_F(World, TheNightAfterAClockThatWasAYearAheadIsPaid) {
  constexpr double year = 365 * 24;
  economy_->mostHours = 4;
  Create("FR");
  Take("FR");
  Pass(year);
  economy_->Claim();
  Pass(12 - year);
  Loop::RunFrame(0.01);
  EXPECT_EQ(economy_->ClaimableAmount(), 40);
  economy_->Claim();
  Pass(-0.1);  // devices correct their clocks by small steps
  Loop::RunFrame(0.01);
  EXPECT_EQ(economy_->SecondsToClaim(), 3600);
}

TEST_F(World, PaysNoEarlyHourWhenClaimedInTheFirstFrame) {
  Create("FR");
  Pass(0.2);
  economy_->Destroy();
  const int coins = CurrencyManager::GetCurrency();
  simulation_->Object().Add<WorldV3EconomyController>().Claim();
  EXPECT_EQ(CurrencyManager::GetCurrency(), coins);
}

TEST_F(World, TheFirstHourUsesTheConfiguredClock) {
  struct Ahead : ITimeProvider {
    Date LocalNow() const override { return Date::Now().AddSeconds(86400); }
    Date UtcNow() const override { return Date::UtcNow().AddSeconds(86400); }
  };
  const auto usual = std::exchange(ServiceLocator::timeProvider, std::make_shared<Ahead>());
  Preferences::DeleteAll();
  BeginAgain();
  Create("FR");
  EXPECT_EQ(economy_->SecondsToClaim(), 3600);
  ServiceLocator::timeProvider = usual;
}

TEST_F(World, TheNextContinentUnlocksForAShareOfTheOpenOnes) {
  Create("FR");
  ASSERT_EQ(continents_->GetUnlockedContinents().size(), 1u);
  const auto home = continents_->GetUnlockedContinents().front()->Countries();
  const int target = continents_->GetTargetCountryCount();
  EXPECT_FALSE(continents_->IsCountryUnlocked(Land("JP")));
  for (int i = 0; i < target; ++i) {
    EXPECT_FALSE(continents_->TryUnlockNextContinent(true)) << i;
    simulation_->SetCountryOwner(*home[static_cast<std::size_t>(i)], &simulation_->ChangeState().localPlayer);
  }
  EXPECT_FALSE(continents_->TryUnlockNextContinent(false));
  const auto opened = continents_->TryUnlockNextContinent(true);
  ASSERT_TRUE(opened);
  EXPECT_EQ(opened->currentCount, target);
  EXPECT_GT(continents_->GetTargetCountryCount(), target);
  EXPECT_FALSE(continents_->TryUnlockNextContinent(true));
  const ConfigOverride<WorldV3ContinentSegmentationConfig> tooMuch({.countriesToOwnRequirementPercentage = 75});
  EXPECT_EQ(continents_->GetTargetCountryCount(), std::ssize(continents_->GetAllUnlockedCountries()));
}

TEST_F(World, TheFirstContinentIsOpenWhileTheComponentIsDisabled) {
  continents_->Destroy();
  continents_ = simulation_->Object().Add<WorldV3ContinentSegmentationController>();
  continents_->SetEnabled(false);
  Create("FR");
  EXPECT_TRUE(continents_->IsCountryUnlocked(Land("FR")));
}

TEST_F(World, WithoutContinentsAllCountriesAreOpen) {
  Create("FR");
  const ConfigOverride<WorldV3ContinentSegmentationConfig> off({.isEnabled = false});
  EXPECT_EQ(continents_->GetAllUnlockedCountries(), WorldV3Atlas::ActiveCountries());
  EXPECT_TRUE(continents_->GetAllLockedCountries().empty());
  EXPECT_FALSE(continents_->ShouldUnlockNextContinent(false).continent);
  EXPECT_FALSE(continents_->GetNextUnlockableContinent());
}

TEST_F(World, TheNextContinentIsNearAlsoAcrossTheDateLine) {
  Create("AU");
  EXPECT_EQ(continents_->GetNextUnlockableContinent()->id, "east_asia");
  EXPECT_NEAR(WayOnGlobe(Land("FJ").position, Land("WS").position).x, 10, 4);
}

TEST_F(World, CanBeChangedWithTheDebugFunctions) {
  const ConfigOverride<WorldV3Config> rivals({.opponentStartCount = 3, .isOpponentEnabled = true});
  Create("FR");
  Take("FR");
  const std::size_t all = WorldV3Atlas::ActiveCountries().size();
  continents_->forceUnlockContinent = true;
  EXPECT_TRUE(continents_->TryUnlockNextContinent(true));
  EXPECT_EQ(continents_->GetUnlockedContinents().size(), 2u);
  std::size_t theirs = 0;
  for (const WorldV3PlayerModel* rival : simulation_->AllOpponents()) theirs += rival->countries.size();
  EXPECT_GE(theirs, 2u);
  simulation_->DebugSetAllCountriesOwned();
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), all - theirs);
  EXPECT_EQ(economy_->ClaimState().YieldPerHour(), 10 * static_cast<int>(all - theirs))
      << "the yield must change at once";
  simulation_->DebugSetAllCountriesOwnedIncludingOpponentsMinusOne();
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), all - 1);
  simulation_->DebugClearPlayerShields();
  simulation_->DebugSetBackReplenishDateForOneShield();
  simulation_->TryReplenishShields();
  EXPECT_EQ(simulation_->LocalPlayer().shields, 1);
  simulation_->DebugReset();
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), 0u);
  EXPECT_EQ(continents_->GetUnlockedContinents().size(), 1u);
  simulation_->DebugStepPlayerAndOpponents();
  EXPECT_EQ(simulation_->StateModel().roundCount, 1);
}

class Rivals : public World {
 protected:
  // Creates one rival in Belgium, beside the player in France and Spain.
  void Face(int attacks) {
    config_.emplace(
        WorldV3Config{.opponentStartCount = 1, .isOpponentEnabled = true, .opponentAttackCountPerPool = attacks});
    Create("JP");
    Take("FR");
    Take("ES");
    rival_ = simulation_->AllOpponents().front();
    rival_->countries.clear();
    for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
      if (country->code != "FR" && country->code != "ES") simulation_->SetCountryOwner(*country, rival_);
    }
    simulation_->SetCountryOwner(Land("BE"), rival_);  // the rival attacks from here
  }
  std::optional<ConfigOverride<WorldV3Config>> config_;
  WorldV3PlayerModel* rival_ = nullptr;
};

TEST_F(Rivals, MustBreakTheShieldsFirst) {
  Face(1);
  simulation_->Step(true);
  EXPECT_EQ(simulation_->LocalPlayer().shields, 2);
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), 2u);
  EXPECT_EQ(Logged(WorldV3AttackLogEntryTypes::Attack), 1);
  EXPECT_TRUE(simulation_->StateModel().attackLogPendingEntries.front().player.isInLead);  // since this step
  Pass(-24 * 30);                                                                          // the clock was wrong
  simulation_->TryReplenishShields();
  Pass(7);  // one shield every three hours
  simulation_->TryReplenishShields();
  EXPECT_EQ(simulation_->LocalPlayer().shields, 3);
}

TEST_F(Rivals, TakeOneCountryPerStepButNeverTheLast) {
  Face(9);
  simulation_->Step(true);
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), 1u);
  EXPECT_EQ(Logged(WorldV3AttackLogEntryTypes::Takeover), 1);
  for (int i = 0; i < 5; ++i) simulation_->Step(true);
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), 1u);
}

TEST_F(Rivals, AreStoppedByTheGoldenShield) {
  Face(2);
  simulation_->SetGoldenShieldActive(true);
  simulation_->Step(true);
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), 2u);
  EXPECT_EQ(simulation_->LocalPlayer().shields, 3);
  EXPECT_GE(Logged(WorldV3AttackLogEntryTypes::AttackGoldenShield), 2);
}

TEST_F(World, ALongActivityLogDropsItsOldestEntries) {
  Create("FR");
  const auto report = [this](const char* code, int times) {
    for (int i = 0; i < times; ++i) {
      simulation_->AddPendingActivityLogEntry(Land(code), {}, WorldV3AttackLogEntryTypes::Attack);
    }
  };
  report("DE", 5);
  report("IT", 20);
  simulation_->ReadActivityLog();
  report("ES", 10);
  const auto& read = simulation_->StateModel().attackLogHistoryEntries;
  EXPECT_EQ(read.size(), 19u);
  EXPECT_TRUE(std::ranges::all_of(read, [](const auto& entry) { return entry.country == &Land("IT"); }));
}

TEST_F(World, ATooLargeRivalIsSplitAndThePlayerLeadsATie) {
  const ConfigOverride<WorldV3Config> calm(
      {.opponentStartCount = 1, .isOpponentEnabled = true, .opponentAttackCountPerPool = 0});
  Create("JP");
  WorldV3PlayerModel* const large = simulation_->AllOpponents().front();
  large->countries.clear();
  for (const char* code : {"DE", "IT", "ES", "PT", "BE", "NL", "CH", "NZ", "AT", "PL", "CZ", "SK", "HU", "DK"}) {
    simulation_->SetCountryOwner(Land(code), large);
  }
  simulation_->Step(true);
  ASSERT_EQ(simulation_->AllOpponents().size(), 1u) << "a rival with 14 countries must not be split";
  simulation_->SetCountryOwner(Land("SE"), large);
  simulation_->Step(true);
  ASSERT_EQ(simulation_->StateModel().attackPools.size(), 1u);
  const auto rivals = simulation_->AllOpponents();
  ASSERT_EQ(rivals.size(), 2u);
  EXPECT_EQ(rivals[0]->countries.size(), 10u);
  ASSERT_EQ(rivals[1]->countries.size(), 1u) << "the other four countries must have no owner";
  EXPECT_EQ(rivals[1]->countries.front().model, &Land("NZ"));
  EXPECT_TRUE(rivals[0]->isInLead);
  for (const char* code : {"FR", "GB", "IE", "NO", "FI", "EE", "LV", "LT", "RO", "BG"}) Take(code);
  simulation_->Step(true);
  EXPECT_TRUE(simulation_->LocalPlayer().isInLead);
  EXPECT_FALSE(simulation_->AllOpponents().front()->isInLead);
}

TEST_F(World, RivalsAreAddedToAWorldThatStartedWithoutThem) {
  Create("FR");
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    if (country->Continent != Land("US").Continent) Take(country->code.c_str());
  }
  const std::size_t owned = simulation_->LocalPlayer().countries.size();
  const ConfigOverride<WorldV3Config> rivals({.opponentStartCount = 3, .isOpponentEnabled = true});
  simulation_->WelcomeOpponents();
  simulation_->Step(false);
  EXPECT_EQ(simulation_->AllOpponents().size(), 3u);
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), owned);
}

TEST_F(World, RivalsStartWithOneCountryEachOnOtherContinents) {
  const ConfigOverride<WorldV3Config> rivals({.opponentStartCount = 8, .isOpponentEnabled = true});
  for (const char* start : {"US", "FR", "BR", "JP", "NZ"}) {
    WorldV3PersistenceController().SetCurrentCountryCode(start);
    if (simulation_->IsCreated()) {
      simulation_->DebugReset();
    } else {
      Create(start);
    }
    EXPECT_EQ(simulation_->AllOpponents().size(), 8u);
    std::set<const WorldV3ContinentModel*> continents;
    for (const WorldV3PlayerModel* rival : simulation_->AllOpponents()) {
      ASSERT_EQ(rival->countries.size(), 1u) << start;
      continents.insert(rival->countries.front()->Continent);
    }
    EXPECT_EQ(continents.size(), 8u) << start;
    EXPECT_FALSE(continents.contains(Land(start).Continent)) << start;
  }
}

TEST_F(World, WithoutContinentsRivalsStartInTheConfiguredRegions) {
  const ConfigOverride<WorldV3ContinentSegmentationConfig> off({.isEnabled = false});
  const ConfigOverride<WorldV3Config> on({.opponentStartCount = 3, .isOpponentEnabled = true});
  const auto region = [this](Vec3 middle) {
    WorldV3BoundsModel& box = simulation_->Object().AddChild("Region").Add<WorldV3BoundsModel>();
    box.Place().SetLocalPosition(middle);
    box.size = {60, 60, 10};
    return Ref<WorldV3BoundsModel>(box);
  };
  const auto europe = region({10, 50, 0}), america = region({-60, -20, 0});
  simulation_->regionBounds = {europe, america};
  Create("FR");
  ASSERT_EQ(simulation_->AllOpponents().size(), 3u);
  for (const WorldV3PlayerModel* rival : simulation_->AllOpponents()) {
    EXPECT_TRUE(america->Contains(rival->countries.front()->position)) << rival->countries.front()->name;
  }
}

TEST_F(World, AnotherStateCanBeRestored) {
  Create("FR");
  Take("FR");
  const WorldV3StateModel before = simulation_->StateModel();
  int calls = 0;
  const Subscription told = simulation_->SubscribeOnCreated(5, [&calls] { ++calls; });
  Take("DE");
  simulation_->Restore(before);
  EXPECT_EQ(calls, 2);
  EXPECT_EQ(*ServiceLocator::CompletedCountriesCount, 1);
  EXPECT_FALSE(simulation_->LocalPlayer().Owns(&Land("DE")));
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(&Land("FR")));
  simulation_->UnsubscribeOnCreated(told);
  simulation_->Restore(before);
  EXPECT_EQ(calls, 2);
  simulation_->Restore({});
  EXPECT_TRUE(simulation_->IsCreated());
  EXPECT_TRUE(simulation_->LocalPlayer().countries.empty());
  Take("IT");
  EXPECT_EQ(*ServiceLocator::CompletedCountriesCount, 1) << "the country must count as the player's";
  simulation_->Save();
  WorldV3SimulationController::DeleteStored();
  BeginAgain();
  EXPECT_FALSE(simulation_->IsCreated());
}

TEST_F(World, IsStoredWhileItsComponentIsDisabled) {
  Create("FR");
  const auto isStored = [](const char* country) {
    return WorldV3SaveFile::Get("WorldV3State").find(country) != std::string::npos;
  };
  Take("DE");
  simulation_->Save();
  simulation_->SetEnabled(false);
  EXPECT_TRUE(isStored("DE"));
  Take("IT");
  simulation_->Save();
  EXPECT_TRUE(isStored("IT"));
}

TEST_F(World, CreateNeverReplacesAStoredWorld) {
  Create("FR");
  Take("FR");
  simulation_->Save();
  Loop::RunFrame(0.01);
  simulation_->Object().Destroy();
  Loop::RunFrame(0.01);
  Begin();
  const LogCapture quiet;
  simulation_->SubscribeOnCreated(0, [] { throw std::runtime_error("keeps nobody else from hearing of it"); });
  bool isTold = false;
  simulation_->SubscribeOnCreated(1, [&isTold] { isTold = true; });
  Create("DE");
  EXPECT_TRUE(simulation_->LocalPlayer().Owns(&Land("FR")));
  EXPECT_TRUE(isTold);
}

TEST_F(World, RemovedCountriesAreDroppedFromTheStoredState) {
  Create("FR");
  Take("FR");
  WorldV3StateModel& state = simulation_->ChangeState();
  state.localPlayer.countries.emplace_back();
  state.attackLogHistoryEntries.emplace_back().player.countries = {{}, &Land("DE")};
  simulation_->Save();
  BeginAgain();
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), 1u);
  const WorldV3PlayerModel& rival = simulation_->StateModel().attackLogHistoryEntries.front().player;
  ASSERT_EQ(rival.countries.size(), 1u);
  EXPECT_EQ(rival.countries.front().model, &Land("DE"));

  WorldV3PlayerModel owner;
  owner.countries = {{}, &Land("DE")};
  WorldV3PersistenceController().SetCurrentStealingFromOpponent(&owner);
  EXPECT_EQ(WorldV3PersistenceController().CurrentStealingFromOpponent()->countries.size(), 1u);
}

TEST_F(World, AThousandDaysLeaveAConsistentWorld) {
  const ConfigOverride<WorldV3Config> rivals(
      {.opponentStartCount = 6, .isOpponentEnabled = true, .opponentAttackCountPerPool = 2});
  Create("FR");
  Take("FR");
  const auto all = WorldV3Atlas::ActiveCountries();
  for (int day = 0; day < 1000; ++day) {
    Pass(24);
    const auto isFree = [&](const WorldV3CountryModel& country) {
      return !simulation_->LocalPlayer().Owns(&country) && continents_->IsCountryUnlocked(country);
    };
    const WorldV3Countries offered = GetPickableCountries(simulation_->LocalPlayer(), isFree);
    if (day % 2 == 0 && !offered.empty()) {
      simulation_->SetCountryOwner(*offered.front(), &simulation_->ChangeState().localPlayer);
      continents_->TryUnlockNextContinent(true);
    }
    simulation_->Step(true);
    economy_->Claim();

    std::set<const WorldV3CountryModel*> owned;
    std::size_t count = 0;
    for (const WorldV3PlayerModel* player : simulation_->AllPlayers()) {
      count += player->countries.size();
      for (const WorldV3CountryRef& country : player->countries) owned.insert(country);
    }
    ASSERT_EQ(owned.size(), count) << "a country has two owners on day " << day;
    ASSERT_LE(count, all.size());
    ASSERT_FALSE(simulation_->LocalPlayer().countries.empty());
    ASSERT_LE(economy_->YieldPerHour(), static_cast<int>(all.size()) * 50);
    ASSERT_LE(simulation_->StateModel().attackLogHistoryEntries.size(), 20u);
  }
  const std::string before = ToJson(simulation_->StateModel());
  BeginAgain();
  EXPECT_EQ(ToJson(simulation_->StateModel()), before);
}

TEST_F(World, ADamagedByteLosesNoCountryWhenThePreferencesAreLost) {
  Create("FR");
  Take("FR");
  simulation_->Save();
  Loop::RunFrame(0.01);
  engine::World::Pause(true);
  Take("BE");  // the last change must be stored, too
  simulation_->Save();
  engine::World::Pause(true);
  const std::string path = Files::PlayerFolder() + "/WorldMap.json", whole = Files::Read(path);
  const std::string world = WorldV3SaveFile::Get("WorldV3State");
  const LogCapture quiet;
  for (std::size_t at = 0; at < whole.size(); ++at) {
    for (const int change : {0x01, 0xFF}) {
      std::string damaged = whole;
      damaged[at] = static_cast<char>(damaged[at] ^ change);
      std::ofstream(path, std::ios::binary) << damaged;
      Preferences::Delete("Morvik_WorldV3_SaveFile");
      PlayerTurn::Next();
      ASSERT_EQ(WorldV3SaveFile::Get("WorldV3State"), world) << "byte " << at;
    }
  }
  EXPECT_EQ(Files::Read(path + ".bak"), whole);
}

TEST_F(World, AFailedCopyToAFileIsRetried) {
  Create("FR");
  const std::string path = Files::PlayerFolder() + "/WorldMap.json";
  std::filesystem::remove_all(path);
  std::filesystem::create_directories(path + "/full");
  const LogCapture log;
  engine::World::Pause(true);
  EXPECT_TRUE(log.Has("the world map could not be stored"));
  std::filesystem::remove_all(path);
  engine::World::Pause(true);
  EXPECT_TRUE(std::filesystem::exists(path));
}

TEST_F(World, ADamagedSaveGivesAPlayableWorld) {
  Create("FR");
  Take("FR");
  simulation_->Save();
  Loop::RunFrame(0.01);
  Preferences::Delete("Morvik_WorldV3_SaveFile");
  Files::Write(Files::PlayerFolder() + "/WorldMap.json", "{\"WorldV3State\": {\"localPl");
  Files::Write(Files::PlayerFolder() + "/WorldMap.json.bak", "");
  LogCapture log;
  BeginAgain();
  EXPECT_FALSE(simulation_->IsCreated());
  Create("FR");
  EXPECT_TRUE(simulation_->IsCreated());
  EXPECT_TRUE(simulation_->LocalPlayer().isLocalPlayer);

  Loop::RunFrame(0.01);
  WorldV3SaveFile::Set("WorldV3State", R"({"localPlayer":{"isLocalPlayer":true,"countries":["FR","ATLANTIS","FR"]},)"
                                       R"("attackPools":[{"players":[{"id":1,"countries":["FR","DE"]}]}]})");
  BeginAgain();
  EXPECT_TRUE(simulation_->IsCreated());
  EXPECT_EQ(simulation_->LocalPlayer().countries.size(), 1u);
  EXPECT_EQ(simulation_->AllOpponents().front()->countries.size(), 1u);
}

TEST_F(World, EachProfilePictureIsGivenOnceThenThePlaceholder) {
  auto& faces = simulation_->Object().Add<WorldV3PlayerProfilePictureController>();
  faces.placeholder = "nobody";
  faces.allProfilePictures = {"fox", "cat", "dog"};
  std::multiset<std::string> given;
  for (int i = 0; i < 4; ++i) given.insert(faces.GetRandomOpponentProfilePicture(false, true));
  EXPECT_EQ(given, (std::multiset<std::string>{"cat", "dog", "fox", "nobody"}));
  EXPECT_EQ(faces.GetRandomOpponentProfilePicture(false, {"fox", "dog"}), "cat");
  int faceless = 0;
  for (int i = 0; i < 1000; ++i) faceless += faces.GetRandomOpponentProfilePicture(true, false) == "nobody";
  EXPECT_NEAR(faceless, 200, 60);
}

}  // namespace
}  // namespace game
