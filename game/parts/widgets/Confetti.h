#pragma once
#include <vector>

#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace game {

// Confetti that bursts out of the middle of its area and flutters down. Also moves while the game is paused.
class Confetti : public Element {
 public:
  int count = 160;
  Vec2 reach;                                   // distance from the middle to each side in which pieces start
  std::vector<std::pair<Color, Color>> colors;  // front and back of the pieces; empty: a default set

  void Play();  // restarts the burst
  void Clear();

 private:
  struct Piece {
    Vec2 start, throwSpeed;
    float size, fall, phase, spin;
    Color color, back;
  };
  void OnLateFrame() override;
  void OnDisabled() override { Clear(); }
  bool Paints() const override { return !pieces_.empty(); }
  void Paint(Brush& brush, Vec2 size) override;

  std::vector<Piece> pieces_;
  double startedAt_ = 0;  // real time
};

}  // namespace game
