#pragma once
#include <string>

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Moulded.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Slider.h"

// What every screen is made of. Builders add an object to a parent and give back its main part:
//
//   kit::AddButton(panel, "Play", Layout::Bottom({470, 150}, 60), Hue::Mango, "PLAY").Clicked.Add(this, &Menu::Play);
//
// Sizes that go together: play button 184 high, main button 150, button in a row 104 to 118, price 68, round 108 to
// 132.
namespace kit {
using engine::Hue;
using engine::Layout;

// ---- text ----

engine::TextStyle Title(float size, const Hue& hue = Hue::Grape);  // white with an outline, on pictures and colours
engine::TextStyle Gold(float size);                                // of victories; give the label the colour GoldTop
engine::TextStyle Plain(float size);                               // on panels
engine::TextStyle Note(float size = 30);                           // small and pale
inline const base::Color GoldTop = base::Color::Hex("FFFBD8");
inline const base::Color Ink = base::Color::Hex("2A1B5E");
inline const base::Color Muted = base::Color::Hex("8B7FB8");

engine::Label& AddText(engine::Rect& parent, const std::string& name, const Layout& layout,
                       const engine::TextStyle& style, const std::string& text = "",
                       base::Color color = base::Color::White);
engine::Picture& AddPicture(engine::Rect& parent, const std::string& name, const Layout& layout,
                            const std::string& sprite);

// ---- what is pressed: the face sinks, the object springs ----

// With a picture in front of its text when one is given.
engine::Button& AddButton(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                          const std::string& text, const std::string& sprite = "");
engine::Button& AddRoundButton(engine::Rect& parent, const std::string& name, const Layout& layout, const Hue& hue,
                               const std::string& sprite);
void Breathe(engine::Button& button);  // the one that the player should press next

// ---- what holds things ----

// A panel with a ribbon half over its top edge.
engine::Rect& AddPanel(engine::Rect& parent, const std::string& name, const Layout& layout, const std::string& title,
                       const Hue& hue = Hue::Grape);
engine::Rect& AddRow(engine::Rect& parent, const std::string& name, const Layout& layout);
// The balance of a currency. The label shows the amount, its object's child "CoinIcon" is where things fly to.
engine::Label& AddPurse(engine::Rect& parent, const std::string& name, const Layout& layout, const std::string& sprite);
engine::Label& AddBadge(engine::Rect& parent, const std::string& name, const Layout& layout);
engine::Slider& AddBar(engine::Rect& parent, const std::string& name, const Layout& layout, float inset = 8);

}  // namespace kit
