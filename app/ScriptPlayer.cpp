#include "app/ScriptPlayer.h"

#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <map>
#include <stdexcept>

#include "app/Bench.h"
#include "app/DrivenGame.h"
#include "app/IslandPlayer.h"
#include "app/LevelPlayer.h"
#include "app/RandomPlayer.h"
#include "app/Seen.h"
#include "engine/input/Input.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Notifications.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/island/panels/SimulatedStore.h"
#include "sdk/ads/SimulatedAds.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"
#include "sdk/identity/stickyid/LocalIdentityPlugin.h"
#include "sdk/lyr/SimulatedLyr.h"

namespace app {
using namespace engine;

namespace {
class ScriptPlayer {
 public:
  ScriptPlayer(const Script& script, Progress& progress, const std::function<void()>& startGame)
      : script_(script), progress_(progress), game_(startGame) {
    sdk::SimulatedGoogleSignIn::Debug::answer = sdk::SimulatedGoogleSignIn::Answer::FirstPerson;
  }
  int Play();

  struct Command {
    void (ScriptPlayer::*run)(const Line& line);
    std::size_t leastWords, mostWords;  // not counting the command itself
    // Settings are allowed only before the first frame, switches at any time. Both still apply after a restart.
    enum Kind { Step, Setting, Switch } kind = Step;
  };
  static const std::map<std::string, Command>& Commands();

 private:
  static std::string FileIn(const Line& line) {
    Files::Read(line.words[1]);  // throws if there is no such file: the game would ignore that
    return line.words[1];
  }

  void Size(const Line& line) { game_.SetSize(Fraction(line, 1), Fraction(line, 2)); }
  void Notch(const Line& line) { Device::PretendInsets({.bottom = Fraction(line, 2), .top = Fraction(line, 1)}); }
  void Seed(const Line& line) { game_.seed = static_cast<int>(line.Number(1)); }
  void Date(const Line& line) { game_.date = base::Date::Parse(line.words[1]); }
  void Language(const Line& line) { game_.language = line.words[1]; }
  void Country(const Line& line) { game_.country = line.words[1]; }
  void Net(const Line& line) { game_.SetOnline(IsOn(line.words[1])); }
  void Adverts(const Line& line);
  void Store(const Line& line);
  void Id(const Line& line) { sdk::LocalIdentityPlugin::Debug::blockStoreSeconds = line.Number(1); }
  void Tuning(const Line& line) { Files::SetTuningFile(line.words[1] == "none" ? "" : FileIn(line)); }
  void World(const Line& line) {
    game::RemoteConfigsLoader::WorldTable = std::filesystem::relative(FileIn(line), Files::AssetFolder());
  }
  void Photo(const Line& line) { game_.photo = line.words[1]; }
  void Data(const Line& line) {
    const std::filesystem::path folder = line.words[1];
    Files::SetPlayerFolder(folder.has_parent_path() ? std::filesystem::absolute(folder) : folder_ / folder);
  }

  void Frames(const Line& line) { game_.SetFrames(line.Number(1), line.Number(line.words.size() - 1)); }
  void Wait(const Line& line) { game_.RunFrames(line.Number(1)); }
  void Idle(const Line& line) { game_.Idle(line.Number(1)); }
  void Until(const Line& line);
  void Expect(const Line& line);

  void Tap(const Line& line);
  void Press(const Line& line);
  void Move(const Line& line) { game_.Drag({Fraction(line, 1), Fraction(line, 2)}, line.Number(3)); }
  void Release(const Line&);
  void TakeFinger(const Line& line);
  void Pinch(const Line& line);
  void Autoplay(const Line& line);
  void Back(const Line&);
  void Type(const Line& line);
  void Platform(const Line& line);
  void Reminders(const Line& line);
  void Leave(const Line& line) { game_.Leave(line.Number(1)); }
  void NewContext(const Line&);
  void Trouble(const Line& line) { MakeTrouble(game_, line.Number(1)); }
  void Rounds(const Line& line) { PlayRounds(game_, static_cast<int>(line.Number(1))); }
  void Reached(const Line& line) { ComeToLevel(game_, static_cast<int>(line.Number(1))); }
  void Level(const Line& line) { GoToLevel(game_, static_cast<int>(line.Number(1))); }
  void Next(const Line& line) { LeaveWin(game_, line.Number(1)); }
  void Win(const Line& line) { WinLevel(game_, line.Number(1)); }

  void Shot(const Line& line);
  void Film(const Line& line) { game_.Film(line.words[1], line.Number(2)); }
  void Record(const Line& line) { line.words[1] == "off" ? game_.sound.End() : game_.sound.Begin(line.words[1]); }
  void Print(const Line& line);
  void Tree(const Line& line);
  void Bench(const Line& line);

  void Run(const Line& line);
  void Set(const Line& line);
  void Restart(const Line&);
  void Kill(const Line&);

  static bool IsOn(const std::string& word);
  static float Fraction(const Line& line, std::size_t word) { return static_cast<float>(line.Number(word)); }
  static Thing ThingIn(const Line& line, std::size_t end);
  void TakeUp();  // applies the settings of all lines before this start of the game
  void GoOnAfterThis();

  const Script& script_;
  Progress& progress_;
  const std::filesystem::path folder_ = Files::PlayerFolder();  // the folder of this run
  DrivenGame game_;
};

const std::map<std::string, ScriptPlayer::Command>& ScriptPlayer::Commands() {
  using enum Command::Kind;
  static const std::map<std::string, Command> commands = {
      {"size", {&ScriptPlayer::Size, 2, 2, Switch}},
      {"notch", {&ScriptPlayer::Notch, 2, 2, Switch}},
      {"seed", {&ScriptPlayer::Seed, 1, 1, Setting}},
      {"date", {&ScriptPlayer::Date, 1, 1, Setting}},
      {"lang", {&ScriptPlayer::Language, 1, 1, Setting}},
      {"country", {&ScriptPlayer::Country, 1, 1, Setting}},
      {"net", {&ScriptPlayer::Net, 1, 1, Switch}},
      {"adverts", {&ScriptPlayer::Adverts, 1, 1, Switch}},
      {"store", {&ScriptPlayer::Store, 1, 1, Switch}},
      {"id", {&ScriptPlayer::Id, 1, 1, Setting}},
      {"tuning", {&ScriptPlayer::Tuning, 1, 1, Setting}},
      {"world", {&ScriptPlayer::World, 1, 1, Setting}},
      {"photo", {&ScriptPlayer::Photo, 1, 1, Setting}},
      {"platform", {&ScriptPlayer::Platform, 1, 2, Switch}},
      {"reminders", {&ScriptPlayer::Reminders, 1, 1, Switch}},
      {"data", {&ScriptPlayer::Data, 1, 1, Setting}},
      {"frames", {&ScriptPlayer::Frames, 1, 2, Switch}},
      {"wait", {&ScriptPlayer::Wait, 1, 1}},
      {"idle", {&ScriptPlayer::Idle, 1, 1}},
      {"until", {&ScriptPlayer::Until, 3, 6}},
      {"expect", {&ScriptPlayer::Expect, 2, 5}},
      {"tap", {&ScriptPlayer::Tap, 1, 2}},
      {"press", {&ScriptPlayer::Press, 2, 2}},
      {"move", {&ScriptPlayer::Move, 3, 3}},
      {"release", {&ScriptPlayer::Release, 0, 0}},
      {"finger", {&ScriptPlayer::TakeFinger, 1, 1}},
      {"trouble", {&ScriptPlayer::Trouble, 1, 1}},
      {"reached", {&ScriptPlayer::Reached, 1, 1}},
      {"level", {&ScriptPlayer::Level, 1, 1}},
      {"next", {&ScriptPlayer::Next, 1, 1}},
      {"win", {&ScriptPlayer::Win, 1, 1}},
      {"rounds", {&ScriptPlayer::Rounds, 1, 1}},
      {"back", {&ScriptPlayer::Back, 0, 0}},
      {"leave", {&ScriptPlayer::Leave, 1, 1}},
      {"newcontext", {&ScriptPlayer::NewContext, 0, 0}},
      {"pinch", {&ScriptPlayer::Pinch, 4, 4}},
      {"autoplay", {&ScriptPlayer::Autoplay, 1, 2}},
      {"shot", {&ScriptPlayer::Shot, 1, 1}},
      {"film", {&ScriptPlayer::Film, 2, 2, Switch}},
      {"record", {&ScriptPlayer::Record, 1, 1}},
      {"print", {&ScriptPlayer::Print, 1, 2}},
      {"tree", {&ScriptPlayer::Tree, 0, 1}},
      {"bench", {&ScriptPlayer::Bench, 1, 2}},
      {"run", {&ScriptPlayer::Run, 1, 9}},
      {"set", {&ScriptPlayer::Set, 4, 4}},
      {"restart", {&ScriptPlayer::Restart, 0, 0}},
      {"kill", {&ScriptPlayer::Kill, 0, 0}},
      {"type", {&ScriptPlayer::Type, 1, 1}},
  };
  return commands;
}

int ScriptPlayer::Play() {
  TakeUp();
  for (; progress_.line < script_.lines.size(); ++progress_.line) {
    const Line& line = script_.lines[progress_.line];
    if (line.IsEmpty()) continue;
    try {
      const Command& command = Commands().at(line.words[0]);
      const bool isLate = command.kind == Command::Setting && game_.HasStarted();
      if (isLate)
        throw std::runtime_error("this command is only allowed before the first frame, and the game already runs");
      (this->*command.run)(line);
      std::fflush(stdout);
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s:%d: %s\n  %s\nscene: %s\ninterface:\n%s", script_.path.c_str(), line.number,
                   line.text.c_str(), error.what(), SceneNames().c_str(), DescribeInterface().c_str());
      return 1;
    }
  }
  game_.End();
  return 0;
}

void ScriptPlayer::TakeUp() {
  for (std::size_t i = 0; i < progress_.line; ++i) {
    const Line& line = script_.lines[i];
    if (line.IsEmpty() || Commands().at(line.words[0]).kind == Command::Step) continue;
    (this->*Commands().at(line.words[0]).run)(line);
  }
  if (progress_.starts > 0) game_.date = base::Date::FromTicks(progress_.date);
  game_.seed += progress_.starts;  // so that each start draws other random numbers
}

bool ScriptPlayer::IsOn(const std::string& word) {
  if (word != "on" && word != "off") throw std::invalid_argument("'" + word + "' is neither on nor off");
  return word == "on";
}

Thing ScriptPlayer::ThingIn(const Line& line, std::size_t end) {
  const std::string& kind = line.words[1];
  const bool hasValue = kind == "pref" || kind == "state";
  if (hasValue ? end < 4 : end != 3)
    throw std::invalid_argument(hasValue ? "a value is missing" : "a name is needed, and nothing else");
  return {kind, line.words[2], line.Rest(3, end)};
}

// The state's scene may still be loading.
bool HoldsYet(const Thing& thing) {
  try {
    return thing.Holds();
  } catch (const std::exception&) {
    return false;
  }
}

void ScriptPlayer::Until(const Line& line) {
  const std::size_t last = line.words.size() - 1;
  const Thing thing = ThingIn(line, last);
  game_.RunFrames(line.Number(last), [&] { return HoldsYet(thing); });
  if (!thing.Holds()) throw std::runtime_error("this did not happen in time; the present value is " + thing.Present());
}

void ScriptPlayer::Expect(const Line& line) {
  const Thing thing = ThingIn(line, line.words.size());
  if (!thing.Holds()) throw std::runtime_error("the present value is " + thing.Present());
}

void ScriptPlayer::Tap(const Line& line) {
  if (line.words.size() == 3) {
    return line.words[1] == "random" ? TapRandomly(game_, line.Number(2))
                                     : game_.Tap({Fraction(line, 1), Fraction(line, 2)});
  }
  const auto seen = LookFor(game_, line.words[1]);
  if (!seen) throw std::runtime_error("this control is not visible, or disabled");
  game_.Tap(MiddleOf(*seen));
}

void ScriptPlayer::Press(const Line& line) {
  game_.finger.Press({Fraction(line, 1), Fraction(line, 2)});
  game_.RunFrame();
}

void ScriptPlayer::Release(const Line&) {
  game_.finger.Release();
  game_.RunFrame();
}

void ScriptPlayer::TakeFinger(const Line& line) {
  const double number = line.Number(1);
  if (number != 1 && number != 2) throw std::invalid_argument("the finger must be 1 or 2");
  if (number != game_.finger.Number()) std::swap(game_.finger, game_.otherFinger);
}

void ScriptPlayer::Pinch(const Line& line) {
  const base::Vec2 screen = Device::ScreenSize(), place{Fraction(line, 1) * screen.x, Fraction(line, 2) * screen.y};
  const int frames = std::max(game_.FramesIn(line.Number(4)), 1);
  const float step = std::pow(Fraction(line, 3), 1 / static_cast<float>(frames));
  for (int i = 0; i < frames; ++i) {
    engine::Input::ReportPinch(place, {}, step);
    game_.RunFrame();
  }
}

void ScriptPlayer::Back(const Line&) {
  engine::Input::ReportBackKey();
  game_.RunFrame();
}

void ScriptPlayer::Type(const Line& line) {
  constexpr std::size_t longest = 200;
  engine::Input::ReportText(std::string(longest, '\b') + line.words[1] + "\n");
  game_.RunFrames(0.05);
}

void ScriptPlayer::Autoplay(const Line& line) {
  const bool byFinger = line.words.size() == 3;
  game_.player.reset();
  game_.finger.Release();
  engine::Autoplay::loses = line.words[1] == "lose";
  engine::Autoplay::isOn = !byFinger && (engine::Autoplay::loses || IsOn(line.words[1]));
  if (!byFinger) return;
  if (!engine::Autoplay::FindWay) throw std::runtime_error("the simulated finger can only play in a level");
  game_.player.emplace(Fraction(line, 1), Fraction(line, 2), game_.seed);
}

void ScriptPlayer::Adverts(const Line& line) {
  using enum sdk::SimulatedLyr::Answers;
  const bool isNone = line.words[1] == "none";
  sdk::SimulatedAds::Debug::hasNone = isNone;
  sdk::SimulatedLyr::Debug::answers = isNone ? None : Well;
  sdk::SimulatedAds::Debug::delay = isNone ? 0 : line.Number(1);
}

void ScriptPlayer::Store(const Line& line) {
  using game::SimulatedStore;
  using enum SimulatedStore::Payment;
  const std::string& answer = line.words[1];
  const auto payment = answer == "refuse" ? Refused : answer == "later" ? MadeLater : Made;
  SimulatedStore::Debug::payment = payment;
  SimulatedStore::Debug::seconds = payment == Made ? line.Number(1) : 1;
}

void ScriptPlayer::Platform(const Line& line) {
  using sdk::SimulatedGoogleSignIn;
  using Answer = SimulatedGoogleSignIn::Answer;
  static const std::map<std::string, Answer> answers = {{"person 1", Answer::FirstPerson},
                                                        {"person 2", Answer::SecondPerson},
                                                        {"sheet", Answer::Sheet},
                                                        {"cancel", Answer::Cancel},
                                                        {"timeout", Answer::Timeout}};
  const auto answer = answers.find(line.Rest(1, line.words.size()));
  if (answer == answers.end())
    throw std::invalid_argument("the answer must be person 1, person 2, sheet, cancel or timeout");
  SimulatedGoogleSignIn::Debug::answer = answer->second;
}

void ScriptPlayer::Reminders(const Line& line) {
  using enum Notifications::Permission;
  static const std::map<std::string, Notifications::Permission> answers = {
      {"open", Requested}, {"allowed", Allowed}, {"denied", Denied}};
  const auto answer = answers.find(line.words[1]);
  if (answer == answers.end()) throw std::invalid_argument("the answer must be open, allowed or denied");
  Notifications::Pretend(answer->second);
}

void ScriptPlayer::NewContext(const Line&) {
  game_.Draw();
  Window::LoseContext();
}

void ScriptPlayer::Shot(const Line& line) {
  game_.Draw();
  const std::filesystem::path folder = std::filesystem::path(line.words[1]).parent_path();
  if (!folder.empty()) std::filesystem::create_directories(folder);
  Graphics::SavePicture(line.words[1]);
}

void ScriptPlayer::Print(const Line& line) {
  const std::string name = line.words.size() > 2 ? line.words[2] : "";
  std::puts((line.Rest(1, line.words.size()) + ": " + Thing(line.words[1], name).Present()).c_str());
}

void ScriptPlayer::Tree(const Line& line) {
  const std::string tree = DescribeInterface();
  line.words.size() > 1 ? Files::Write(line.words[1], tree) : void(std::fputs(tree.c_str(), stdout));
}

void ScriptPlayer::Bench(const Line& line) {
  game_.Draw();
  const double end = game_.Frames() + game_.FramesIn(line.Number(1));
  app::Bench(line.words.size() > 2 ? line.words[2] : "", [this, end] {
    game_.RunFrame();
    return game_.Frames() + 0.5 < end;
  });
}

void ScriptPlayer::Run(const Line& line) {
  std::vector<std::string> words(line.words.begin() + 1, line.words.end());
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  pid_t program = 0;
  int status = posix_spawnp(&program, arguments[0], nullptr, nullptr, arguments.data(), environ);
  if (status == 0) waitpid(program, &status, 0);
  if (status != 0) throw std::runtime_error("the program failed");
}

void ScriptPlayer::Set(const Line& line) {
  const std::string &key = line.words[2], &type = line.words[3];
  if (line.words[1] != "pref") throw std::invalid_argument("`set` must be followed by `pref`");
  if (type == "int") return Preferences::Set(key, static_cast<int>(line.Number(4)));
  if (type == "float") return Preferences::Set(key, Fraction(line, 4));
  if (type == "text") return Preferences::Set(key, line.words[4]);
  throw std::invalid_argument("'" + type + "' must be int, float or text");
}

void ScriptPlayer::GoOnAfterThis() {
  ++progress_.line;
  progress_.date = game_.date.Ticks();
  progress_.goesOn = true;
}

void ScriptPlayer::Restart(const Line&) {
  game_.End();
  GoOnAfterThis();
  _exit(0);
}

void ScriptPlayer::Kill(const Line&) {
  GoOnAfterThis();
  raise(SIGKILL);
}

}  // namespace

void CheckCommand(const Line& line) {
  const auto command = ScriptPlayer::Commands().find(line.words[0]);
  if (command == ScriptPlayer::Commands().end()) throw std::invalid_argument("unknown command '" + line.words[0] + "'");
  const std::size_t count = line.words.size() - 1;
  if (count < command->second.leastWords) throw std::invalid_argument("a word is missing after the command");
  if (count > command->second.mostWords) throw std::invalid_argument("there are too many words after the command");
}

int PlayScript(const Script& script, Progress& progress, const std::function<void()>& startGame) {
  return ScriptPlayer(script, progress, startGame).Play();
}

}  // namespace app
