// A panel that opens again looks as it did the first time, whenever it was closed before.
#include <map>
#include <set>

#include "Rounds.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islandcommands/GSUIPanel.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/ads/SimulatedAds.h"
#include "tests/scenes/Looks.h"

namespace game {
namespace {

// Passing true to the base keeps the scene's own controller, so the Rounds object here only
// records.
class PanelsTwice : public RoundTest {
 protected:
  PanelsTwice() : RoundTest(true) {
    PlayerInfo::Instance().betTutorial = "bet";
    sdk::MorvikAds::Initialize(std::make_unique<sdk::SimulatedAds>(), true);
    rounds->Object().AddChild("Adverts").Add<VortelAdsManager>();
    Run(1);
  }
  ~PanelsTwice() override { sdk::MorvikAds::Close(); }
  static std::vector<Ref<GSUIPanel>> Panels() { return First<GSUIEventHandler>()->Object().FindAllBelow<GSUIPanel>(); }
  static void Open(const std::string& name) {
    // Both generators restart from the same seed at each opening, so two openings can be compared
    // even if the panel draws random values.
    Random::Shared() = Random::OfDecoration() = Random(1);  // the panel may use random numbers
    GSEvents::Tower().TriggerEvent("UI", "OPEN", name);
  }
  // The result is empty if no awake panel has this name. If several match, the last one counts.
  static scenes::Looks LooksOf(const std::string& name) {
    scenes::Looks looks;
    for (const Ref<GSUIPanel>& panel : Panels()) {
      if (panel->Object().Name() == name && panel->IsAwake()) looks = scenes::LooksOf(panel->Object());
    }
    return looks;
  }
  // Returns the looks of the panel while it appears, and afterwards.
  static std::vector<scenes::Looks> Watch(const std::string& name) {
    std::vector<scenes::Looks> looks;
    Open(name);
    // The waits add up: the looks are taken about 0.2, 0.6, 1.2 and 4 seconds after the opening.
    for (const double seconds : {0.2, 0.4, 0.6, 2.8}) {
      Run(seconds);
      looks.push_back(LooksOf(name));
    }
    Close(name);
    return looks;
  }
  static void Close(const std::string& name) {
    GSEvents::Tower().TriggerEvent("UI", "CLOSE", name);
    Run(0.5);
  }

 private:
  // Members are built after the base and before the constructor's body, so the override exists
  // before the adverts are added.
  const ConfigOverride<VortelMasterADConfig> offers_{{.IsShieldBlockedRVEnabled = true, .IsStealRVEnabled = true}};
};

TEST_F(PanelsTwice, EachPanelLooksTheSameWhenReopened) {
  std::set<std::string> names;
  for (const Ref<GSUIPanel>& panel : Panels()) names.insert(panel->Object().Name());
  // With no panels the loop below would check nothing and pass.
  EXPECT_GT(names.size(), 10u);
  for (const std::string& name : names) {
    SCOPED_TRACE(name);
    Close(name);
    const std::vector<scenes::Looks> first = Watch(name);
    EXPECT_FALSE(first.front().empty()) << "the panel does not open";
    // The wait of 0.2 below is added, so the panel is closed about 0.3, 0.7 and 1.7 seconds after
    // opening, with its buttons already pressed.
    for (const double seconds : {0.1, 0.5, 1.5}) {
      Open(name);
      Run(seconds);
      for (const Ref<GSUIPanel>& panel : Panels()) scenes::PressEverything(panel->Object());
      if (name == "PanelOpponent") GSEvents::Tower().TriggerEvent("UI", "SET_DATA_TO", "PanelOpponent|HIDE");
      Run(0.2);
      Close(name);
      scenes::ExpectSame(first, Watch(name), seconds);
    }
  }
}

TEST_F(PanelsTwice, TheBarLooksTheSameAfterQuickPageChanges) {
  PlayerInfo::Instance().IsAutoplayEnabled = true;
  const auto show = [](const std::string& page, double seconds) {
    GSEvents::Tower().TriggerEvent("UI", "SET_DATA_TO", "PanelMenu|MODE|" + page);
    Run(seconds);
    return LooksOf("PanelMenu");
  };
  const std::vector<std::string> pages = {"ingame", "lobby", "shop", "attack", "ingame", "build", "lobby"};
  constexpr double untilCalm = 1.5;  // some buttons ignore taps in the first second
  std::map<std::string, scenes::Looks> calm;
  // The second pass overwrites the first, so no stored look depends on the state before the first
  // page change.
  for (int times = 0; times < 2; ++times) {
    for (const std::string& page : pages) calm[page] = show(page, untilCalm);
  }
  // With 0.0 no frame runs between the changes, so all seven pages are requested at the same
  // moment before the last one gets time to settle.
  for (const double seconds : {0.0, 0.1, 0.2, 0.3, 0.45}) {
    for (const std::string& last : pages) {
      for (const std::string& page : pages) show(page, seconds);
      scenes::ExpectSame({calm[last]}, {show(last, untilCalm)}, seconds);
    }
  }
  PlayerInfo::Instance().IsAutoplayEnabled = false;
}

}  // namespace
}  // namespace game
