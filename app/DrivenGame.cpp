#include "app/DrivenGame.h"

#include <sys/resource.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <thread>

#include "base/MainThread.h"
#include "base/Random.h"
#include "base/SharedTask.h"
#include "engine/Loop.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/Gallery.h"
#include "engine/platform/SoundDevice.h"
#include "engine/platform/States.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "game/home/settings/PlayerConsent.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/TrustedTimeService.h"
#include "server/core/INakamaServer.h"
#include "server/core/calls/InFlightRequestGate.h"
#include "server/core/settings/NakamaSettings.h"

namespace app {
using namespace engine;

static constexpr double frameTime = 1.0 / 60;
static constexpr double almostNothing = 0.01;  // as a share of a frame; a smaller remainder is a rounding error

namespace {
// Blocks all calls to the server while the device is offline.
class Network : public server::ICallInterceptor {
 public:
  inline static std::atomic<bool> isThere = true;
  std::shared_ptr<server::ICall> Intercept(server::CallContext context, server::Message request,
                                           const std::shared_ptr<server::ICallInvoker>& next) override {
    if (isThere) return next->Start(std::move(context), std::move(request));
    constexpr int networkUnreachable = 10051;
    throw base::RpcError(static_cast<int>(server::StatusCode::Unavailable), "the device has no network",
                         std::make_exception_ptr(base::SocketError("Network is unreachable", networkUnreachable)));
  }
};
}  // namespace

DrivenGame::DrivenGame(std::function<void()> start) : start_(std::move(start)) {}

// The highest memory use of the game so far, in megabytes. Includes the software renderer.
static long MostMemory() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return usage.ru_maxrss / 1024;
}

// The growth of MostMemory since the first call.
static long GrownMemory() {
  static const long before = MostMemory();
  return MostMemory() - before;
}

void DrivenGame::Start() {
  started_ = true;
  base::MainThread::Adopt();
  base::Random::Shared() = base::Random::OfDecoration() = base::Random(seed);
  base::Date::Pretend(date);
  base::StepTasks(0);
  sdk::TrustedTimeService::Pretend();
  Scenes::CountWork(true);
  Device::Pretend(language, online);
  game::PlayerConsent::Debug::country = country;
  Gallery::Pretend(photo);
  SetSize(size_.x, size_.y);
  Graphics::SetDrawing(false);
  Network::isThere = online;
  sdk::MorvikTevlaServices::WhenServiceRegistered<server::INakamaServer>(
      [](const auto& server) { server->AddInterceptor(std::make_shared<Network>()); });
  if (const char* server = std::getenv("TOWER_SERVER")) server::NakamaSettings::Pretend(server);
  States::Add("memory", MostMemory);
  States::Add("grown", GrownMemory);
  States::Add("calm", Graphics::CalmFor);
  States::Add("signedin", [] {  // 1 while the player is signed in to the game's server
    const auto server = sdk::MorvikTevlaServices::TryGet<server::INakamaServer>();
    return server && server->IsAuthenticated() ? 1 : 0;
  });
  start_();
}

void DrivenGame::SetOnline(bool isOnline) {
  Network::isThere = online = isOnline;
  if (started_) Device::Pretend(language, online);
}

// The window for pictures keeps its first size; only the picture changes.
void DrivenGame::SetSize(float width, float height) {
  size_ = {std::min(width, std::round(height * Window::widest)), height};
  Window::Pretend(static_cast<int>(size_.x), static_cast<int>(size_.y));
  Window::SetPictureSize(size_);
}

void DrivenGame::RunFrame() {
  if (!started_) Start();
  const double before = frames_, seconds = nextFrame_ * frameTime;
  MovePlayer();
  Pass(seconds, Loop::RunFrame);
  sound.Hear(SoundDevice::Step(seconds));
  DrawNextFrame();
  if (filmStep_ > 0 && std::floor(frames_ / filmStep_) > std::floor(before / filmStep_)) TakePicture();
}

// The finger moves on during a long frame, using what the player saw before it.
void DrivenGame::MovePlayer() {
  if (!player) return;
  player->Look();
  for (double left = nextFrame_; left > almostNothing; --left) {
    player->Move(finger, static_cast<float>(std::min(left, 1.0) * frameTime));
  }
}

void DrivenGame::SetFrames(double shortest, double longest) {
  if (shortest <= 0 || longest < shortest)
    throw std::invalid_argument("the length of a frame must be above 0, and the second length at least the first");
  shortestFrame_ = shortest / 1000 / frameTime;
  longestFrame_ = longest / 1000 / frameTime;
  lengths_ = base::Random(seed);
  DrawNextFrame();
}

void DrivenGame::DrawNextFrame() {
  constexpr int hitches = 150;  // one frame in so many
  constexpr double hitch = 0.3 / frameTime;
  nextFrame_ = shortestFrame_;
  if (shortestFrame_ == longestFrame_) return;
  nextFrame_ += (longestFrame_ - shortestFrame_) * lengths_.Real();
  if (lengths_.Below(hitches) == 0) nextFrame_ = std::max(nextFrame_, hitch);
}

void DrivenGame::Film(const std::string& folder, double seconds) {
  film_ = folder;
  filmStep_ = FramesIn(seconds);
}

void DrivenGame::TakePicture() {
  Draw();
  std::filesystem::create_directories(film_);
  Graphics::SavePicture(film_ + "/" + std::to_string(date.Ticks()) + ".png");  // continues the film after a restart
}

// Waits for the server, which answers in real time. The game stands still while it waits. If the server is silent,
// later waits are very short. TOWER_SERVER_PATIENCE is the number of seconds after which a server counts as silent, 1
// by default.
static void WaitForServer() {
  using Seconds = std::chrono::duration<double>;
  static const char* const wanted = std::getenv("TOWER_SERVER_PATIENCE");
  static const Seconds patience(wanted ? std::atof(wanted) : 1);
  constexpr Seconds impatience(0.001);
  static Seconds longest = patience;
  std::this_thread::sleep_for(impatience);
  const auto start = std::chrono::steady_clock::now();
  server::InFlightRequestGate::Process().WaitForShortRequests(longest.count());
  const bool isSilent = std::chrono::steady_clock::now() - start >= longest;
  longest = isSilent ? impatience : patience;
}

void DrivenGame::Pass(double seconds, void (*run)(double seconds)) {
  static const bool hasServer = std::getenv("TOWER_SERVER") != nullptr;
  if (hasServer) WaitForServer();
  frames_ += seconds / frameTime;
  date = date.AddSeconds(seconds);
  base::Date::Pretend(date);
  run(seconds);
  base::StepTasks(seconds);
}

void DrivenGame::Draw() {
  if (!started_) RunFrame();
  if (Graphics::IsOpen()) return;
  Window::Open("Tower", static_cast<int>(size_.x), static_cast<int>(size_.y), true);
  Graphics::Open();
}

void DrivenGame::Leave(double seconds) {
  if (!started_) Start();
  World::Focus(false);
  World::Pause(true);
  const double work = std::min(seconds, Loop::hiddenSeconds);
  for (int left = FramesIn(work); left > 0; --left) {
    Pass(frameTime, [](double) { Loop::WorkHidden(); });
  }
  date = date.AddSeconds(std::max(seconds - work - frameTime, 0.0));
  base::Date::Pretend(date);
  World::Pause(false);
  World::Focus(true);
  rest_.End();
  Pass(frameTime, Loop::RunFrame);
}

void DrivenGame::Idle(double seconds) {
  constexpr double longWait = 1;
  const double end = frames_ + FramesIn(seconds);
  while (frames_ < end) {
    if (rest_.AfterFrame() != Rest::Kind::Still) {
      RunFrame();
      continue;
    }
    Pass(longWait, [](double standingStill) {
      constexpr double instant = 1e-5;
      Clock::StandStill(standingStill);
      Loop::RunFrame(instant);
    });
  }
}

void DrivenGame::RunFrames(double seconds, const std::function<bool()>& isDone) {
  for (double left = FramesIn(seconds); left > almostNothing && !(isDone && isDone());) {
    left -= nextFrame_;
    RunFrame();
  }
}

int DrivenGame::FramesIn(double seconds) { return base::RoundToInt(seconds / frameTime); }

void DrivenGame::End() {
  if (!started_) Start();
  Graphics::Close();
  base::ReleaseTasks();  // Quit waits for some of these tasks between two frames
  Loop::Quit();
  Window::Close();
}

void DrivenGame::Tap(base::Vec2 place) {
  const auto resting = std::exchange(player, {});
  finger.Press(place);
  RunFrames(0.05);
  finger.Release();
  RunFrame();
  player = resting;
}

void DrivenGame::Drag(base::Vec2 target, double seconds) {
  const auto resting = std::exchange(player, {});
  const base::Vec2 from = finger.Place();
  const double frames = std::max(FramesIn(seconds), 1);
  for (double passed = nextFrame_; passed < frames + almostNothing; passed += nextFrame_) {
    finger.MoveTo(from + (target - from) * (static_cast<float>(passed) / static_cast<float>(frames)));
    RunFrame();
  }
  finger.MoveTo(target);  // arrives within the next frame
  player = resting;
}

}  // namespace app
