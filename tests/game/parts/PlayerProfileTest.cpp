#include <future>
#include <set>

#include "base/Letters.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/namesandphotos/CountryCodeProvider.h"
#include "game/parts/namesandphotos/PlayerProfile.h"
#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST(MadeUpPlayers, AreAllDifferentAndHaveACountry) {
  std::set<std::string> names, pictures;
  for (const PlayerProfile& player : PlayerProfileGenerator::GetRandomProfiles(18)) {
    names.insert(player.Name);
    pictures.insert(player.Picture);
    ASSERT_TRUE(player.Country);
    EXPECT_THAT(player.Country->Names, testing::Contains(player.Name));
    EXPECT_TRUE(Files::ReadAsset(player.Flag() + ".png").size() > 0);
  }
  EXPECT_EQ(names.size(), 18u);
  EXPECT_GE(pictures.size(), 15u);
}

TEST(MadeUpPlayers, KeepThePlayersFlagAlsoForSmallIslands) {
  for (const char* code : {"re", "GI", "TV"}) {
    const PlayerProfile player = PlayerProfileGenerator::GetProfile("Ann", code);
    EXPECT_TRUE(base::IsSameInAnyCase(player.Country->Code, code));
    EXPECT_TRUE(Files::ReadAsset(player.Flag() + ".png").size() > 0);
  }
}

TEST(Countries, AreFoundByTheirCode) {
  const CountriesDataStorage countries{{{"France", "FR", {"Zoé"}}, {"United States", "US", {}}}};
  const LogCapture log;
  EXPECT_EQ(countries.GetCountryData("fr")->Name, "France");
  EXPECT_EQ(log.text, "");
  EXPECT_EQ(countries.GetCountryData("xx")->Code, "US");
  EXPECT_EQ(countries.GetCountryData("")->Code, "US");
  EXPECT_TRUE(log.Has("Failed to find Country Data with code: xx"));
  EXPECT_EQ(countries.GetRandomCountryData()->Code, "FR");

  const CountriesDataStorage nobody{{{"United States", "US", {}}}};
  EXPECT_FALSE(nobody.GetRandomCountryData());
  EXPECT_TRUE(log.Has("there are no randomizable countries"));
}

TEST(Countries, UnknownCodesOfTheDeviceAreRefused) {
  for (const char* unknown : {"", "ZZ", "Zz", "F", "FRA", "419", "41"})
    EXPECT_FALSE(CountryCodeProvider::IsCountry(unknown));
  EXPECT_TRUE(CountryCodeProvider::IsCountry("at"));
}

TEST_F(KitTest, OnlyAKnownCountryIsStored) {
  struct Consenting : sdk::ConsentProvider {
    std::string country;
    explicit Consenting(const std::string& code) : country(code) {}
    void Ask(std::function<void(sdk::Consent)> answered) override { answered(Current()); }
    sdk::Consent Current() const override { return {.countryCode = country}; }
    void ShowSettings(std::function<void()>) override {}
  };
  struct Case {
    std::string sdk, language, stored;
  };
  for (const Case& one : {Case{"at", "en_US", "at"}, {"", "de_CH", "CH"}, {"419", "es_419", "FR"}, {"", "en", "FR"}}) {
    Preferences::Set("country", "FR");
    Device::Pretend(one.language, true);
    CountryCodeProvider::RefreshSaved("country");
    sdk::Vendors vendors = sdk::Vendors::Simulated();
    vendors.consent = std::make_unique<Consenting>(one.sdk);
    sdk::MorvikTevlaBehaviour::Start(std::move(vendors));
    Run(0.1);
    EXPECT_EQ(Preferences::GetText("country"), one.stored) << one.language;
    sdk::MorvikTevlaBehaviour::Stop();
  }
}

TEST(Countries, AreReadFromAnAnswerWithNumbers) {
  FreeIpApiModel answer;
  base::FromJson(R"({"ipVersion": 4, "latitude": 48.8, "countryCode": "FR", "isProxy": false, "zipCode": null})",
                 answer);
  EXPECT_EQ(answer.countryCode, "FR");
}

TEST(Countries, AreRequestedOnlyOverHttps) {
  const LogCapture log;
  EXPECT_EQ(CountryCodeProvider::AskWeb("").Result().countryCode, "");
  EXPECT_EQ(log.text, "");
  EXPECT_EQ(CountryCodeProvider::AskWeb("http://127.0.0.1:1/json").Result().countryCode, "");
  EXPECT_TRUE(log.Has("needs an https address"));

  const auto askOnAnotherThread = [] {
    const auto answer = CountryCodeProvider::AskWeb("https://127.0.0.1:1/json");  // no server answers here
    return answer.WaitHere(60) ? answer.Result().countryCode : "no end";
  };
  EXPECT_EQ(std::async(std::launch::async, askOnAnotherThread).get(), "");
  EXPECT_TRUE(log.Has("Request error [https://127.0.0.1:1/json"));
}

TEST_F(KitTest, AProfileViewShowsLaterChangesOfItsPlayer) {
  GameObject& object = AddObject("Player");
  PlayerProfileView& view = object.Add<PlayerProfileView>();
  view.name = object.AddChild("Name").Add<Label>();
  view.flag = object.Add<Picture>();
  const auto former = std::make_shared<PlayerProfile>("Ann"), profile = std::make_shared<PlayerProfile>("Bo");
  GameObject& eye = AddObject("Camera");
  eye.Place().SetPosition({5, 0, 0});
  view.Initialize(former, nullptr);
  view.Initialize(profile, eye.Add<Camera>());
  view.Activate(true);
  Run(0.02);
  EXPECT_NEAR(view.Place().Forward().x, 1, 0.001f);
  profile->Update("Cy");
  former->Update("Di");
  EXPECT_EQ(view.name->Text(), "Cy");
  EXPECT_TRUE(object.IsActive()) << "a missing country hides only the flag";
}

TEST_F(KitTest, ANameWithoutEnoughRoomIsShortened) {
  Rect& screen = AddObject("Screen").Add<Canvas>().Area();
  Label& name = screen.AddChild<Label>("Name", Layout::Center({190, 60}));
  name.SetStyle({.size = 52, .smallestSize = 26});
  for (const char* fits : {"Ann", "Maximilian", ""}) {
    PlayerProfileView::ShowName(name, fits);
    EXPECT_EQ(name.Text(), fits);
  }
  for (const char* tooLong : {"WWWWWWWWWWWWWWWW", "ЩЩЩЩЩЩЩЩЩЩЩЩЩЩЩЩ"}) {
    PlayerProfileView::ShowName(name, tooLong);
    EXPECT_TRUE(name.Text().ends_with("…"));
    EXPECT_GT(name.Text().size(), 6u);
    EXPECT_LE(name.TextSize().x / 2, 190);
  }
}

}  // namespace
}  // namespace game
