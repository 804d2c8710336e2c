#pragma once
#include <optional>

#include "engine/ui/Brush.h"

// The moulded things that every screen is made of. Elements draw them with their brush, into an area given by its lower
// left corner and its size; shadows and lips lie below it or inside. Texts and pictures come on top.
namespace engine {

// The colours of something that can be pressed.
struct Hue {
  base::Color top, bottom;  // of its face
  base::Color lip;          // the side that is seen below the face
  base::Color outline;      // of text on it
  static const Hue Mango;   // the one main action of a screen
  static const Hue Leaf;    // pay, confirm, on
  static const Hue Grape;   // video, special, selected
  static const Hue Lagoon;  // information
  static const Hue Coral;   // close, alert
  static const Hue Milk;    // secondary
};

class Moulded {
 public:
  explicit Moulded(Brush& brush) : brush_(brush) {}

  // Pressed at 1, when the face lies on the lip. The glint belongs on large buttons without a picture.
  void Button(base::Vec2 from, base::Vec2 size, const Hue& hue, float pressed = 0, bool glint = false);
  void RoundButton(base::Vec2 from, float width, const Hue& hue, float pressed = 0);
  void Panel(base::Vec2 from, base::Vec2 size);
  void Ribbon(base::Vec2 from, base::Vec2 size, const Hue& hue);  // the title half over the top of a panel
  void Row(base::Vec2 from, base::Vec2 size);                     // a field on a panel
  void Purse(base::Vec2 from, base::Vec2 size);                   // a dark field over the world
  void Groove(base::Vec2 from, base::Vec2 size);                  // the same, for a bar that fills
  void Badge(base::Vec2 from, base::Vec2 size);
  void Toggle(base::Vec2 from, base::Vec2 size, float on);  // 0 to 1, while it slides
  // Filled so far, 0 to 1; with mango, unless it has a colour of its own.
  void Bar(base::Vec2 from, base::Vec2 size, float share, float inset = 8, std::optional<base::Color> color = {});
  void Shadow(base::Vec2 from, base::Vec2 size, float rounding, float softness, base::Color color);

  // The middle of a button's face, for what stands on it, from the lower left of the button.
  static base::Vec2 FaceCentre(base::Vec2 size, float pressed = 0);

 private:
  void Glint(base::Vec2 from, float length);
  void Face(base::Vec2 from, base::Vec2 size, float lip, float rounding, const Hue& hue, float pressed);
  Brush& brush_;
};

}  // namespace engine
