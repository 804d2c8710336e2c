#include "engine/ui/Emitter.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include "base/Random.h"
#include "engine/platform/Clock.h"

namespace engine {
using base::Random;
using base::Vec2;

static Vec2 At(float turn) {  // 1: a full turn
  const float angle = turn * 2 * std::numbers::pi_v<float>;
  return {std::cos(angle), std::sin(angle)};
}
static float From(Vec2 range) { return Random::OfDecoration().Between(range.x, range.y); }

void Emitter::Play(int count, Vec2 from, const EmitterMotion& motion, const EmitterVisual& visual) {
  Clear();
  motion_ = motion;
  visual_ = visual;
  sprite_ = Sprite::Named(visual.texture);
  count_ = waiting_ = std::max(count, 0);
  from_ = from;
  SetTarget(from);
  time_ = -motion.startDelay;
  pieces_.reserve(static_cast<std::size_t>(count_));
}

void Emitter::Clear() {
  waiting_ = arrived_ = 0;
  pieces_.clear();
  Repaint();
}

// ---- movement ----

Vec2 Emitter::StartOf(float share) const {
  using enum EmitterMotion::Shape;
  Random& random = Random::OfDecoration();
  const float inside = motion_.emitOnSurface ? 1 : std::sqrt(random.Between(0.0f, 1.0f));  // evenly over the area
  const float radius = motion_.circleRadius;
  switch (motion_.shape) {
    case Point:
    case Directional:
      return {};
    case Circle:
      return At(share) * (radius * inside);
    case Line:
      return {radius * (2 * share - 1), 0};
    case Rectangle: {
      const Vec2 way = At(share);
      return way * (radius * inside / std::max(std::abs(way.x), std::abs(way.y)));
    }
  }
  return {};
}

void Emitter::Emit(float age) {
  const float number = static_cast<float>(count_ - waiting_--) + 0.5f;
  const bool even = motion_.spread == EmitterMotion::Spread::Uniform;
  const float share = even ? number / static_cast<float>(count_) : Random::OfDecoration().Between(0.0f, 1.0f);
  const Vec2 start = StartOf(share);
  const bool isUpward =
      motion_.shape == EmitterMotion::Shape::Line || motion_.shape == EmitterMotion::Shape::Directional;
  const Vec2 way = isUpward ? Vec2{0, 1} : At(share);
  Piece& piece = pieces_.emplace_back();
  piece.place = from_ + start;
  piece.velocity = way * From(motion_.startSpeed);
  piece.lifetime = std::max(From(motion_.lifetime), 0.01f);
  piece.size = From(motion_.startSize);
  piece.turn = From(motion_.startRotation);
  if (visual_.randomStartFrame) piece.frame = Random::OfDecoration().Below(visual_.FrameCount());
  if (motion_.attractorType == EmitterMotion::AttractorType::Surface)
    piece.landing = {From({-0.5f, 0.5f}), From({-0.5f, 0.5f})};
  Move(piece, age);
}

void Emitter::Move(Piece& piece, float seconds) const {
  piece.age += seconds;
  if (motion_.gravityEnabled) piece.velocity.y -= motion_.gravity * seconds;
  piece.place = piece.place + piece.velocity * (motion_.speedOverLifetime.At(piece.age / piece.lifetime) * seconds);
}

void Emitter::OnLateFrame() {
  if (!IsPlaying()) return;
  const bool isReal = motion_.timeScale == EmitterMotion::TimeScale::Unscaled;
  const float seconds = isReal ? Clock::RealFrameTime() : Clock::FrameTime();
  time_ += seconds;
  for (Piece& piece : pieces_) Move(piece, seconds);
  while (waiting_ > 0) {
    const float due = motion_.emitDuration * static_cast<float>(count_ - waiting_) / static_cast<float>(count_);
    if (time_ < due) break;
    Emit(time_ - due);
  }
  arrived_ = static_cast<int>(std::erase_if(pieces_, [](const Piece& piece) { return piece.age >= piece.lifetime; }));
  Repaint();
  while (arrived_ > 0) {  // a subscriber may call Clear or Play
    --arrived_;
    Arrived.Raise();
  }
}

// ---- drawing ----

Vec2 Emitter::CentreOf(const Piece& piece, float age) const {
  const Vec2 landing = target_ + Vec2{piece.landing.x * targetSize_.x, piece.landing.y * targetSize_.y};
  return piece.place + (landing - piece.place) * motion_.attractorLerp.At(age / piece.lifetime);
}

// The recent path of the piece as short straight parts, which get thinner. Only the last are transparent: transparent
// colours look dull on a blue sky.
void Emitter::PaintTrail(Brush& brush, const Piece& piece) const {
  constexpr int parts = 10;
  constexpr float seconds = 0.09f;
  Vec2 end = CentreOf(piece, piece.age);
  for (int i = 1; i <= parts; ++i) {
    const float gone = static_cast<float>(i) / parts, age = piece.age - seconds * gone;
    if (age <= 0) return;
    const Vec2 start = CentreOf(piece, age), way = end - start, middle = (start + end) * 0.5f;
    const float thickness = piece.size * motion_.sizeOverLifetime.At(age / piece.lifetime) * 0.16f * (1.1f - gone);
    const Vec2 half = {way.Length() / 2, thickness};
    const base::Color color = visual_.trail.WithAlpha(visual_.trail.a * std::min(2 * (1 - gone), 0.95f));
    const float turn = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
    if (half.x > 0.5f)
      brush.Box(middle - half, middle + half, {.top = color, .bottom = color, .softness = 1, .turn = turn});
    end = start;
  }
}

void Emitter::Paint(Brush& brush, Vec2) {
  if (!sprite_) return;
  const int frames = visual_.FrameCount(), columns = std::max(visual_.sheetTiles.x, 1);
  const float width = 1 / static_cast<float>(columns),
              height = 1 / static_cast<float>(std::max(visual_.sheetTiles.y, 1));
  if (visual_.trail.a > 0) {
    for (const Piece& piece : pieces_) PaintTrail(brush, piece);
  }
  for (const Piece& piece : pieces_) {
    const float life = piece.age / piece.lifetime;
    const Vec2 centre = CentreOf(piece, piece.age);
    const float size = piece.size * motion_.sizeOverLifetime.At(life) / 2;
    const int frame = (piece.frame + static_cast<int>(piece.age * static_cast<float>(visual_.sheetFps))) % frames;
    const Vec2 corner = {width * static_cast<float>(frame % columns), 1 - height * static_cast<float>(frame / columns)};
    brush.Picture(centre - Vec2{size, size}, centre + Vec2{size, size}, *sprite_,
                  {.color = visual_.tint,
                   .from = {corner.x, corner.y - height},
                   .to = {corner.x + width, corner.y},
                   .tints = true,
                   .turn = piece.turn});
  }
}

}  // namespace engine
