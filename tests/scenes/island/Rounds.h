/*
 * Plays rounds in the tower's scene frame by frame, without waiting for real time. RoundTest loads
 * the scene with fresh player data and adds a Rounds object, which records sent events and, unless
 * the scene's own controller stays, answers the run's commands. A test sends PLAY through the
 * event channel and then advances frames; the commands that come back are answered by Rounds and
 * kept in `sent`, where the test counts them. The economy and raid data are shared by the program,
 * so the fixture copies them first and puts them back at its end.
 */
#pragma once
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "base/Random.h"
#include "engine/Loop.h"
#include "engine/physics/Body.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/island/VortelMaster.h"
#include "game/island/rounds/Player.h"
#include "game/island/rounds/Tower.h"
#include "game/island/rounds/VortelMasterCore.h"
#include "game/parts/islandcommands/GSEventHandler.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "scenes/Authored.h"
#include "scenes/island/rounds/RoundScene.h"
#include "scenes/run/ball/BallSkins.h"

namespace game {
inline constexpr double frame = 1.0 / 60;

// Replaces the controller of the second mode: answers the run's commands in the same way, but immediately.
class Rounds : public GSEventHandler {
 public:
  Ref<VortelMasterCore> run;
  std::vector<std::string> sent;  // such as "CORE MODE lobby"
  std::string mode;
  bool records = true;  // adds commands to `sent`
  bool leads = true;    // false: the real controller answers

  Rounds() { eventGroupHandlerObjects = {"CORE"}; }

  // Compares whole strings; an event with empty text is stored with a space at its end.
  int Count(const std::string& command) const { return static_cast<int>(std::ranges::count(sent, command)); }

 private:
  void OnCreated() override {
    events->Sent.Add(this, [this](const std::string& channel, const std::string& action, const std::string& text) {
      if (records) sent.push_back(channel + " " + action + " " + text);
    });
  }

  void OnEventRaised(const std::string& action, const std::string& parameter) override {
    if (!leads) return;
    const std::vector<std::string> fields = GSEvents::Fields(parameter);
    PlayerInfo& player = PlayerInfo::Instance();
    if (action == "PLAY") {
      // The bet is also the price: a bet of 3 takes 3 energy. Without that payment no round
      // starts.
      if (player.ConsumeEnergy(player.betMultiplier.GetMultiplier())) run->Play();
    } else if (action == "MODE") {
      SetMode(fields[0]);
    } else if (action == "TOGGLE_AUTOPLAY") {
      run->ToggleAutoPlay(GSEvents::IsTrue(fields[0]));
    } else if (action == "RESET_LOST") {
      run->ResetLost();
    } else if (action == "AFTER_ISAD") {
      fields[0] == "CORE_FAIL" ? run->ResetLostAfterIS() : run->ProcessFinish();
    }
  }

  void SetMode(const std::string& wanted) {
    mode = wanted;
    if (wanted == "lobby") run->Pause(false);
    if (wanted == "ingame_resume_symbol_collect") {
      run->Pause(false);
      run->ProcessFinishSymbol();
    }
    if (wanted != "attack" && wanted != "steal") return;
    // No raid is played. Half a second later the run continues with fixed results, so a test has
    // to run at least that long to see them.
    CallAfter(this, Seconds(0.5), [this, wanted] {
      run->Pause(false);
      wanted == "attack" ? run->OnAttackDone(300) : run->OnStealDone(100, 200);
    });
  }
};

// Loads the scene of the tower. The player has completed all lessons.
class RoundTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    // This function runs for each suite, but a local static is initialized once, so the scenes are
    // added a single time.
    static const bool once = (scenes::AddAll(), true);
    EXPECT_TRUE(once);
  }

  explicit RoundTest(bool hasController = false) {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "rounds");
    Preferences::DeleteAll();
    Random::Shared() = Random(1);
    PlayerInfo& player = PlayerInfo::Instance();
    player.LoadData(false);  // as at each start; from then on changes are stored
    player.ResetAllData();
    player.attackTutorial = player.stealTutorial = "DONE";
    player.autoPlayTutorial = "autoPlay";
    player.energyResource.Add(1000, true);
    GameObject& services = Scenes::Active().AddObject("Services");
    services.Add<SkinDatabase>().loadAssets = scenes::LoadSkins;
    // Has to precede the load, so that the skins survive the change of scene.
    services.KeepBetweenScenes();
    Scenes::Load("VortelTower");
    while (!First<VortelMasterCore>()) Loop::RunFrame(frame);
    // Otherwise two controllers would answer each command.
    if (!hasController) First<VortelMaster>()->Object().Destroy();
    GameObject& object = Scenes::Active().AddObject("Rounds");
    // Stays inactive until `run` and `leads` are set, because the answers to commands use both.
    object.SetActive(false);
    rounds = object.Add<Rounds>();
    rounds->run = First<VortelMasterCore>();
    rounds->leads = !hasController;
    object.SetActive(true);
    if (!hasController) rounds->run->Reset();
  }
  ~RoundTest() override {
    Autoplay::isOn = false;
    // Done in the destructor, so it also happens when a failed ASSERT leaves a test early.
    Economy::Current() = economy_;
    RaidData::Current() = raids_;
    Loop::Quit();
  }

  static void Run(double seconds) {
    for (double time = 0; time < seconds; time += frame) Loop::RunFrame(frame);
  }
  template <class Condition>
  static bool RunUntil(double atMost, Condition condition) {
    // The condition is called before each frame and once more for the result, so it must bear
    // repeated calls. If it holds at once, no frame runs.
    for (double time = 0; time < atMost && !condition(); time += frame) Loop::RunFrame(frame);
    return condition();
  }
  static Tower& Disks() { return *First<Tower>(); }
  static void ChooseBet(int multiplier) {
    PlayerInfo& player = PlayerInfo::Instance();
    // Takes at least one step, and ends only if the choice reaches this multiplier.
    do player.SetNextBetMultiplier();
    while (player.betMultiplier.GetMultiplier() != multiplier);
  }
  void Play() { GSEvents::Tower().TriggerEvent("CORE", "PLAY"); }

  Ref<Rounds> rounds;

 private:
  const Economy economy_ = Economy::Current();  // tests change them
  const RaidData raids_ = RaidData::Current();
};

}  // namespace game
