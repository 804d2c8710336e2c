/*
 * Turns a country into its display name and flag path, formats a countdown, and builds the flag
 * and pill that several map panels share. The builders give back the inner element to fill, so a
 * caller who needs the whole pill goes to the label's parent.
 */
#include "scenes/worldmap/panels/PanelPieces.h"

#include <algorithm>
#include <cctype>

#include "base/Text.h"
#include "game/ui/LocalizationManager.h"

namespace scenes {
using namespace game;

std::string CountryName(const WorldV3CountryModel& country) {
  return LocalizationManager::GetStringOr("COUNTRY_" + country.code, country.name);
}
std::string CountryFlag(const WorldV3CountryModel& country) {
  std::string code = country.code.substr(0, 2);  // states fly that of the country
  for (char& letter : code) letter = static_cast<char>(std::tolower(letter));
  return "flags/" + code;
}
std::string Countdown(double seconds) {
  const int all = static_cast<int>(std::max(seconds, 0.0));
  // Parts of a second are dropped and hours may pass 24: 93784.9 gives 26:03:04.
  return Format("{:02}:{:02}:{:02}", all / 3600, all / 60 % 60, all % 60);
}

Picture& AddCountryFlag(Rect& parent, const Layout& layout) {
  Picture& paper = kit::AddPicture(parent, "Paper", layout, "");
  paper.SetRounding(26);
  paper.SetColor(Color::Hex("DCD3F4"));
  Picture& flag = paper.Area().AddChild<Picture>("Flag", Layout::Fill(9));
  flag.SetRounding(18);
  return flag;
}

Label& AddPill(Rect& parent, const std::string& name, const Layout& layout, const Hue& hue, const std::string& sprite) {
  Rect& pill = kit::AddRow(parent, name, layout, hue);
  const float height = layout.size.y;
  kit::AddPicture(pill, "Icon", Layout::At({0, 0.5f}, {height * 0.86f, height * 0.86f}, {6, 0}), sprite);
  TextStyle style = kit::Left(kit::Plain(height * 0.56f));
  style.smallestSize = 18;
  Layout rest = Layout::Fill();
  // Keeps the text clear of the icon: in a pill 66 high it moves by 27 and gets 88 narrower,
  // beside an icon 57 wide.
  rest.position = {height * 0.5f - 6, 0};
  rest.size = {-height - 22, 0};
  return kit::AddText(pill, "Text", rest, style, "", hue.outline);
}

}  // namespace scenes
