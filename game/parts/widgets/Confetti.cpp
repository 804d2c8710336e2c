/*
 * Paints a burst of pieces as a function of time. Play draws random values for each piece once,
 * and they never change afterwards: Paint computes every position from the time since startedAt_,
 * so skipped frames do not alter the paths. OnLateFrame requests the repaints and removes the
 * pieces at the end.
 */
#include "game/parts/widgets/Confetti.h"

#include <numbers>

#include "base/Random.h"
#include "engine/platform/Clock.h"

namespace game {
constexpr float seconds = 7, fadeSeconds = 1;
constexpr float drag = 2.4f;  // how fast the air slows the pieces

void Confetti::Play() {
  static const std::vector<std::pair<Color, Color>> many = {
      {Color::Hex("FFC22E"), Color::Hex("F08A1E")}, {Color::Hex("FF5D7E"), Color::Hex("C92F64")},
      {Color::Hex("2FD6C3"), Color::Hex("1596A8")}, {Color::Hex("8B5CFF"), Color::Hex("5B32C8")},
      {Color::Hex("45A8FF"), Color::Hex("2672D8")}, {Color::Hex("7BE56A"), Color::Hex("34A860")}};
  const auto& chosen = colors.empty() ? many : colors;
  Random& random = Random::OfDecoration();
  pieces_.clear();
  for (int i = 0; i < count; ++i) {
    const auto& [color, back] = chosen[static_cast<std::size_t>(i) % chosen.size()];
    const float angle = random.Between(0.0f, 2 * std::numbers::pi_v<float>), speed = random.Between(500.0f, 3000.0f);
    // Adding 0.4 to the sine favours throws upwards: the vertical part lies between -0.6 and 1.4
    // times the speed, the horizontal part within 0.6 to either side.
    pieces_.push_back({.start = {reach.x * random.Between(-1.0f, 1.0f), reach.y * random.Between(-1.0f, 1.0f)},
                       .throwSpeed = Vec2{std::cos(angle) * 0.6f, std::sin(angle) + 0.4f} * speed,
                       .size = random.Between(16.0f, 38.0f),
                       .fall = random.Between(110.0f, 240.0f),
                       .phase = random.Between(0.0f, 6.0f),
                       .spin = random.Between(2.0f, 6.0f),
                       .color = color,
                       .back = back});
  }
  startedAt_ = Clock::RealTime();
  Repaint();
}

void Confetti::Clear() {
  pieces_.clear();
  Repaint();
}

void Confetti::OnLateFrame() {
  if (pieces_.empty()) return;
  if (Clock::RealTime() - startedAt_ > seconds) return Clear();
  Repaint();
}

// Paints a curl of dots.
static void PaintStreamer(Brush& brush, Vec2 place, float width, float turn, Color color) {
  constexpr int dots = 8;
  const Vec2 half = Vec2{width, width} * 0.5f;
  // Dots are 0.72 widths apart, so neighbours overlap along a straight line.
  const Vec2 along = Vec2{std::cos(turn), std::sin(turn)} * (width * 0.72f), across = Vec2{-along.y, along.x};
  for (int i = 0; i < dots; ++i) {
    const float way = static_cast<float>(i) - dots / 2.0f;
    const Vec2 middle = place + along * way + across * (0.9f * std::sin(way * 1.1f + turn));
    brush.Box(middle - half, middle + half, {.top = color, .bottom = color, .rounding = half.x});
  }
}

void Confetti::Paint(Brush& brush, Vec2 size) {
  const auto time = static_cast<float>(Clock::RealTime() - startedAt_);
  // Opaque for the first 6 seconds, then fading: at 6.5 seconds, alpha is 0.5.
  const float alpha = std::clamp((seconds - time) / fadeSeconds, 0.0f, 1.0f);
  // Integral of a speed that decays exponentially. A throw speed of 1000 covers about 379 in the
  // first second, and never more than 417 in total; after that, only falling and swaying are
  // visible.
  const float thrown = (1 - std::exp(-drag * time)) / drag;
  int number = 0;
  for (const Piece& piece : pieces_) {
    ++number;
    const float turn = piece.phase + piece.spin * time, flip = std::cos(turn * 1.7f);
    const Vec2 sway = {30 * std::sin(turn), -piece.fall * time};
    const Vec2 place = size * 0.5f + piece.start + piece.throwSpeed * thrown + sway;
    // The height follows the flip, as if the piece turned over; at least a tenth remains, so that
    // it does not vanish when seen edge-on.
    const Vec2 half = Vec2{piece.size, piece.size * 0.6f * std::max(std::abs(flip), 0.1f)} * 0.5f;
    const Color color = (flip < 0 ? piece.back : piece.color).WithAlpha(alpha);
    // Counting from 1 in a fixed order gives a piece the same shape in each frame. Number 45 fits
    // both tests and becomes a streamer.
    if (number % 9 == 0) {
      PaintStreamer(brush, place, piece.size * 0.36f, turn, color);
    } else if (number % 5 == 0) {
      const Vec2 dot = Vec2{piece.size, piece.size} * 0.3f;
      brush.Box(place - dot, place + dot, {.top = color, .bottom = color, .rounding = dot.x});
    } else {
      brush.Box(place - half, place + half, {.top = color, .bottom = color, .rounding = 3, .turn = turn * 40});
    }
  }
}

}  // namespace game
