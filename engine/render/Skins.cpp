#include "engine/render/Skins.h"

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/render/Gl.h"

namespace engine {

namespace {
struct SkinFile {
  std::vector<Skin> skins;
  static const base::Record& Fields();
};
RECORD_FIELDS(SkinFile, skins)

std::array<float, 4> ToRow(const std::vector<float>& from) {
  std::array<float, 4> row{};
  for (std::size_t i = 0; i < std::min<std::size_t>(from.size(), 4); ++i) row[i] = from[i];
  return row;
}

std::array<float, 4> ToPaint(const std::string& words) {  // "FFB21E", "theme", "band", "lighter 0.5", "darker 0.3"
  const std::size_t space = words.find(' ');
  const std::string name = words.substr(0, space);
  const float amount = space == std::string::npos ? 0 : std::stof(words.substr(space));
  if (name == "theme") return {-1, 0, 0, 0.5f};
  if (name == "band") return {-2, 0, 0, 0.5f};
  if (name == "lighter") return {-3, amount, 0, 0.5f};
  if (name == "darker") return {-4, amount, 0, 0.5f};
  const base::Color color = base::Color::Hex(words);
  return {color.r, color.g, color.b, 0.5f};
}
}  // namespace

RECORD_FIELDS(Skin, id, name, pattern, mesh, paints, gloss, glow, soft, relief, drift, flutter, depth, clear, through,
              sheen, rim, burn, swell, blur, squash, turns, pose, splat, trail)

Skin::Numbers Skin::ToNumbers() const {
  Numbers numbers{};
  for (std::size_t i = 0; i < std::min<std::size_t>(paints.size(), 6); ++i) {
    numbers[i] = ToPaint(paints[i]);
    if (i < gloss.size()) numbers[i][3] = gloss[i];
  }
  const std::array<float, 4> drifts = ToRow(drift), flutters = ToRow(flutter);
  numbers[6] = ToRow(glow);
  numbers[7] = ToRow(soft);
  numbers[8] = ToRow(relief);
  numbers[9] = {depth, clear, through, sheen};
  numbers[10] = {rim, burn, drifts[0], drifts[1]};
  numbers[11] = {swell, flutters[0], flutters[1], blur};
  return numbers;
}

std::vector<Skin> Skin::Read(const std::string& json) {
  SkinFile file;
  base::FromJson(json, file);
  if (file.skins.size() > most) {
    base::LogError("skins/looks.json has {} balls, but only the first {} are used", file.skins.size(), most);
    file.skins.resize(most);
  }
  for (Skin& skin : file.skins) {
    skin.pose.resize(3);
    if (skin.splat.empty()) skin.splat = {"theme", "band"};
  }
  return file.skins;
}

gl::Pixels Skin::ReadPattern() const {
  gl::Pixels pixels{patternSize, patternSize, std::string(4 * patternSize * patternSize, '\0')};
  if (pattern.empty()) return pixels;
  pixels = gl::ReadSquare("skins/" + pattern + ".png", patternSize, true);
  bool isOpaque = true;
  for (std::size_t i = 3; i < pixels.bytes.size(); i += 4) isOpaque &= pixels.bytes[i] == '\xFF';
  for (std::size_t i = 3; isOpaque && i < pixels.bytes.size(); i += 4) pixels.bytes[i] = 0;
  return pixels;
}

const std::vector<Skin>& Skin::All() {
  static const std::vector<Skin> all = Read(Files::ReadAsset("skins/looks.json"));
  return all;
}

}  // namespace engine
