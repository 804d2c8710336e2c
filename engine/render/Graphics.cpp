#include "engine/render/Graphics.h"

#include <limits>
#include <memory>
#include <numbers>
#include <optional>

#include "engine/platform/Clock.h"
#include "engine/platform/Stopwatch.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/FeverSky.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Painter.h"
#include "engine/scene/Template.h"
#include "engine/ui/Interface.h"
#include "engine/ui/SpriteAtlas.h"

namespace engine {
using base::Color;
using base::Vec3;

namespace {
// How rings bend under the ball.
struct Bounce {
  std::array<float, 4> hit{}, parameters{0, 1, 1, 1};
  std::array<float, 4> time{}, speed{}, flash{};  // only the first component of each is used
};

// The picture from which the screen dissolves.
struct Kept {
  double since = -1;      // real time of its capture
  double fadesFrom = -1;  // the real time at which the picture begins to fade; before it, the picture covers everything
  float seconds = 0;
  float Alpha() const {
    if (since < 0) return 0;
    const double gone = Clock::RealTime() - fadesFrom;
    return seconds <= 0 ? 0 : std::clamp(1 - static_cast<float>(gone) / seconds, 0.0f, 1.0f);
  }
};

struct BallOnLand {
  Vec3 center;
  float radius;
  Color below;
};

// Changes only when something appears, vanishes or moves.
struct Scenery {
  std::array<float, 16> toClip{};
  std::size_t things = 0;
  bool operator==(const Scenery&) const = default;
};

struct State {
  std::unique_ptr<Painter> painter;  // null while there is no window
  int context = 0;                   // the painter's OpenGL context
  bool draws = true;
  bool isLookedAt = false;  // SavePicture needs the picture
  bool hidesWorld = false;
  double painted = -1;  // real time
  // Also true for the first picture on a screen. The world is covered at that time, and the picture appears sooner
  // without it.
  bool HidesWorld() const { return hidesWorld || (gl::loadsAll && painted < 0); }
  Graphics::Counts counts;

  std::optional<RunLight> nextRun, run;
  std::optional<BallOnLand> nextBall, ball;
  Bounce bounce;
  bool throwsShadows = true;
  float shadowDistance = std::numeric_limits<float>::max();
  Kept kept;
  Scenery scenery;
  double changed = 0;      // real time
  double withoutFire = 0;  // game time
  DrawList list;
  Effects effects;
  Frame frame;
  Sky::Look sky;
};
State& Now() {
  static State& state = *new State;  // outlives static objects
  return state;
}

Vec3 ToVec3(Color color) { return {color.r, color.g, color.b}; }

CameraView SeenNow() {
  const base::Ref<Camera> camera = Camera::Main();
  const base::Vec2 size = Window::Size();
  return camera ? camera->Seen() : CameraView({}, {}, 60, size.x / size.y);
}

void SetSun(Frame& frame, const CameraView& view, const base::Ref<Light>& sun) {
  const Vec3 level = Cross(view.right, Vec3::Up);  // the camera's direction without its tilt
  frame.light = sun ? -sun->Place().Forward() : (view.right * -0.38f + Vec3{0, 0.80f, 0} - level * 0.46f).Normalized();
  const Color color = sun ? sun->Color() : Color::White;
  const float strength = sun ? sun->Intensity() : 1;
  frame.sun = {1.12f * color.r * strength, 1.07f * color.g * strength, color.b * strength};
}

void SetRun(Frame& frame, const RunLight& run, const RingShadows& rings) {
  frame.ball = run.ball;
  frame.ballRadius = run.ballRadius;
  frame.fever = run.fever;
  frame.fog = base::Mix(1, 0.45f, run.fever);
  frame.clouds = 1;
  frame.height = run.height;
  frame.ringCount = static_cast<float>(rings.Count());
  frame.ringHeights = rings.Heights();
}

void SetBounce(Frame& frame, const Bounce& bounce) {
  frame.hit = {bounce.hit[0], bounce.hit[1], bounce.hit[2]};
  frame.fatal = bounce.flash[0];
  const auto [amount, x, y, z] = bounce.parameters;
  if (amount == 0 || x <= 0 || y <= 0 || z <= 0) return;
  // The amount follows from the ball's speed. At the usual speed of 5, the ball has half of it left when the ring
  // should be back in place.
  constexpr float usual = 1.35f, deepest = 0.4f;
  const float strength = std::abs(amount) / usual;
  const float since = std::max(static_cast<float>(Clock::GameTime()) - bounce.time[0], 0.0f);
  frame.pressed = deepest * std::min(strength, 3.0f) *
                  std::pow(std::min(strength, 1.0f), std::max(bounce.speed[0], 1.0f)) *
                  std::exp(-since * bounce.speed[0] / 3);
  frame.pressReach = {x, y, z};
}

// Draws only the template's object, without the world.
gl::Pixels TakePortrait(const Template& thing, float reach, int pixels, float turned) {
  constexpr float degree = std::numbers::pi_v<float> / 180, opening = 20, tilt = 21;
  const base::Rotation turn = base::Rotation::Euler(tilt, -turned, 0);
  const CameraView view(turn * Vec3{0, 0, -reach / std::tan(opening / 2 * degree)}, turn, opening, 1);
  DrawList list;
  list.GatherOnly(thing.Prototype(), view);
  Frame frame;
  frame.toClip = view.ToClip();
  frame.eye = view.eye;
  frame.right = view.right;
  frame.up = view.up;
  frame.skyTop = ToVec3(Color::Hex("6A4BFF"));
  frame.skyBottom = frame.ringColor = ToVec3(Color::Hex("FFC9E6"));
  frame.screen = {static_cast<float>(pixels), static_cast<float>(pixels)};
  SetSun(frame, view, nullptr);  // independent of the scene's sun
  return Now().painter->Portray(list, frame);
}

// Rounds to steps, because the sky is painted again for each value.
float TurnOf(const Material& sky) {
  constexpr float steps = 64;
  static const std::string turns = "_HorizontalGradient";  // too long for a string without heap memory
  if (sky.Number(turns) <= 0) return 0;
  return 1 + std::round(sky.Number("_LevelProgress") * steps) / steps;
}

// Does everything up to the first GL call.
void Prepare(State& state) {
  const CameraView view = SeenNow();
  if (state.HidesWorld()) {
    state.list = {};
    state.effects = {};
    state.run.reset();
  } else {
    state.list.Gather(view, state.run ? &*state.run : nullptr, state.throwsShadows ? state.shadowDistance : 0);
    state.effects.Gather(view);
  }

  const Material& sky = state.list.Sky() ? *state.list.Sky() : Material::Named("sky");
  const float fever = state.run ? state.run->fever * (1 - state.run->ownSky) : 0;
  static const Color dawn = Color::Hex("FFB0DC");
  // Blends by way of pink, since a direct blend of blue and orange would be grey.
  const Color bottom = Mix(Mix(sky.Color("_BottomColor"), dawn, fever), Mix(dawn, FeverSky::Bottom, fever), fever);
  state.sky = {Mix(sky.Color("_TopColor"), FeverSky::Top, fever),
               bottom,
               fever,
               sky.Number("_GradientRange"),
               !state.run || state.run->clouds,
               TurnOf(sky)};

  state.frame = {};
  state.frame.toClip = view.ToClip();
  state.frame.eye = view.eye;
  state.frame.right = view.right;
  state.frame.up = view.up;
  constexpr double period = 40 * std::numbers::pi;  // see assets/shaders/frame.glsl
  state.frame.seconds = static_cast<float>(std::fmod(Clock::GameTime(), period));
  if (!state.list.HasFire()) state.withoutFire = Clock::GameTime();
  state.frame.burning = static_cast<float>(Clock::GameTime() - state.withoutFire);
  state.frame.skyTop = ToVec3(state.sky.top);
  state.frame.skyBottom = ToVec3(state.sky.bottom);
  state.frame.ringColor = ToVec3(Material::Named("ring").Color("_MidColor"));
  state.frame.screen = Window::Size();
  SetSun(state.frame, view, Light::Sun());
  state.frame.ground = Ground::Area(state.list.OnGround(), state.frame.light);
  SetBounce(state.frame, state.bounce);
  if (state.ball) {
    const auto [center, radius, below] = *state.ball;
    const Vec3 shadow = center - state.frame.light * (center.y / state.frame.light.y);
    state.frame.ball = center;
    state.frame.ballShadow = {shadow.x, shadow.z};
    state.frame.ballRadius = radius;
    state.frame.ringColor = ToVec3(below);
  }
  if (state.run) SetRun(state.frame, *state.run, state.list.Rings());
}

void Paint(State& state, Painter::Quality quality) {
  Interface::AskForPictures();
  SpriteAtlas::Shared().DrawWaiting();
  const float kept = state.kept.Alpha(), hiddenFoot = Interface::HiddenFoot();
  state.painter->Begin(quality == Painter::Quality::Best || kept > 0);
  if (state.HidesWorld() || hiddenFoot >= 1) {
    state.painter->PaintNothing();
  } else {
    state.painter->Paint(state.list, state.effects, state.frame, state.sky, quality, hiddenFoot);
  }
  Interface::Draw();
  if (kept > 0) {
    state.painter->ShowKept(kept);
  } else {
    state.painter->ForgetKept();
  }
  state.painter->Finish();
}

// A new OpenGL context has none of the old textures and programs.
void FollowContext(State& state) {
  if (!state.painter || std::exchange(state.context, Window::Context()) == Window::Context()) return;
  state.painter.reset();  // destroyed first, because the new textures may get the same numbers
  state.painter = std::make_unique<Painter>();
  state.kept = {};
}

void KeepPicture(State& state) {
  FollowContext(state);
  const double now = Clock::RealTime();
  if (!state.painter || state.kept.since == now) return;
  const bool isSeen = state.draws || state.isLookedAt;  // otherwise the dissolve would not be visible
  if (isSeen && !state.draws) Paint(state, Painter::Quality::Best);
  if (isSeen) state.painter->KeepPicture(&Interface::DrawAgain);
  state.kept.since = isSeen ? now : -1;
}
}  // namespace

void Graphics::SetShadows(bool areThrown) { Now().throwsShadows = areThrown; }
void Graphics::SetShadowDistance(float distance) { Now().shadowDistance = distance; }

void Graphics::Open(bool loadsAll) {
  gl::loadsAll = loadsAll;
  Now().painter = std::make_unique<Painter>();
  Now().context = Window::Context();
}
void Graphics::Close() {
  Now().painter.reset();
  Now().run.reset();
  Now().ball.reset();
  Now().bounce = {};
  Now().kept = {};
}
bool Graphics::IsOpen() { return Now().painter != nullptr; }
void Graphics::SetDrawing(bool draws) { Now().draws = draws; }
void Graphics::HideWorld(bool hide) { Now().hidesWorld = hide; }
bool Graphics::IsWorldHidden() { return Now().hidesWorld; }
bool Graphics::HasNewPicture() { return Now().painted == Clock::RealTime(); }
void Graphics::LightRun(const RunLight& light) { Now().nextRun = light; }
void Graphics::LightBall(Vec3 center, float radius, Color below) { Now().nextBall = {center, radius, below}; }

void Graphics::HoldPicture() {
  constexpr double longest = 2;
  KeepPicture(Now());
  Now().kept.fadesFrom = Clock::RealTime() + longest;
  Now().kept.seconds = 0.2f;
}

void Graphics::Dissolve(float seconds) {
  Kept& kept = Now().kept;
  const bool isHeld = kept.since >= 0 && kept.fadesFrom > Clock::RealTime();
  if (!isHeld) KeepPicture(Now());
  kept.fadesFrom = Clock::RealTime();
  kept.seconds = seconds;
}

bool Graphics::IsDissolving() { return Now().kept.Alpha() > 0; }

void Graphics::SetGlobal(std::string_view property, const std::array<float, 4>& values) {
  Bounce& bounce = Now().bounce;
  if (property == "_PlatformHitPosition") bounce.hit = values;
  if (property == "_PlatformBounceParameters") bounce.parameters = values;
  if (property == "_PlatformHitTime") bounce.time = values;
  if (property == "_BounceSpeed") bounce.speed = values;
  if (property == "_PlatformFlash") bounce.flash = values;
}

void Graphics::Portray(const std::string& sprite, const Template& thing, float reach, int pixels, float turned) {
  pixels = std::min(pixels, static_cast<int>(Window::Size().x));  // more pixels would not be visible on a small screen
  SpriteAtlas::Shared().AddDrawn(sprite, pixels, [=] { return TakePortrait(thing, reach, pixels, turned); });
}

unsigned Graphics::BlurFrame() { return Now().painter->BlurFrame(); }
Graphics::Counts Graphics::FrameCounts() { return Now().counts; }

double Graphics::CalmFor() { return Clock::RealTime() - Now().changed; }

void Graphics::DrawFrame() {
  State& state = Now();
  FollowContext(state);
  state.run = std::exchange(state.nextRun, {});
  state.ball = std::exchange(state.nextBall, {});
  state.counts = {};
  Prepare(state);
  const Scenery scenery{state.frame.toClip, state.list.Objects().size()};
  const bool isCalm = Interface::WasCalm() && ((scenery == state.scenery && !state.run) || Interface::HidesWorld());
  state.scenery = scenery;
  if (!isCalm) state.changed = Clock::RealTime();
  constexpr double shortest = 1.0 / 61;
  const bool isEarly = state.hidesWorld && Clock::RealTime() - state.painted < shortest;
  if (!state.painter || !state.draws || isEarly) return;
  Stopwatch::Enter(Stopwatch::Phase::OpenGl);
  Paint(state, Painter::Quality::Quick);
  state.painted = Clock::RealTime();
  if (SpriteAtlas::Shared().IsWaiting()) state.changed = state.painted;  // the missing pictures need further frames
}

bool Graphics::SavePicture(const std::string& path) {
  State& state = Now();
  if (!state.painter) return false;
  FollowContext(state);
  state.isLookedAt = true;
  state.counts = {};
  Prepare(state);
  Paint(state, Painter::Quality::Best);
  return gl::WritePicture(path, state.painter->Read());
}

double Graphics::TimePicture() {
  State& state = Now();
  if (!state.painter) return 0;
  FollowContext(state);
  state.counts = {};
  Prepare(state);
  const double before = Stopwatch::AllCores();
  Paint(state, Painter::Quality::Quick);
  state.painter->Wait();
  return Stopwatch::AllCores() - before;
}

void gl::Count(int drawCalls, int triangles) {
  Now().counts.drawCalls += drawCalls;
  Now().counts.triangles += triangles;
}

}  // namespace engine
