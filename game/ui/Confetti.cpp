#include "game/ui/Confetti.h"

#include "base/Random.h"
#include "engine/platform/Clock.h"

namespace game {
constexpr float seconds = 7, fadeSeconds = 1;
constexpr float drag = 2.4f;  // how soon the air stops the throw

void Confetti::Play() {
  static const Color colors[] = {Color::Hex("FFC22E"), Color::Hex("FF5D7E"), Color::Hex("2FD6C3"),
                                 Color::Hex("8B5CFF"), Color::Hex("45A8FF"), Color::Hex("7BE56A")};
  Random& random = Random::Shared();
  pieces.clear();
  for (int i = 0; i < count; ++i) {
    const float angle = random.Between(0.0f, 2 * std::numbers::pi_v<float>), speed = random.Between(500.0f, 3000.0f);
    pieces.push_back({.throwSpeed = Vec2{std::cos(angle) * 0.8f, std::sin(angle) + 0.4f} * speed,
                      .size = random.Between(16.0f, 38.0f),
                      .fall = random.Between(110.0f, 240.0f),
                      .phase = random.Between(0.0f, 6.0f),
                      .spin = random.Between(2.0f, 6.0f),
                      .color = colors[i % std::ssize(colors)]});
  }
  startedAt = Clock::RealTime();
  Repaint();
}

void Confetti::Clear() {
  pieces.clear();
  Repaint();
}

void Confetti::OnLateFrame() {
  if (pieces.empty()) return;
  if (Clock::RealTime() - startedAt > seconds) return Clear();
  Repaint();
}

void Confetti::Paint(Brush& brush, Vec2 size) {
  const auto time = static_cast<float>(Clock::RealTime() - startedAt);
  const float alpha = std::clamp((seconds - time) / fadeSeconds, 0.0f, 1.0f);
  const float thrown = (1 - std::exp(-drag * time)) / drag;
  for (const Piece& piece : pieces) {
    const float turn = piece.phase + piece.spin * time, flip = std::cos(turn * 1.7f);
    const Vec2 sway = {30 * std::sin(turn), -piece.fall * time};
    const Vec2 place = size * 0.5f + piece.throwSpeed * thrown + sway;
    const Vec2 half = Vec2{piece.size, piece.size * 0.6f * std::max(std::abs(flip), 0.1f)} * 0.5f;
    const float light = flip < 0 ? 0.6f : 1;  // the back is darker
    const Color color = {piece.color.r * light, piece.color.g * light, piece.color.b * light, alpha};
    brush.Box(place - half, place + half, {.top = color, .bottom = color, .turn = turn * 40});
  }
}

}  // namespace game
