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

// The pictures of the interface, in one texture. It has room for some screens: what nobody has seen for the longest
// time is forgotten when others need its place, and read again when it comes back into sight. The game on a screen
// reads pictures in the background and shows them as soon as they are there, mostly before their screen is: until then
// there is nothing in their place. Others read them when they draw.
//
// Pictures are made for an interface of 1080 pixels. On a screen with half of them or less, the texture has only half
// of their width and height, except for those that are shown larger than they are.
class SpriteAtlas {
 public:
  static SpriteAtlas& Shared();
  const Sprite* Find(const std::string& name);
  std::string NameOf(const Sprite& sprite) const;  // searches
  // A square picture that the renderer makes itself. The same name again replaces it.
  using Draw = std::function<gl::Pixels()>;
  void AddDrawn(const std::string& name, int width, Draw draw);
  // The same, made without the renderer: on a screen in the background.
  void AddPainted(const std::string& name, int width, Draw paint);

  // In this order for each frame.
  void Show(const std::vector<int>& sprites);           // all that is in sight gets a place
  void DrawWaiting();                                   // on a screen one picture for each frame
  bool IsWaiting() const { return !waiting_.empty(); }  // for pictures that are still to come
  void Bind();                                          // the texture, with all pictures that are ready
  static base::Vec2 Size();                             // in which places are measured, whatever the texture has

  void ShowLarge(int sprite);                             // larger than it is, from now on
  base::Vec2 InTexture(int sprite, base::Vec2 at) const;  // a point of it, both in pixels from the upper left corner
  int Arrangement() const { return arrangement_; }        // another one: pictures in sight have moved, or come

 private:
  struct Reading;  // what a worker makes
  struct Entry {
    Sprite sprite;
    std::string file;                  // or else its name
    Draw draw, paint;                  // one of them in place of a file
    std::shared_ptr<Reading> reading;  // none when the texture has the picture
    int seen = 0;                      // in which frame it was asked for last
    bool isWanted = false, isPlaced = false;
    bool isThere = false;  // in its place, maybe an earlier one of that name
    bool isLarge = false, mayBeLarge = true;
    int cell = 0, columns = 0, rows = 0;  // its place
  };
  struct Former {  // where a picture was
    Entry* entry;
    int cell;
    float scale;
  };
  Entry* Open(const std::string& name);
  Entry& Add(base::Vec2 size, float edge);
  void AddMade(const std::string& name, int width, Draw draw, Draw paint);
  void Want(Entry& entry);
  float Scale(const Entry& entry) const;  // of its place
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
  std::map<std::string, Entry*, std::less<>> names_;  // none where a file is missing
  std::vector<Entry*> cells_;                         // of the texture, row by row: what lies there
  std::vector<Entry*> wanted_;                        // those without a place
  std::vector<Entry*> waiting_;                       // those with one, but without their picture
  int frame_ = 1, arrangement_ = 0;

  unsigned texture_ = 0;
  int context_ = 0;  // of the texture
  int finest_ = 0;   // the first of the sizes that it has

  SpriteAtlas();
};

}  // namespace engine
