// The effects at the end of a level, and their strength.
#include "scenes/run/finish/LevelEndTuning.h"

#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "game/run/finish/FinishHitFeedback.h"
#include "game/run/finish/MultiplierFeedbackTuning.h"
#include "scenes/run/Segments.h"

namespace scenes {
using namespace game;

namespace {
const Rotation upward = Rotation::Euler(-90, 0, 0);

void AddParticles(GameObject& object, const char* name, const ParticleStyle& style) {
  object.AddChild(name, {.rotation = upward}).Add<Particles>().SetStyle(style);
}

ParticleStyle Sparks(int count, Color first, Color second) {
  return {.picture = "disc",
          .endColor = second.WithAlpha(0),
          .colors = {first, second},
          .size = 0.4f,
          .endSize = 0.2f,
          .speed = 70,
          .spread = 180,
          .lifetime = 0.45f,
          .burst = count,
          .streak = 0.035f,
          .shines = true};
}
ParticleStyle Stars(int count) {
  return {.picture = "star",
          .endColor = Color::Hex("FFD33D00"),
          .colors = {Color::Hex("FFF3B0"), Color::Hex("FFD33D"), Color::Hex("FFFFFF")},
          .size = 2.2f,
          .endSize = 0.8f,
          .speed = 34,
          .spread = 80,
          .gravity = 50,
          .lifetime = 1,
          .burst = count};
}
// A wave of light that spreads from a point.
ParticleStyle Wave(float size, Color color) {
  return {.picture = "ring",
          .color = color,
          .endColor = color.WithAlpha(0),
          .size = 1,
          .endSize = size,
          .speed = 0,
          .lifetime = 0.4f,
          .burst = 1,
          .shines = true,
          .turns = false};
}
ParticleStyle Puff(int count) {
  return {.picture = "smoke1",
          .color = Color::White.WithAlpha(0.75f),
          .endColor = Color::Clear,
          .size = 3,
          .endSize = 7,
          .speed = 16,
          .spread = 180,
          .lifetime = 0.6f,
          .burst = count};
}

void BuildArrival(GameObject& object, bool inFever) {
  AddParticles(object, "Wave", Wave(inFever ? 44 : 30, Color::Hex("FFE9A0")));
  AddParticles(object, "Sparks", Sparks(inFever ? 90 : 50, Color::Hex("FFF3B0"), Color::Hex("FFB13A")));
  AddParticles(object, "Stars", Stars(inFever ? 18 : 9));
}
void BuildBreak(GameObject& object) {
  AddParticles(object, "Wave", Wave(52, Color::White));
  AddParticles(object, "Dust", Puff(10));
  AddParticles(object, "Sparks", Sparks(60, Color::White, Color::Hex("FFE9A0")));
  AddParticles(object, "Stars", Stars(14));
}
// Drops in the colour of the multiplier. Sparks would not show the colour against the golden sky.
void BuildPassing(GameObject& object) {
  AddParticles(object, "Drops",
               {.picture = "disc",
                .endColor = Color::White.WithAlpha(0),
                .size = 1.5f,
                .endSize = 0.5f,
                .speed = 70,
                .spread = 180,
                .radius = 9,
                .lifetime = 0.45f,
                .burst = 26,
                .opaque = 0.7f});
}
void BuildShard(GameObject& object) { object.Add<Renderer>().SetMesh(Mesh::Named("cube")); }

FinishHitFeedbackTuning MakeFinishHit() {
  FinishHitFeedbackTuning tuning;
  tuning.lightHit.vfx = {{.prefab = Template::Named("Arrival")}};
  tuning.lightHit.shakeAmplitude = 0.4f;
  tuning.strongHit.vfx = {{.prefab = Template::Named("Arrival in fever")}};
  tuning.strongHit.shakeAmplitude = 0.9f;
  tuning.strongHit.shakeDuration = 0.35f;
  tuning.strongHit.haptic = HapticPreset::Heavy;
  tuning.strongHit.textScale = 1.25f;
  tuning.multiplierPlatformPassed = {.prefab = Template::Named("Multiplier passed")};
  tuning.offsetFromScore = std::nullopt;
  tuning.fadeOutDuration = 0.08f;
  tuning.fadeOutRise = 0;
  return tuning;
}

MultiplierFeedbackTuning MakeMultiplier() {
  MultiplierFeedbackTuning tuning;
  for (const char* color : {"2FE0CF", "7BE56A", "FFD33D", "FF8A4C", "FF5D9E", "B07CFF"}) {
    tuning.stepColors.push_back(Color::Hex(color));
  }
  tuning.labelFormat = "{0}x";         // the same format as on the platforms
  tuning.offsetFromScore = {370, 53};  // beside the score, where the ball never covers it
  tuning.baseScale = 0.85f;
  tuning.maxScale = 1.1f;
  tuning.showsFinishValue = false;  // the golden number replaces it
  tuning.slowMoMaxDuration = 0.35f;
  tuning.keepsLandedPieces = true;  // for the ball to stay on
  tuning.payoffTail = 0.1f;
  tuning.breakVfxPrefab = Template::Named("Platform breaks");
  tuning.breakableShapes = {&SmoothShape()};
  tuning.shardPrefab = Template::Named("Shard");
  tuning.slicesPerPiece = 2;
  tuning.prewarmPieces = 6;  // the golden platform breaks as a whole, and needs these pieces
  tuning.debrisPerPiece = 12;
  tuning.debrisScaleRange = {0.5f, 1.4f};
  return tuning;
}
}  // namespace

const FinishHitFeedbackTuning& FinishHitTuning() {
  static const FinishHitFeedbackTuning tuning = MakeFinishHit();
  return tuning;
}
const MultiplierFeedbackTuning& MultiplierTuning() {
  static const MultiplierFeedbackTuning tuning = MakeMultiplier();
  return tuning;
}

void AddLevelEndEffects(Templates& list) {
  list.Add("Arrival", [](GameObject& object) { BuildArrival(object, false); });
  list.Add("Arrival in fever", [](GameObject& object) { BuildArrival(object, true); });
  list.Add("Multiplier passed", BuildPassing);
  list.Add("Platform breaks", BuildBreak);
  list.Add("Shard", BuildShard);
}

}  // namespace scenes
