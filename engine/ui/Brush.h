#pragma once
#include <string>

#include "base/Maths.h"

// The drawing functions for elements of the interface. Needed only to write a new kind of element.
namespace engine {
class TextBlock;

// The place of an element on its canvas: the directions of its x and y units, and its lower left corner, all in canvas
// units.
struct Plane {
  base::Vec2 x = {1, 0};
  base::Vec2 y = {0, 1};
  base::Vec2 origin = {};
  base::Vec2 operator*(base::Vec2 point) const { return origin + x * point.x + y * point.y; }
  bool operator==(const Plane&) const = default;
};

// A rounded area with a vertical colour gradient and an edge inside its outline. With `softness`, it can be a shadow.
struct BoxStyle {
  base::Color top = base::Color::White;
  base::Color bottom = base::Color::White;
  float rounding = 0;
  float edge = 0;
  base::Color edgeColor = base::Color::White;
  float softness = 0;  // width of the blur on each side of the outline

  // Make the area look moulded.
  float light = 0, shade = 0;  // strength along the upper and the lower rim, 0 to 1
  float stripes = 0;           // draws only diagonal stripes of `top`, at this distance
  float turn = 0;              // degrees, counter-clockwise around the centre
  float sweep = 1;             // the visible part of the full circle, clockwise from the top

  // Shows a blurred copy of what is behind the area, tinted by its colours according to their alpha. For the background
  // of a popup. The copy is a still picture: later movements behind the area are not shown.
  bool blurs = false;
};

// A picture of the atlas. Pointers to it stay valid for the whole game.
struct Sprite {
  base::Vec2 size;  // in pixels, without the white edge
  float edge = 0;   // width of the white edge on each side, in pixels
  int number = 0;   // index in the atlas

  // "icons/coin" is assets/icons/coin.png. "icons/coin!" adds a white edge like a sticker, for busy backgrounds.
  // Returns null for an empty name or a missing picture, which is logged once.
  static const Sprite* Named(const std::string& name);
};

struct PictureStyle {
  base::Color color = base::Color::White;
  base::Vec2 from = {0, 0}, to = {1, 1};  // the visible part of the picture, from its lower left
  bool tints = false;                     // true: white parts take the colour; false: only the colour's alpha is used
  float rounding = 0;                     // radius of the corners
  float turn = 0;                         // degrees, counter-clockwise around the centre
  float sweep = 1;                        // the visible part of the full circle, clockwise from the top
  bool glows = false;                     // adds its light to the background
};

// Collects the shapes of one element. They are kept until the element changes.
class Brush {
 public:
  virtual ~Brush() = default;
  // Points count from the element's lower left corner. Lengths are in canvas units, before the element's scale.
  virtual void Box(base::Vec2 from, base::Vec2 to, const BoxStyle& style) = 0;
  virtual void Picture(base::Vec2 from, base::Vec2 to, const Sprite& sprite, const PictureStyle& style = {}) = 0;
  virtual void Text(base::Vec2 from, const TextBlock& text, base::Color color) = 0;
};

// Keeps the shapes of all elements, and draws them in a few calls. The game has one list for all canvases, in Layouter.
class ShapeList {
 public:
  ShapeList();
  ~ShapeList();
  ShapeList(const ShapeList&) = delete;
  ShapeList& operator=(const ShapeList&) = delete;

  // Call it for an element that has changed. The returned brush replaces the element's former shapes.
  Brush& Begin(int element);
  // An element to draw, and its place. Pass the elements in drawing order.
  struct Placed {
    int element = 0;
    Plane plane = {};
    float alpha = 1;
    base::Vec2 maskFrom = {-1e9f, -1e9f}, maskTo = {1e9f, 1e9f};  // in canvas units; cuts off everything outside
  };
  // Tells the atlas which pictures these elements show, so that it loads them in the background. Call it before Draw.
  void AskForPictures(const Placed* elements, int count);
  // True if a popup's blurred background covers everything drawn before it, and the blurred copy already exists.
  bool HidesWorld(const Placed* elements, int count, base::Vec2 canvasSize) const;
  // Returns the height of the lowest part of the screen where opaque shapes hide the world completely, in canvas units.
  float HiddenFoot(const Placed* elements, int count, base::Vec2 canvasSize) const;
  void Draw(const Placed* elements, int count, base::Vec2 canvasSize);  // into the current frame buffer
  void DrawAgain();  // repeats the last Draw, without changes made since
  void Forget(int element);

 private:
  struct State;
  State* state_;
};

}  // namespace engine
