#pragma once
#include <optional>

#include "engine/ui/Brush.h"

// The moulded shapes of every screen. Elements paint them with their brush into an area given by its lower left corner
// and size. Shadows reach a little below this area. Draw texts and pictures over the shapes.
namespace engine {

// The colours of a button.
struct Hue {
  base::Color top, bottom;  // of the face
  base::Color lip;          // the visible side below the face
  base::Color outline;      // of text on the button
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

  // `pressed`: 1 when the face lies on the lip. `glint`: a highlight for large buttons without a picture.
  void Button(base::Vec2 from, base::Vec2 size, const Hue& hue, float pressed = 0, bool glint = false);
  void RoundButton(base::Vec2 from, float width, const Hue& hue, float pressed = 0);
  void Panel(base::Vec2 from, base::Vec2 size);
  void Ribbon(base::Vec2 from, base::Vec2 size, const Hue& hue);  // for titles; place it on a panel's top edge
  void Row(base::Vec2 from, base::Vec2 size);                     // a field on a panel
  void Purse(base::Vec2 from, base::Vec2 size);                   // a dark field over the world
  void Groove(base::Vec2 from, base::Vec2 size);                  // the background of a bar
  void Badge(base::Vec2 from, base::Vec2 size);
  void Toggle(base::Vec2 from, base::Vec2 size, float on);  // `on`: 0 to 1, while it slides
  // `share`: the filled part, 0 to 1. Without a colour it is orange. `inset`: its distance from the edge of the bar.
  void Bar(base::Vec2 from, base::Vec2 size, float share, float inset = 8, std::optional<base::Color> color = {});
  void Shadow(base::Vec2 from, base::Vec2 size, float rounding, float softness, base::Color color);

  // The centre of a button's face, from the lower left of the button. Place its content there.
  static base::Vec2 FaceCentre(base::Vec2 size, float pressed = 0);

 private:
  void Glint(base::Vec2 from, float length);
  void Face(base::Vec2 from, base::Vec2 size, float lip, float rounding, const Hue& hue, float pressed);
  Brush& brush_;
};

}  // namespace engine
