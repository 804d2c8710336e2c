#pragma once
#include "engine/ui/Rect.h"
#include "game/Game.h"

namespace game {

// The country of the CountryShapesController, with colour in it from the left. Make its area square.
class WorldV3CountryFillView : public Element {
 public:
  void SetValue(float share);  // 0 to 1
  float Value() const { return value; }
  Vec2 PlaceAt(float share) const;  // on the upper coast, from the lower left corner of its area
  Vec2 FrontCenter() const;         // where the colour ends now

 private:
  void OnEnabled() override;
  bool Paints() const override { return true; }
  void Paint(Brush& brush, Vec2 size) override;
  void PaintFront(Brush& brush, Vec2 size) const;

  float value = 0;
  bool isListening = false;
};

}  // namespace game
