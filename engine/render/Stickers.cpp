#include "engine/render/Stickers.h"

#include <algorithm>
#include <array>
#include <vector>

#include "base/Log.h"
#include "engine/render/Gl.h"
#include "engine/ui/DistanceField.h"

namespace engine {

// Files in assets/icons.
static constexpr std::array names = {"coin",
                                     "money-bag",
                                     "cash",
                                     "cash2",
                                     "cash3",
                                     "treasure-chest",
                                     "admission-tickets",
                                     "admission-tickets2",
                                     "admission-tickets3",
                                     "shield",
                                     "shell",
                                     "shell2",
                                     "shell3",
                                     "crossed-swords",
                                     "high-voltage",
                                     "comet",
                                     "comet2",
                                     "comet3",
                                     "berry",
                                     "berry2",
                                     "berry3",
                                     "lantern",
                                     "lantern2",
                                     "lantern3"};

float StickerNumber(const std::string& sprite) {
  const std::string name = sprite.substr(sprite.find('/') + 1);
  const auto found = std::ranges::find(names, name);
  if (found == names.end()) base::LogError("no sticker named '{}'", sprite);
  return found == names.end() ? 0 : static_cast<float>(found - names.begin());
}

gl::Pixels OnPaper(const gl::Pixels& picture, int margin) {
  const auto* bytes = reinterpret_cast<const unsigned char*>(picture.bytes.data());
  const std::vector<float> distances =
      DistancesTo({bytes + 3, picture.width, picture.height, 4, picture.width * 4}, margin);
  gl::Pixels wider{picture.width + 2 * margin, picture.height + 2 * margin, {}};
  wider.bytes.resize(distances.size() * 4);
  for (std::size_t i = 0; i < distances.size(); ++i) {
    const int x = static_cast<int>(i) % wider.width - margin, y = static_cast<int>(i) / wider.width - margin;
    const bool isInside = x >= 0 && y >= 0 && x < picture.width && y < picture.height;
    const unsigned char* pixel = isInside ? bytes + (y * picture.width + x) * 4 : nullptr;
    const float seen = static_cast<float>(pixel ? 255 - pixel[3] : 255);
    const int paper = static_cast<int>(std::clamp(paperEdge - distances[i] + 0.5f, 0.0f, 1.0f) * seen);
    for (std::size_t part = 0; part < 4; ++part) {
      wider.bytes[i * 4 + part] = static_cast<char>((pixel ? pixel[part] : 0) + paper);
    }
  }
  return wider;
}

int Stickers::Count() { return static_cast<int>(names.size()); }

gl::Pixels Stickers::Read(int number) {
  constexpr int margin = 12;
  const gl::Pixels picture = gl::ReadPicture("icons/" + std::string(names[static_cast<std::size_t>(number)]) + ".png");
  return gl::Halve(OnPaper(picture, margin));
}

}  // namespace engine
