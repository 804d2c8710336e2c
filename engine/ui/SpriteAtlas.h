#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/Brush.h"

namespace engine {
namespace gl {
struct Pixels;
}

// The pictures of the interface, in one texture. It has room for several screens. If it is full, the pictures not
// visible for the longest time are removed, and read again when they become visible. Worker threads read the pictures,
// mostly before their screen appears; until a picture is read, nothing is shown in its place. In driven runs and tests,
// pictures are read when they are drawn.
//
// Pictures are made for a screen width of 1080 pixels. On a screen with half of that or less, they are stored at half
// size, except for those shown larger than their own size.
class SpriteAtlas {
 public:
  static SpriteAtlas& Shared();
  const Sprite* Find(const std::string& name);
  std::string NameOf(const Sprite& sprite) const;  // searches all pictures
  // Adds a square picture that is drawn by the renderer. Replaces an earlier one of the same name.
  using Draw = std::function<gl::Pixels()>;
  void AddDrawn(const std::string& name, int width, Draw draw);
  // The same without the renderer: `paint` runs on a worker thread, except in driven runs and tests.
  void AddPainted(const std::string& name, int width, Draw paint);

  // In each frame, call Show, DrawWaiting and Bind, in this order.
  void Show(const std::vector<int>& sprites);  // reserves places for all visible pictures
  // Draws the pictures of AddDrawn that are needed; at most one per frame, except in driven runs and tests.
  void DrawWaiting();
  bool IsWaiting() const { return !waiting_.empty(); }  // true while pictures are still loading
  void Bind();                                          // binds the texture with all loaded pictures
  static base::Vec2 Size();                             // size of the texture in the pixels of InTexture

  // Stores the sprite at full size on small screens, too. Call it if the sprite is shown larger than its own size.
  void ShowLarge(int sprite);
  // Converts pixels of the sprite to pixels of the texture. Returns an empty spot until the picture is loaded.
  base::Vec2 InTexture(int sprite, base::Vec2 at) const;
  int Arrangement() const { return arrangement_; }  // changes when visible pictures have moved or appeared

 private:
  struct Reading;  // the result of a worker
  struct Entry {
    Sprite sprite;
    std::string file;                  // or the name of a drawn picture
    Draw draw, paint;                  // at most one is set, instead of a file
    std::shared_ptr<Reading> reading;  // null unless the picture is loading
    int seen = 0;                      // the last frame that needed it
    bool isWanted = false, isPlaced = false;
    bool isThere = false;  // its place in the texture shows it, or an earlier picture of its name
    bool isLarge = false, mayBeLarge = true;
    int cell = 0, columns = 0, rows = 0;  // its place
  };
  struct Former {  // the former place of a picture
    Entry* entry;
    int cell;
    float scale;
  };
  Entry* Open(const std::string& name);
  Entry& Add(base::Vec2 size, float edge);
  void AddMade(const std::string& name, int width, Draw draw, Draw paint);
  void Want(Entry& entry);
  float Scale(const Entry& entry) const;  // of the stored picture
  void Measure(Entry& entry) const;
  void Resize(Entry& entry, base::Vec2 size);
  bool Place(Entry& entry);
  bool PlaceAll(std::vector<Entry*>& entries);
  void Rearrange();
  void PlaceInSight(std::vector<Entry*>& inSight);
  void Forget(Entry& entry);
  template <class Action>
  void ForCells(const Entry& entry, Action action);
  void ChangeSize();
  void MakeTexture();
  void CopyFrom(unsigned texture, const std::vector<Former>& pictures);
  void Read(Entry& entry);
  bool Upload(Entry& entry);

  std::vector<std::unique_ptr<Entry>> entries_;
  std::map<std::string, Entry*, std::less<>> names_;  // null if the file is missing
  std::vector<Entry*> cells_;                         // the picture in each cell of the texture, row by row
  std::vector<Entry*> wanted_;                        // requested pictures without a place
  std::vector<Entry*> waiting_;                       // pictures with a place that are still loading
  int frame_ = 1, arrangement_ = 0;

  unsigned texture_ = 0;
  int context_ = 0;  // the Window::Context to which the texture belongs
  int finest_ = 0;   // 0: the texture has pictures of full size; 1: of half size, unless isLarge is set

  SpriteAtlas();
};

}  // namespace engine
