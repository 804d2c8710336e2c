#pragma once
#include <string>

#include "base/Maths.h"

// What elements of the interface draw with. Game code uses elements; only those who write a new kind of element need
// this.
namespace engine {
class TextBlock;

// Where an element lies on its canvas: x and y of the element's own units, and its lower left corner, all in canvas
// units.
struct Plane {
  base::Vec2 x = {1, 0};
  base::Vec2 y = {0, 1};
  base::Vec2 origin = {};
  base::Vec2 operator*(base::Vec2 point) const { return origin + x * point.x + y * point.y; }
  bool operator==(const Plane&) const = default;
};

// A rounded area: filled from top to bottom, with an edge inside its outline, soft when it is a shadow.
struct BoxStyle {
  base::Color top = base::Color::White;
  base::Color bottom = base::Color::White;
  float rounding = 0;
  float edge = 0;
  base::Color edgeColor = base::Color::White;
  float softness = 0;  // how far the outline fades to both sides

  // What makes it look moulded.
  float light = 0, shade = 0;  // along its upper and its lower rim, 0 to 1
  float stripes = 0;           // draws only diagonal stripes of `top`, so far from one to the next
  float turn = 0;              // degrees, counter-clockwise about its centre
  float sweep = 1;             // the part that is shown, clockwise from the top

  // Shows what lies behind it, blurred, and tinted as much as its colours are opaque: the ground of a popup. The
  // blurred picture is taken once, when the element is drawn first.
  bool blurs = false;
};

// A picture of the atlas. Its pointer stays the same for the whole game.
struct Sprite {
  base::Vec2 size;  // of the picture, in pixels
  float edge = 0;   // how far a white edge hangs over on every side, in pixels
  int number = 0;   // in the atlas

  // "icons/coin" is assets/icons/coin.png; "icons/coin!" has a white edge like a sticker, for busy grounds. Logs once
  // and gives null when there is no such picture; null also for an empty name.
  static const Sprite* Named(const std::string& name);
};

struct PictureStyle {
  base::Color color = base::Color::White;
  base::Vec2 from = {0, 0}, to = {1, 1};  // the part of the picture that is shown, from its lower left
  bool tints = false;                     // white parts take the colour; otherwise only its alpha counts
  float rounding = 0;                     // cuts off the corners
  float turn = 0;                         // degrees, counter-clockwise about its centre
  float sweep = 1;                        // the part that is shown, clockwise from the top
  bool glows = false;                     // adds its light to what is behind
};

// Collects the shapes of one element. A canvas keeps them until the element changes, and draws all its elements in a
// few calls.
class Brush {
 public:
  virtual ~Brush() = default;
  // Everything in units of the element, from its lower left corner.
  virtual void Box(base::Vec2 from, base::Vec2 to, const BoxStyle& style) = 0;
  virtual void Picture(base::Vec2 from, base::Vec2 to, const Sprite& sprite, const PictureStyle& style = {}) = 0;
  virtual void Text(base::Vec2 from, const TextBlock& text, base::Color color) = 0;
};

// The shapes of all canvases on their way to the screen. The interface fills it in each frame that looks different;
// what has not changed is taken over as it is.
class ShapeList {
 public:
  ShapeList();
  ~ShapeList();
  ShapeList(const ShapeList&) = delete;
  ShapeList& operator=(const ShapeList&) = delete;

  // Begins the shapes of an element that has changed. What is drawn with the brush replaces its former shapes.
  Brush& Begin(int element);
  // The picture: the elements in drawing order, each with its place, alpha and mask.
  struct Placed {
    int element = 0;
    Plane plane = {};
    float alpha = 1;
    base::Vec2 maskFrom = {-1e9f, -1e9f}, maskTo = {1e9f, 1e9f};  // in canvas units; nothing is drawn outside
  };
  void AskForPictures(const Placed* elements, int count);  // before they are drawn
  // Whether the blurred ground of a popup covers everything that is drawn before it, and has its picture already.
  bool HidesWorld(const Placed* elements, int count, base::Vec2 canvasSize) const;
  // How high opaque shapes cover its lower end from side to side, in canvas units: the world is not seen there.
  float HiddenFoot(const Placed* elements, int count, base::Vec2 canvasSize) const;
  void Draw(const Placed* elements, int count, base::Vec2 canvasSize);  // into the current frame buffer
  void DrawAgain();  // the picture of the last Draw: changes since then are not in it
  void Forget(int element);

 private:
  struct State;
  State* state_;
};

}  // namespace engine
