#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/Brush.h"
#include "engine/ui/Shelves.h"

namespace engine {

// All pictures that were asked for so far, in one texture.
class SpriteAtlas {
 public:
  static constexpr int WIDTH = 2048;
  static SpriteAtlas& Shared();
  const Sprite* Find(const std::string& name);
  void Bind();  // its texture, with all pictures found so far

 private:
  struct Entry {
    std::string file;
    Sprite sprite;
    bool hasEdge = false;
    bool uploaded = false;
  };
  std::unique_ptr<Entry> Add(const std::string& name);
  static void Upload(const Entry& entry);

  std::map<std::string, std::unique_ptr<Entry>, std::less<>> entries_;
  Shelves shelves_{WIDTH};
  bool complete_ = true;

  unsigned texture_ = 0;
  int context_ = 0;  // of the texture
  int height_ = 0;   // of the texture
};

}  // namespace engine
