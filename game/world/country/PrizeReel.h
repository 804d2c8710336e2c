#pragma once
#include <string>
#include <vector>

#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace engine {
struct Sprite;
}

namespace game {

// Pictures that run down behind a small window, as in a slot machine. Its area must be square.
class PrizeReel : public Element {
 public:
  void SetPictures(const std::vector<std::string>& sprites);
  // `place`: 2.5 shows the lower half of the fourth picture above the upper half of the third. `smear`: stretches the
  // running pictures.
  void Show(float place, float smear = 1);

 private:
  bool Paints() const override { return true; }
  void Paint(Brush& brush, Vec2 size) override;

  std::vector<const Sprite*> pictures_;
  float place_ = 0, smear_ = 1;
};

}  // namespace game
