#pragma once
#include "base/Curve.h"
#include "base/Event.h"
#include "engine/ui/Rect.h"

namespace engine {

// The look of each piece: a picture, or an animation from the tiles of a sheet, row by row from the top.
struct EmitterVisual {
  std::string texture;  // "icons/coin"
  struct Tiles {
    int x = 1, y = 1;
  } sheetTiles = {};
  int sheetFps = 25;
  bool randomStartFrame = true;  // so that the pieces do not rotate in step
  base::Color tint = {};
  base::Color trail = {1, 1, 1, 0};  // of the short trail behind each piece

  int FrameCount() const { return std::max(sheetTiles.x * sheetTiles.y, 1); }
  bool IsSpritesheet() const { return FrameCount() > 1; }
};

// How the pieces start and fly. Lengths are in canvas units, times in seconds, angles in degrees. A Vec2 is a range
// from which each piece takes a random value.
struct EmitterMotion {
  float startDelay = 0;
  float emitDuration = 0.4f;  // the pieces start evenly within this time
  enum class Shape { Point, Circle, Rectangle, Line, Directional } shape = Shape::Circle;
  enum class Spread { Random, Uniform } spread = Spread::Random;
  float circleRadius = 90;    // half of a side for lines and rectangles
  bool emitOnSurface = true;  // start on the edge of the shape, not inside it

  base::Vec2 lifetime = {0.8f, 1};
  // Units per second, away from the shape's centre; upward for Line and Directional. The default is so slow that almost
  // only the attraction of the target moves the pieces.
  base::Vec2 startSpeed = {0.5f, 1};
  base::Vec2 startSize = {90, 90};
  base::Vec2 startRotation = {};
  // Curves over the life of a piece, from 0 to 1.
  base::Curve sizeOverLifetime = {{{0, 0.37f}, {0.15f, 0.85f}, {0.38f, 1}, {1, 0.7f}}};
  base::Curve speedOverLifetime = {{{0, 1}}};
  enum class AttractorType {
    Pivot,
    Surface
  } attractorType = AttractorType::Pivot;                             // the target's centre, or any point of it
  base::Curve attractorLerp = {{{0.2f, 0, 0, 1.25f}, {1, 1, 4, 4}}};  // the covered part of the way to the target

  bool gravityEnabled = false;
  float gravity = 0;
  enum class TimeScale { Unscaled, Normal } timeScale = TimeScale::Unscaled;
};

// Emits pieces from one point that fly to another, such as coins into a purse. Points count from the element's lower
// left corner, in canvas units before the element's scale.
class Emitter : public Element {
 public:
  base::Event<> Arrived;  // raised for each piece at the end of its life

  void Play(int count, base::Vec2 from, const EmitterMotion& motion, const EmitterVisual& visual);
  void SetSource(base::Vec2 from) { from_ = from; }  // for pieces that have not started yet
  // Call it after Play, which sets the target to `from`; also while pieces fly. The size is used with
  // AttractorType::Surface.
  void SetTarget(base::Vec2 target, base::Vec2 size = {}) { target_ = target, targetSize_ = size; }
  void Clear();  // removes all pieces; Arrived is not raised for them
  bool IsPlaying() const { return waiting_ > 0 || !pieces_.empty(); }

 private:
  struct Piece {
    base::Vec2 place, velocity;  // without attraction
    float age = 0, lifetime = 1;
    float size = 0, turn = 0;
    int frame = 0;
    base::Vec2 landing;  // distance from the target's centre, as a share of its size
  };
  void OnLateFrame() override;
  int LateOrder() const override { return 1; }  // after components that set the target
  void OnDisabled() override { Clear(); }
  bool Paints() const override { return !pieces_.empty(); }
  void Paint(Brush& brush, base::Vec2 size) override;
  void Emit(float age);
  base::Vec2 StartOf(float share) const;  // a point on the shape, relative to its centre
  void Move(Piece& piece, float seconds) const;
  base::Vec2 CentreOf(const Piece& piece, float age) const;
  void PaintTrail(Brush& brush, const Piece& piece) const;

  EmitterMotion motion_;
  EmitterVisual visual_;
  const Sprite* sprite_ = nullptr;
  std::vector<Piece> pieces_;
  base::Vec2 from_, target_, targetSize_;
  int count_ = 0, waiting_ = 0;  // pieces of this Play; pieces that have not started yet
  int arrived_ = 0;              // pieces for which Arrived is not raised yet
  float time_ = 0;
};

}  // namespace engine
