#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/ui/Brush.h"
#include "engine/ui/Shelves.h"

namespace engine {
namespace gl {
struct Pixels;
}

// All pictures that were asked for so far, in one texture. The game on a screen reads them in the background and shows
// them as soon as they are there, mostly before their screen is; others read them when they draw.
class SpriteAtlas {
 public:
  static SpriteAtlas& Shared();
  const Sprite* Find(const std::string& name);
  // A square picture that the renderer makes itself. The same name again replaces it.
  using Draw = std::function<gl::Pixels()>;
  void AddDrawn(const std::string& name, int width, Draw draw);
  void DrawWaiting();  // before a frame; on a screen one for each frame
  void Bind();         // its texture, with all pictures that are there

 private:
  struct Reading;  // what a worker makes
  struct Entry {
    Sprite sprite;
    std::string file;
    Draw draw;                         // in place of a file
    std::shared_ptr<Reading> reading;  // none when the texture has the picture
  };
  std::unique_ptr<Entry> Add(const std::string& name);
  void Place(Sprite& sprite);
  void Read(const std::string& name, Entry& entry);
  void MakeTexture();

  std::map<std::string, std::unique_ptr<Entry>, std::less<>> entries_;  // none where a file is missing
  Shelves shelves_;
  int waiting_ = 0;  // pictures that the texture does not have yet

  unsigned texture_ = 0;
  int context_ = 0;  // of the texture
  int height_ = 0;   // of the texture

  SpriteAtlas();
};

}  // namespace engine
